// The pool of objects that come and go often, and the panels that scripts may bring.
#include "engine/assets.h"
#include "engine/button.h"
#include "engine/catalogue.h"
#include "engine/files.h"
#include "engine/scene.h"
#include "engine/scripts.h"
#include "engine/text.h"
#include "spare/UIManager.h"
#include "tests/support/play.h"
#include "ui/PoolMgr.h"

namespace {

struct Welcome : BasePanel {
  int shown = 0;
  std::string clicked;

  void ShowMe() override { ++shown; }
  void OnClick(std::string btnName) override { clicked = btnName; }
  static void members(Class&);
};

}  // namespace

MEMBERS(Welcome, BasePanel)

class UiManagers : public Play {
 protected:
  UiManagers() { Catalogue::open(programFolder() / "content"); }
};

TEST_F(UiManagers, ThePoolLendsWhatItGotBack) {
  PoolMgr& pool = PoolMgr::GetInstance();
  SceneObject& icon = Scene::root().addChild("Icon");
  const Ref<SceneObject> first = pool.GetObj(icon), second = pool.GetObj(icon);
  EXPECT_NE(first, second);
  EXPECT_EQ(first->name, "Icon");

  pool.PushObj("Icon", first);
  pool.PushObj("Icon", second);
  EXPECT_FALSE(first->activeInScene());
  first->destroy();  // by somebody who should not
  EXPECT_EQ(&pool.GetObj(icon), second.get());
  EXPECT_TRUE(second->activeInScene());
  EXPECT_EQ(second->parent(), &Scene::root());

  pool.PushObj("Icon", second);
  pool.Clear();  // its scene has gone
  EXPECT_NE(&pool.GetObj(icon), second.get());
}

TEST_F(UiManagers, PanelsAreShownByNameAndFindTheirWidgets) {
  const auto prefab = std::shared_ptr<SceneObject>(SceneObject::make("Welcome"));
  prefab->add<Welcome>();
  SceneObject& start = prefab->addChild("start");
  start.setSize({200, 80});
  start.add<Button>();
  start.add<Text>().setText("开始");
  Assets::provide<SceneObject>(AssetsConf::assetPath + "UI/Welcome", prefab);

  UIManager& panels = UIManager::GetInstance();
  Ref<Welcome> panel;
  for (int i = 0; i < 2; ++i) {
    panels.ShowPanel<Welcome>("Welcome", E_UI_Layer::Top, [&](Welcome& shown) { panel = shown; });
    frames(0.2f);
  }
  ASSERT_TRUE(panel);
  EXPECT_EQ(panel->shown, 2);
  EXPECT_EQ(panel->object().parent()->name, "Top");
  EXPECT_EQ(panel->GetControl<Text>("start")->text(), "开始");
  click("start");
  EXPECT_EQ(panel->clicked, "start");
  panels.HidePanel("Welcome");
  EXPECT_FALSE(panel || panels.GetPanel<Welcome>("Welcome"));
}

// A panel that no class knows: the template names BasePanel, the script says what it does.
TEST_F(UiManagers, AScriptBringsAPanelOfItsOwn) {
  const auto prefab = std::shared_ptr<SceneObject>(SceneObject::make("News"));
  prefab->add<BasePanel>();
  SceneObject& start = prefab->addChild("start");
  start.setSize({200, 80});
  start.add<Button>();
  start.add<Text>().setText("看看");
  Assets::provide<SceneObject>(AssetsConf::assetPath + "UI/News", prefab);

  Scripts scripts;
  scripts.run(R"(
    hotfix("BasePanel.OnClick", function(self, name) self:GetControl(name, "Text"):setText("看过了") end)
    frames = 0
    function count() frames = frames + 1 end
    MonoMgr.GetInstance():AddUpdateListener(count)
    UIManager.GetInstance():ShowPanel("News", E_UI_Layer.Top, function(panel) shown = panel end))",
              "news");
  frames(0.2f);
  click("看看");
  EXPECT_TRUE(seen("看过了"));
  scripts.run(R"(MonoMgr.GetInstance():RemoveUpdateListener(count) before = frames)", "news");
  frames(0.2f);
  EXPECT_TRUE(scripts.run("return alive(shown) and before > 0 and frames == before", "news").at(0).truth());
}

TEST_F(UiManagers, AScriptStoresTheSettingsOfAnimations) {
  Scripts scripts;
  scripts.run(R"(Tarn.PBTweenManager.saveTweenData{
                   {tweenName = "open", tweenAniList = {{tweenName = "scale", v4List = {{key = "to", x = 1.5}}}}}})",
              "tweens");
  const auto stored = readFile(dataFolder() / "pbTweenData");
  ASSERT_TRUE(stored);
  EXPECT_TRUE(scripts.run("return #Tarn.PBTweenManager.getTweenData() == 0", "tweens").at(0).truth())
      << "the content has none";
  Assets::provide<std::string>("Assets/Resources_moved/Data/pbTweenData",
                               std::make_shared<std::string>(*stored));
  EXPECT_EQ(scripts.run("return Tarn.PBTweenManager.getTweenData()[1].tweenAniList[1].v4List[1].x", "tweens")
                .at(0)
                .number(),
            1.5);
}
