// A building while it is built: its label, what time costs, and the end.
#include "building/BuildingFinishItem.h"
#include "building/UBuildingFinish.h"
#include "building/objtext.h"
#include "core/tables/item.h"
#include "core/timeText.h"
#include "engine/desktopPhone.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/stock.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/town.h"
#include "ui/WindowManager.h"

using Type = BuildingType;

TEST(Countdown, WritesTheTwoLargestParts) {
  const std::pair<int64_t, const char*> cases[] = {
      {0, "0秒"},         {59, "59秒"},       {61, "1分1秒"},       {3600, "1小时0秒"},
      {3661, "1小时1分"}, {86400, "1 天0秒"}, {90061, "1 天1小时"}, {86460, "1 天1分"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(countdown(seconds), text);
  for (const auto& [seconds, price] : {std::pair(61, 4), {60, 2}, {1, 2}, {0, 0}})
    EXPECT_EQ(priceOfTime(seconds, 2, 60), price);
}

class BuildingWork : public InTown {
 protected:
  // Under construction since the login.
  int site = begin(Type::siliaochang, 60, 62), farm = begin(Type::nainiuchang, 63, 62);

  int begin(int type, int x, int y) {
    const int64_t now = server.millis();
    return player.of<Standing>().add({.type = type,
                                      .x = x,
                                      .y = y,
                                      .state = Standing::Working,
                                      .start = now,
                                      .end = now + 600'000,
                                      .experience = 12});
  }
  static UBuilding& at(int id) { return *UBuildingManager::building(id); }
  static objtext& label(int id) { return *at(id).timerText; }
  double held(int item) { return player.of<Bag>().count(item); }
  void choose(int id) {
    goTo(at(id));
    tap(at(id));
  }
};

TEST_F(BuildingWork, IsSpedUpAndFinished) {
  EXPECT_FALSE(label(site).object().active());
  choose(site);
  picture("building_label");
  const double gems = held(Bag::Jewel);
  const int64_t left = at(site).endTime - Net::Connection::now();
  EXPECT_EQ(label(site)._Text->text(), countdown(left));
  click(*label(site).tag);
  frames(1);
  EXPECT_EQ(held(Bag::Jewel), gems - priceOfTime(left, 1, 120));
  picture("building_done");

  click("完成");
  frames(1);
  EXPECT_EQ(at(site).state, UBuilding::Idle);
  EXPECT_FALSE(label(site).object().active());
  EXPECT_EQ(player.of<Profile>().experience, 12);
}

TEST_F(BuildingWork, WhoTapsTwiceSeesHowLongItTakes) {
  choose(site);
  frames(1);
  const Vec2 middle = CameraManager::instance->MainCamera->toScreen(at(site).object().worldPosition() +
                                                                    Vec3{float(at(site).width), 0.5f});
  tapOn(middle, 2, 0.2f);
  EXPECT_TRUE(label(site).object().active());
}

TEST_F(BuildingWork, CostsAVoucherOrAVideoInstead) {
  constexpr int voucher = 8003;
  choose(site);
  player.of<Bag>().items[voucher].num = 3;
  click("repayObj");
  frames(1);
  EXPECT_LT(Net::Connection::now(), at(site).endTime) << "too few";
  command("item 8003 20");
  click("repayObj");
  frames(1);
  EXPECT_EQ(held(voucher), 13);
  EXPECT_GE(Net::Connection::now(), at(site).endTime);

  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
  choose(farm);
  click("video");
  frames(2);
  EXPECT_GE(Net::Connection::now(), at(farm).endTime);
}

TEST_F(BuildingWork, AVideoThatEndsInALongTunnelCountsAfterTheLogin) {
  DesktopPhone::chooseBy(nullptr);
  choose(site);
  click("video");
  frames(1);
  loseLogin([&] { click("看完了"); });
  comeBack(account);
  frames(2);
  EXPECT_GE(Net::Connection::now(), at(site).endTime);
}

TEST_F(BuildingWork, MayNeedMaterialsInTheEnd) {
  constexpr int planks = 5001, nails = 5003;
  choose(farm);
  click(*label(farm).tag);
  frames(1);
  command("item 5003 -11");
  click("完成");
  frames(2);
  picture("building_finish_missing");
  const auto window = MainButtonUi::opened<UBuildingFinish>(WindowType::BuildingFinish);
  const auto lines = window->object().inChildren<BuildingFinishItem>();
  Input::touch(0, TouchPhase::Began, middleOf(lines.back()->object()));
  frames(0.6f);
  EXPECT_TRUE(seen(ItemJsonData::getItemData(nails)->F_describe)) << "where more of them comes from";
  picture("building_finish_source");
  Input::touch(0, TouchPhase::Ended, middleOf(lines.back()->object()));
  frames(0.5f);
  click("btnFinish");
  frames(1);
  EXPECT_EQ(at(farm).state, UBuilding::Working);
  click("close");
  frames(1);

  command("item 5003 5");
  click("完成");
  frames(2);
  picture("building_finish");
  click("btnFinish");
  frames(1);
  EXPECT_EQ(at(farm).state, UBuilding::Idle);
  EXPECT_EQ(std::pair(held(planks), held(nails)), std::pair(10., 4.));
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
}

TEST_F(BuildingWork, HasItsLabelOverItWhereverTheCameraGoes) {
  const auto above = [&] {
    const Vec2 building = CameraManager::instance->MainCamera->toScreen(at(site).object().worldPosition());
    return label(site).object().inParents<Canvas>()->toScreen(label(site).object().worldPosition().xy()) -
           building;
  };
  choose(site);
  const Vec2 before = above();
  drag({900, 600}, {200, -90});
  EXPECT_FALSE(label(site).object().active()) << "the map was touched";
  tap(at(site));
  EXPECT_LT(Vec2::distance(above(), before), 0.5f);

  drag({900, 200}, {0, 300});
  tap(at(site));
  picture("building_label_top");
  EXPECT_LT(above().y, before.y - 50) << "the buttons at the top are free";
}

class BuiltTogether : public BuildingWork {
 protected:
  int neighbour = begin(Type::siliaochang, 60, 60);

  void SetUp() override {
    for (const int id : {site, neighbour}) player.of<Standing>().buildings[id].end = server.millis() + 1000;
    BuildingWork::SetUp();
  }
};

TEST_F(BuiltTogether, EachHasAButtonThatCanBeSeen) {
  goTo(at(site));
  frames(2);
  const Rect one = label(site).btnOverTip->worldRect(), other = label(neighbour).btnOverTip->worldRect();
  EXPECT_FALSE(one.overlaps(other));
  picture("building_neighbours");

  SceneObject& camera = CameraManager::instance->MainCamera->object();
  camera.setPosition(camera.position() - Vec3{12, 0});  // they stand at the right edge
  frames(1);
  const SceneObject& screen = *label(site).object().parent();
  EXPECT_LE(label(site).btnOverTip->worldRect().right(), screen.worldRect().right());
  picture("building_edge");
}
