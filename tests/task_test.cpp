// Tasks, as the player does them: work in the town counts, badges light, rewards arrive once.
#include "engine/desktopPhone.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "game/ActivityMsg.pb.h"
#include "game/BuildingMsg.pb.h"
#include "game/Task.pb.h"
#include "net/ClientSocket.h"
#include "server/items.h"
#include "server/player.h"
#include "server/tables.h"
#include "server/tasks.h"
#include "server/videos.h"
#include "task/MasterStrokeManager.h"
#include "task/MasterTaskCell.h"
#include "task/RecommendTaskCell.h"
#include "task/RecommendTaskManager.h"
#include "task/TaskCellManager.h"
#include "task/TaskJump.h"
#include "task/TaskManager.h"
#include "tests/support/served.h"
#include "tests/support/town.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

using Manager = UBuildingManager;

class Tasks : public InTown {
 protected:
  static constexpr int corn = 1002, egg = 3001, nails = 5003;

  double held(int item) { return player.of<Bag>().count(item); }
  static bool marked(const std::string& button) {
    const Ref<SceneObject> badge = seen(button)->parent()->find("badge");
    return badge && badge->activeInScene();
  }
  static bool isOpen(int window) {
    const Ref<BaseWindow> made = MainButtonUi::Window[window];
    return made && made->object().activeInScene();
  }
  // A part of the row, or the card, on which this text stands.
  static Ref<SceneObject> in(const std::string& text, const std::string& part) {
    const Ref<SceneObject> found = seen(text);
    for (SceneObject* row = found ? found->parent() : nullptr; row; row = row->parent())
      if (row->get<TaskCellManager>() || row->get<RecommendTaskCell>()) {
        SceneObject* wanted = row->findDeep(part);
        return wanted && wanted->activeInScene() ? wanted : nullptr;
      }
    return nullptr;
  }
  void open(const std::string& button) {
    click(button);
    frames(1);
  }
  void press(const std::string& text, const std::string& part) {
    const Ref<SceneObject> button = in(text, part);
    ASSERT_TRUE(button) << text << " offers no " << part;
    if (ScrollView* list = button->inParents<ScrollView>()) list->reveal(*button);
    click(button);
    frames(0.5f);
  }
  void sow(int fields, int crop) {
    for (int i = 0; i < fields; ++i) {
      protocol::BuildingSynthesisReq request;
      request.set_buildingid(Manager::gengdiList.at(size_t(i)));
      request.set_index(1);
      request.set_synthesisid(crop);
      Net::send(request);
    }
    frames(0.3f);
  }
  void claim(int task) {
    protocol::TaskGetRewardReq request;
    request.set_taskid(task);
    Net::send(request);
    frames(0.3f);
  }
};

TEST_F(Tasks, AHarvestIsRewardedOnce) {
  EXPECT_TRUE(marked("任务")) << "the login counts";
  open("任务");
  picture("task_daily");
  press("登录游戏", "btnGet");
  EXPECT_EQ(held(Bag::Coin), 20000 + 140);
  EXPECT_TRUE(in("登录游戏", "finishedTag"));
  protocol::ScoreRewardReq chest;  // the first, which the login has filled
  chest.set_activityid(5);
  chest.set_score(20);
  Net::send(chest);
  frames(1.5f);
  click("收下");
  frames(2);
  open("close");
  EXPECT_FALSE(marked("任务"));

  sow(5, corn);
  frames(42);
  open("任务");
  press("获得玉米10个", "btnGetUnable");  // leads to the ripe fields
  frames(1);
  picture("task_field");
  click("btnAll");
  frames(2);
  EXPECT_EQ(held(corn), 12 + 10);
  EXPECT_TRUE(marked("任务"));

  open("任务");
  const double coins = held(Bag::Coin);
  EXPECT_EQ(TaskManager::taskInstance->object().inChildren<TaskCellManager>().at(0),
            in("获得玉米10个", "btnGet")->inParents<TaskCellManager>())
      << "what can be claimed comes first";
  press("获得玉米10个", "btnGet");
  picture("task_claimed");
  claim(11002);
  EXPECT_EQ(held(Bag::Coin), coins + 60);
  open("close");
  EXPECT_TRUE(marked("任务")) << "twenty points have a reward of their own";
}

