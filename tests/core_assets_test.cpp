// Pictures and templates as features ask for them, with the game's own tables and content.
#include "core/AssetsManager.h"
#include "core/LoadExcelData.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "engine/figure.h"
#include "startup/AALoader.h"
#include "startup/FrameEntry.h"
#include "tests/support/play.h"

// Asks the asset lookups for pictures, figures and templates against the packed content. SetUp
// keeps an order: the catalogue is opened, the root is set, then the tables are loaded while
// frames run until LoadExcelData has finished, because item icons are checked against the
// F_picture of their rows. Lookups are compared by sprite name, with "none" for no sprite; where
// two pictures share a name, as with snow, pointers are compared.
class CoreAssets : public Play {
 protected:
  AALoader& loader = AALoader::Loader();

  void SetUp() override {
    ASSERT_TRUE(Catalogue::open(programFolder() / "content"));
    Assets::setRoot("Assets/Velmora/Res/");
    FrameEntry::Entry().LoadData();
    ASSERT_TRUE(until([] { return LoadExcelData::finished; }));
  }
  static std::string name(const Sprite& sprite) { return sprite ? sprite->name : "none"; }
  // Takes the first row of this type in the order of dataDic, and gives 0 if there is none.
  static int item(int type) {
    for (const auto& [id, row] : ItemJsonData::dataDic)
      if (row->F_type == type) return id;
    return 0;
  }
};

TEST_F(CoreAssets, FindsPicturesByWhatIsKnownOfThem) {
  using A = AssetsManager;
  const int farm = 202, fence = 8001;
  // An empty hero name falls back to TX_default, while an empty charge name, a negative item and
  // an unknown name give no sprite. Board 0 shares the picture of board 1.
  const std::pair<std::string, std::string> cases[] = {
      {name(A::LoadItemBoardIcon(0)), "qdwpk_1"},
      {name(A::LoadItemBoardIcon(7)), "qdwpk_7"},
      {name(A::LoadHeroHeadSprite("")), "TX_default"},
      {name(A::LoadItemIcon(2)), ItemJsonData::getItemData(2)->F_picture},
      {name(A::LoadItemIcon(item(24))), ItemJsonData::getItemData(item(24))->F_picture},
      {name(A::LoadItemIcon(item(61))), ItemJsonData::getItemData(item(61))->F_picture},
      {name(A::LoadLitterItemIcon(2)), ItemJsonData::getItemData(2)->F_picture + "60x60"},
      {name(A::LoadBuildingIcon(farm, -1)), "danjichang"},
      {name(A::LoadFenceIcon(fence, "01", 1)), "zhalan_01_01"},
      {name(A::LoadDiKuaiUnLockIcon()), "weijiesuodikuaijiesuo"},
      {name(A::LoadChargeRes("")), "none"},
      {name(A::LoadItemIcon(-5)), "none"},
      {name(A::LoadFuncIcon("there is no such name")), "none"},
  };
  for (const auto& [found, wanted] : cases) EXPECT_EQ(found, wanted);
}

TEST_F(CoreAssets, BuildingsWearSnowWhereThereIsAPictureOfIt) {
  const int farm = 202;
  const Sprite green = AssetsManager::LoadBuildingIcon(farm), plot = AssetsManager::LoadDiKuaiUnLockIcon();
  ASSERT_TRUE(green && plot);
  // This flag is static and outlives the test, so it is set back below. The ASSERT stands before
  // it: a failure there can't leave the snow on for other tests.
  AssetsManager::snowy = true;
  const Sprite white = AssetsManager::LoadBuildingIcon(farm);
  // The snowy picture has the same name as the green one, so only the pointers tell them apart.
  EXPECT_EQ(name(white), name(green));
  EXPECT_NE(white, green);
  const auto works = Assets::load<Skeleton>("Figure/works.figure"), snowed = AssetsManager::inSeason(works);
  const Skeleton::Picture &house = works->skins.at("siliaochang")[0],
                          &under = snowed->skins.at("siliaochang")[0];
  EXPECT_EQ(name(under.sprite), name(house.sprite));
  EXPECT_NE(under.sprite, house.sprite);
  AssetsManager::snowy = false;
  EXPECT_EQ(AssetsManager::LoadBuildingIcon(farm), green);
  // Without snow, inSeason hands back the very skeleton it was given, not a copy.
  EXPECT_EQ(AssetsManager::inSeason(works), works);
}