// Else they would mean nothing to a town that has grown.
TEST_F(Tasks, ThoseOfTheDayGiveAShareOfTheLevel) {
  Profile& profile = player.of<Profile>();
  for (const auto& [level, experience] : {std::pair{5, 15}, {25, 136}}) {
    profile = {.level = level};
    open("任务");
    EXPECT_TRUE(seen(std::to_string(experience)));
    open("close");
  }
  claim(11010);
  EXPECT_EQ(profile.experience, 136) << "as it was shown";
}

TEST_F(Tasks, AnAchievementIsCelebrated) {
  command("item 2 9999");
  EXPECT_FALSE(seen("太棒了"));
  command("item 2 1");
  frames(1);
  EXPECT_TRUE(seen("累计获得金币10000枚"));
  open("太棒了");
  EXPECT_TRUE(marked("更多"));
  open("更多");
  open("成就");
  picture("task_achievements");
  const double gems = held(Bag::Jewel);
  press("累计获得金币10000枚", "btnGet");
  EXPECT_EQ(held(Bag::Jewel), gems + 40);
  press("小镇达到15级", "btnGetUnable");
  frames(1);
  EXPECT_FALSE(isOpen(WindowType::AchievementTask));
  EXPECT_TRUE(seen("Plant")) << "fields give experience";
}

TEST_F(Tasks, AVideoDoublesTheReward) {
  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });  // to the end
  open("任务");
  press("登录游戏", "btnVideo");
  frames(1);
  EXPECT_EQ(held(Bag::Coin), 20000 + 2 * 140);
}

TEST_F(Tasks, ARewardIsClaimedOnceByWhoTapsOn) {
  const struct {
    const char* window;
    bool breaks;  // the line; it is slow anyway
    int coins;
  } cases[] = {{"任务", true, 140}, {"推荐", false, 2 * 100}};
  command("item 1002 8");
  for (const auto& [window, breaks, reward] : cases) {
    SCOPED_TRACE(window);
    const double coins = held(Bag::Coin);
    const long before = std::ranges::count(log, "发送消息：TaskGetRewardReq");
    open(window);
    frames(4);
    const Vec2 button = middleOf(*seen("领取"));
    server.setDelay(1.5);
    tapOn(button, 2);
    if (breaks) server.game().drop();
    tapOn(button, 25, 0.45f);
    EXPECT_EQ(std::ranges::count(log, "发送消息：TaskGetRewardReq"), before + 1);
    EXPECT_EQ(held(Bag::Coin), coins + reward);
    server.setDelay(0);
    MainButtonUi::_instance->CloseAllWnd();
    frames(1);
  }
}

// Whatever becomes of the line and of the window meanwhile.
TEST_F(Tasks, AWatchedVideoIsPaidOnce) {
  const auto line = [] { return Net::Connection::socket()->isConnected(); };
  const auto loses = [&](float seconds) {
    frames(seconds);
    server.game().drop();
    server.setDelay(0);
    server.game().silent = false;
  };
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"broken during the video",
       [&] {
         loses(0);
         ASSERT_TRUE(until(std::not_fn(line)) && until(line));
         frames(5);
         click("看完了");
       }},
      {"away at its end",
       [&] {
         server.game().setAway(true);
         loses(0);
         ASSERT_TRUE(until(std::not_fn(line)));
         click("看完了");
         frames(5);
         server.game().setAway(false);
       }},
      {"the answer to its end is lost",
       [&] {
         server.setDelay(2);
         click("看完了");
         loses(1);
       }},
      {"the claim is lost",
       [&] {
         server.setDelay(2);
         click("看完了");
         frames(2.5f);
         server.game().silent = true;
         loses(2);
       }},
      {"the answer to the claim is lost",
       [&] {
         server.setDelay(2);
         click("看完了");
         loses(3);
       }},
      {"the game has given up, and the player logs in again",
       [&] {
         loseLogin([&] { click("看完了"); });
         comeBack(account);
       }},
      {"the window is closed",
       [&] {
         MainButtonUi::_instance->closeTask();
         frames(1);
         click("看完了");
       }},
  };
  constexpr int doubles = 11;
  DesktopPhone::chooseBy(nullptr);
  for (int day = 1; const auto& [when, happens] : cases) {
    SCOPED_TRACE(when);
    server.setAhead(24 * 3600 * day++);
    frames(3);
    const double coins = held(Bag::Coin);
    open("任务");
    press("登录游戏", "btnVideo");
    happens();
    until([&] { return held(Bag::Coin) > coins; });
    frames(10);
    EXPECT_EQ(held(Bag::Coin), coins + 2 * 140);
    EXPECT_EQ(player.of<Videos>().left[doubles], 4);
    EXPECT_EQ(player.of<Videos>().rewards[doubles], 0);
    MainButtonUi::_instance->CloseAllWnd();
  }
}

TEST_F(Tasks, ANewDayBringsThemBack) {
  open("任务");
  press("登录游戏", "btnGet");
  open("close");
  server.setAhead(24 * 3600);
  open("任务");
  EXPECT_TRUE(in("登录游戏", "btnGet"));
  EXPECT_EQ(TaskManager::taskInstance->object().findDeep("scoreProgress")->get<Image>()->fillAmount, 0);
}

TEST_F(Tasks, EachStepOfTheScoreHasAnEqualPart) {
  open("任务");
  const Ref<TaskManager> window = TaskManager::taskInstance;
  const Image& bar = *window->object().findDeep("scoreProgress")->get<Image>();
  const struct {
    std::vector<int> steps;
    int score;
    float fill;
  } cases[] = {{{20, 40, 60, 80, 100}, 50, 0.5f}, {{100, 30}, 65, 0.75f}, {{20, 100}, 120, 1}, {{}, 10, 0}};
  for (const auto& [steps, score, fill] : cases) {
    protocol::ScoreInfoRes news;
    for (const int step : steps) news.add_rewards()->set_score(step);
    news.set_scorehas(score);
    push(news);
    EXPECT_EQ(bar.fillAmount, 0) << "another window has asked";
    news.set_msghash(std::to_string(window->object().number()));
    push(news);
    EXPECT_FLOAT_EQ(std::exchange(const_cast<Image&>(bar).fillAmount, 0), fill);
  }
}

TEST_F(Tasks, NeighboursExchangeGoods) {
  open("任务");
  open("兑换");
  EXPECT_TRUE(in("隔壁镇缺粮食", "btnExchangeUnable"));
  press("铁匠铺想吃鸡蛋", "btnExchange");
  EXPECT_EQ(held(egg), 12 - 8);
  EXPECT_EQ(held(nails), 12 + 2);
  picture("task_exchange");
  EXPECT_FALSE(seen("铁匠铺想吃鸡蛋"));
  ASSERT_TRUE(until([] { return bool(seen("00:01:00")); }, 70));
  EXPECT_TRUE(until([] { return bool(seen("铁匠铺想吃鸡蛋")); }, 70)) << "the offer comes again";
}

// The bubble beside the mayor's button.
TEST_F(Tasks, TheMayorWaitsForWheat) {
  picture("task_tip");
  open("镇长");
  picture("task_master");
  EXPECT_TRUE(seen("进行中"));
  open("close");
  sow(6, 1001);
  picture("task_waiting");
  EXPECT_TRUE(seen("有主线任务已完成"));
  const double coins = held(Bag::Coin);
  tapOn(middleOf(*seen("有主线任务已完成")), 3, 0.4f);  // the next task would lead him away
  frames(1);
  EXPECT_EQ(held(Bag::Coin), coins + 120);
  EXPECT_TRUE(seen("有主线任务已完成")) << "the feed mill that comes next stands already";
  open("镇长");
  open("领取奖励");
  EXPECT_EQ(held(Bag::Coin), coins + 120 + 160);
  EXPECT_TRUE(seen("制作鸡饲料1次"));
}

TEST_F(Tasks, TheMayorsWindowIsFullThoughItsListHasJustCome) {
  open("镇长");
  open("close");
  MasterStrokeManager::instance->RequestTaskList();
  frames();
  MainButtonUi::_instance->OpenMasterStroke();
  frames(1);
  EXPECT_FALSE(MasterStrokeManager::instance->object().inChildren<MasterTaskCell>().empty());
}