TEST_F(CoreAssets, EveryHeroAndEveryFishMoves) {
  for (const auto& [hero, stars] : HeroStarJsonData::dataDic) {
    const SceneObject* portrait = AssetsManager::LoadHeadLHSpinePrefab(hero);
    ASSERT_TRUE(portrait) << "hero " << hero;
    EXPECT_TRUE(portrait->get<Figure>()->has("animation/born"));
  }
  for (const auto& [id, row] : ItemJsonData::dataDic)
    if (row->F_type == 61) {
      EXPECT_TRUE(AssetsManager::LoadFishSpinePrefab(id, row->F_spine)) << row->F_spine;
    }
  EXPECT_FALSE(AssetsManager::LoadHeadLHSpinePrefab(-1));
}

// An update of the content between two logins takes away what the first one has loaded.
TEST_F(CoreAssets, LoadsTemplatesAnewThatWereReleased) {
  // The Ref turns empty when its template is released, which a plain pointer would not show.
  const Ref<SceneObject> before = AssetsManager::LoadHeadLHSpinePrefab(101);
  ASSERT_TRUE(before);
  Assets::release("Prefab/UI/Hero/HeroSpines/UI/skFarmer.prefab");
  EXPECT_FALSE(before);
  const SceneObject* after = AssetsManager::LoadHeadLHSpinePrefab(101);
  ASSERT_TRUE(after);
  // A copy with all children shows that the template was really built again.
  EXPECT_EQ(copy(*after).childCount(), after->childCount());
}

TEST_F(CoreAssets, TellsOfALoadLaterOrAtOnceAndNeverOfAFailedOne) {
  const std::string address = "Assets/Velmora/Res/Art/UI/Icons/ItemAtlas.spriteatlas";
  std::vector<std::string> told;
  auto load = [&](const std::string& path) {
    loader.LoadAssetAsync<Atlas>(
        path, [&](float progress) { told.push_back(str("progress ", progress)); },
        [&](std::string result, std::shared_ptr<const Atlas> atlas) {
          told.push_back(result + (atlas ? "" : " without anything"));
        });
  };
  load(address);
  // The first load reports nothing within the call; its callbacks come with a later frame.
  EXPECT_TRUE(told.empty());
  load("Assets/Velmora/Res/Art/UI/Icons/Nothing.spriteatlas");
  frames(1);
  // One frame serves both loads, yet only one success is told: the missing atlas calls neither
  // callback.
  EXPECT_EQ(told, std::vector<std::string>{"success"});
  load(address);
  // The atlas is loaded by now, so progress 1 and success arrive before load returns.
  EXPECT_EQ(told, (std::vector<std::string>{"success", "progress 1", "success"}));
  // The address has no prov_ folder and so belongs to "common". Once that group is released, the
  // next load has to wait for a frame again, and told stays at 3.
  loader.ReleaseGroupAsset("common");
  load(address);
  EXPECT_EQ(told.size(), 3);
}

TEST_F(CoreAssets, KnowsTheGroupOfAnAddress) {
  // A group is a folder "prov_" with digits, put in lower case; "Assets/prov_1" has no slash after
  // it and doesn't count. Such a folder wins over luatxt, and luatxt over estore.
  const std::pair<const char*, const char*> cases[] = {
      {"Assets/prov_12/a.png", "prov_12"}, {"Assets/PROV_07/a.png", "prov_07"},
      {"Assets/prov_ab/a.png", "common"},  {"Assets/prov_-1/a.png", "common"},
      {"Assets/prov_1", "common"},         {"estore/prov_ab", "estore"},
      {"estore/luatxt/a", "luatxt"},       {"prov_03/luatxt/a", "prov_03"},
      {"Assets/a.png", "common"}};
  for (const auto& [address, group] : cases)
    EXPECT_EQ(AALoader::GetGroupNameByPath(address), group) << address;
}