TEST_F(Tasks, TheBubbleShowsWhatIsStillToBeDone) {
  open("镇长");
  protocol::TaskListRes list;
  list.set_moduleid(16);
  push(list);
  EXPECT_TRUE(seen("种植小麦6次")) << "an empty list changes nothing";
  protocol::TaskInfo& task = *list.add_tasks();
  task.set_taskid(16006);
  task.set_state(progressing);
  protocol::TaskCount& flour = *task.add_counts();  // the factory, which comes first, isn't counted yet
  flour.set_countid(160062);
  flour.set_count(2);
  push(list);
  picture("task_master_two");
  const auto rows = MasterStrokeManager::instance->object().inChildren<MasterTaskCell>();
  ASSERT_EQ(rows.size(), 2);
  EXPECT_TRUE(rows[0]->object().findDeep("btnSkip")->active());
  EXPECT_TRUE(rows[1]->object().findDeep("over")->active());
  open("close");
  click("拥有食品加工厂1座(<color=#e5532c>0</color>/1)");
  frames(1);
  EXPECT_TRUE(MainButtonUi::_instance->genrepanel->active()) << "the build menu";
  MainButtonUi::_instance->CloseBuild();
  frames(1);
  task.set_state(finished);  // the last one of all
  push(list);
  EXPECT_FALSE(seen("拥有食品加工厂1座"));
  open("镇长");
  EXPECT_TRUE(isOpen(WindowType::MasterStrokeManager)) << "there is nothing for the bubble to say";
}

TEST_F(Tasks, AreClosedToBeginners) {
  Tarn::UserData::level = 1;
  MainButtonUi::_instance->openAchievement();
  frames(1);
  EXPECT_TRUE(wasTold("成就3级开启"));
  EXPECT_FALSE(isOpen(WindowType::AchievementTask));
  EXPECT_TRUE(MainButtonUi::_instance->isMainUI());
}

TEST_F(Tasks, HeroesRecommendWhatPaysDouble) {
  command("item 1002 8");
  EXPECT_TRUE(marked("推荐"));
  open("推荐");
  frames(4);
  const Ref<SceneObject> gift = in("获得玉米8个", "bonusPoints");
  const Vec2 at = gift->inParents<Canvas>()->toScreen(gift->worldRect().center());
  Input::touch(0, TouchPhase::Began, at);
  frames(1);
  EXPECT_TRUE(seen("x100")) << "what is in it";
  picture("task_recommend");
  Input::touch(0, TouchPhase::Ended, at);
  frames(0.5f);
  EXPECT_FALSE(seen("x100"));
  const double coins = held(Bag::Coin);
  press("获得玉米8个", "btnGet");
  EXPECT_EQ(held(Bag::Coin), coins + 2 * 100);
  picture("task_recommend_flight");
  frames(4);
  EXPECT_TRUE(in("获得玉米8个", "finishedTag"));
  EXPECT_TRUE(seen("4") && seen("2")) << "rewards that are left today, and double ones";
  open("close");
  EXPECT_FALSE(marked("推荐"));
}

TEST_F(Tasks, RewardsThatAreUnderWayCountAmongThoseOfTheDay) {
  server.serve([&] {
    Reply reply(server);
    for (const auto& goal : Tables::rows("t_task_comp"))
      progress(player, goal["F_type"], goal.value("f_Jump_comparisonvalue", 0), goal["f_comp_num"], reply);
  });
  open("推荐");
  frames(4);
  server.setDelay(3);
  const auto cells = RecommendTaskManager::instance->object().inChildren<RecommendTaskCell>();
  ASSERT_GT(cells.size(), 5);
  for (const RecommendTaskCell* cell : cells) tapOn(middleOf(*cell->object().findDeep("btnGet")), 1);
  EXPECT_TRUE(seen("已达到每日领取上限"));
  EXPECT_EQ(std::ranges::count(log, "发送消息：TaskGetRewardReq"), 5);
}

TEST_F(Tasks, ALateListShowsInNoOtherWindow) {
  server.setDelay(1.5);
  MainButtonUi::_instance->openTask(nullptr);
  frames(0.5f);
  click("close");
  frames(0.5f);
  MainButtonUi::_instance->openAchievement();
  until([] { return bool(seen("小镇达到15级")) || seen("登录游戏"); });
  EXPECT_FALSE(seen("登录游戏"));
}

TEST_F(Tasks, SendNobodyToAFactoryThatHeHasNotBuilt) {
  const char* ofBakery = "制作面包2次";
  open("推荐");
  frames(4);
  EXPECT_TRUE(seen(ofBakery));
  open("close");
  std::erase_if(player.of<Standing>().buildings,
                [](const auto& one) { return one.second.type == BuildingType::shipinjiagongchang; });
  open("推荐");
  frames(4);
  EXPECT_TRUE(seen("获得玉米8个"));
  EXPECT_FALSE(seen(ofBakery));
}

TEST_F(Tasks, AskForWhatCanBeDoneByThen) {
  const struct {
    const char *list, *atOnce, *later;
    int before, after;  // levels
  } cases[] = {{"推荐", "获得玉米8个", "获得牛奶2瓶", 3, 6},
               {"任务", "完成快递订单3次", "装满高铁车厢3节", 5, 8}};
  for (const auto& [list, atOnce, later, before, after] : cases)
    for (const int level : {before, after}) {
      player.of<Profile>().level = level;
      open(list);
      frames(4);
      EXPECT_TRUE(seen(atOnce)) << level;
      EXPECT_EQ(bool(seen(later)), level == after) << later;
      open("close");
    }
}

TEST_F(Tasks, LeadToWhereTheyAreDone) {
  using W = WindowType;
  open("任务");
  press("制作鸡饲料3次", "btnGetUnable");
  frames(2);
  EXPECT_TRUE(isOpen(W::Factory) && !isOpen(W::Task));
  picture("task_factory");
  MainButtonUi::_instance->CloseAllWnd();
  frames(0.5f);
  const std::pair<int, int> cases[] = {
      {110031, W::Factory}, {110041, W::Breed},        {110061, W::Train},      {110071, W::Inventory},
      {110081, W::Shop},    {120051, W::UnlockWindow}, {120071, W::HeroEmploy}, {160101, W::HeroWorkingSite},
  };
  for (const auto& [goal, window] : cases) {
    TaskJump::OnClickSkip(TaskCompJsonData::getItemData(goal));
    frames(2);
    EXPECT_TRUE(isOpen(window)) << goal;
    MainButtonUi::_instance->CloseAllWnd();
    frames(0.5f);
  }
  Manager::buildingforTypeDic.at(BuildingType::kuaidizhan)->state = UBuilding::Broken;
  TaskJump::OnClickSkip(TaskCompJsonData::getItemData(160071));
  frames(2);
  EXPECT_TRUE(isOpen(W::UnlockWindow)) << "a station in ruins";
  MainButtonUi::_instance->CloseAllWnd();
  Manager::buildingforTypeDic.at(BuildingType::siliaochang)->state = UBuilding::Working;
  TaskJump::OnClickSkip(BuildingType::siliaochang);
  frames(0.5f);
  EXPECT_TRUE(seen("请先建造饲料厂"));
  EXPECT_FALSE(isOpen(W::Factory));
  TaskJump::OnClickSkip(TaskCompJsonData::getItemData(160041));
  frames(1);
  EXPECT_TRUE(seen("蛋鸡场")) << "in the build menu";
  picture("task_build");

  UBuilding& farm = *Manager::buildingforTypeDic.at(BuildingType::danjichang);
  farm.state = UBuilding::Working;
  const auto fromMiddle = [&farm] {
    const Vec2 place = CameraManager::instance->MainCamera->toScreen(farm.object().worldPosition());
    return Vec2::distance(place, Screen::size() / 2);
  };
  const float before = fromMiddle();
  TaskJump::OnClickSkip(TaskCompJsonData::getItemData(160041));
  frames(1);
  EXPECT_LT(fromMiddle(), before / 4) << "the menu has no more of it: it waits to be finished";
}

TEST_F(Tasks, BringNoSeedsOverWhatIsOpenedOnTheWay) {
  click("bubble");
  click("建造");
  frames(1);
  EXPECT_TRUE(seen("选择想要建造的东西"));
  EXPECT_FALSE(seen("按住作物，拖到耕地上种植"));
}

class DailyTasks : public Served {};

// The last chest asks for 100 points.
TEST_F(DailyTasks, FillTheBarAtEachLevel) {
  constexpr int points = 14, opensAt = 5, last = 16;
  Visitor me{"xiaomai"};
  start();
  logIn(me);
  for (int level = opensAt; level <= last; ++level) {
    server->serve([&] { player(me).of<Profile>().level = level; });
    me.client->ask("TaskListReq", "moduleId: 11");
    int sum = 0;
    for (const auto& list : me.client->heard<protocol::TaskListRes>(MSG::TaskListRes))
      for (const auto& task : list.tasks())
        for (const auto& reward : task.rewards())
          if (reward.itemid() == points) sum += reward.num();
    EXPECT_GE(sum, 100) << level;
    me.client->news();
  }
}
