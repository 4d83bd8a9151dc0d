// Toasts and message boxes, as they pile up and get out of each other's way.
#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/catalogue.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "tests/support/play.h"
#include "toast/BlankOffToast.h"
#include "toast/TextTip.h"
#include "toast/ToastManager.h"

class UiToast : public Play {
 protected:
  SceneObject& canvas = Scene::root().addChild("canvas");
  ToastManager* toasts = nullptr;

  void SetUp() override {
    ASSERT_TRUE(Catalogue::open(programFolder() / "content"));
    canvas.add<Canvas>();
    copy(*Assets::prefab("Prefab/UI/Toast/Layers.prefab"), &canvas);
    frames();
    toasts = ToastManager::Instance.get();
  }
  int lines() { return toasts->object().find("Parent")->childCount(); }
  void toast(const std::string& text, int id = 0) { toasts->CreatToast(text, nullptr, id, true); }
};

TEST_F(UiToast, TheSameMessageIsShownOnceWithinHalfASecond) {
  toast("金币不足", 5);
  toast("金币不足", 5);
  EXPECT_EQ(lines(), 1);
  frames(0.6f);
  toast("金币不足", 5);
  toast("仓库已满，请先出售一些货物再来收取", 6);
  frames(0.3f);
  EXPECT_EQ(lines(), 3);
  picture("toasts");
  frames(3);
  EXPECT_EQ(lines(), 0);
}

TEST_F(UiToast, TheSameMessageComesAgainOnceItHasGone) {
  toast("金币不足", 5);
  frames(3);
  toast("金币不足", 5);
  EXPECT_EQ(lines(), 1);
}

TEST_F(UiToast, AToastAfterTheLayerWasClearedTouchesNoneThatHasGone) {
  toast("一");
  toasts->DestoryOthers();
  toast("二");
  frames(0.5f);
  EXPECT_EQ(lines(), 1);
}

TEST_F(UiToast, ATextAtAFingerInACornerCanBeRead) {
  const Rect screen = canvas.worldRect();
  for (const Vec3 corner : {Vec3{screen.x, screen.y}, Vec3{screen.right(), screen.top()}}) {
    SceneObject& tip = copy(*Assets::prefab("Prefab/UI/Toast/TextTip.prefab"), &canvas);
    tip.get<TextTip>()->init("网络中断，请稍后再试", corner, 0, 0, nullptr);
    frames(0.6f);
    const Vec2 middle = tip.worldPosition().xy(), half{tip.get<Text>()->preferredWidth() / 2, 16};
    EXPECT_TRUE(screen.contains(middle - half) && screen.contains(middle + half)) << middle.x;
  }
  picture("text_in_corner");
}

TEST_F(UiToast, ABoxMayOpenTheNextOne) {
  bool second = false;
  toasts->showMsgBox(
      MessageBox::OK_OR_CANCEL, "", "收取之前，是否先把仓库里的货物卖掉？",
      [&] {
        toasts->showMsgBox(MessageBox::OK, "提示", "好的", [&] { second = true; }, nullptr, "知道了", false);
      },
      nullptr, "", false);
  frames(0.2f);
  picture("messageBox");
  click("btnConfirm");
  click("知道了");
  EXPECT_TRUE(second);
  EXPECT_FALSE(seen("知道了"));
}

TEST_F(UiToast, TheLostConnectionIsShownForASecondAtLeast) {
  toasts->updateNetState(false, false);
  frames();
  picture("netState");
  toasts->updateNetState(true, false);
  EXPECT_TRUE(seen("reconnecttip"));
  frames(1.1f);
  toasts->updateNetState(true, false);
  EXPECT_FALSE(seen("reconnecttip"));
}

TEST_F(UiToast, ATapElsewhereClosesPopUpsOnce) {
  SceneObject& popUp = canvas.addChild("popUp");
  popUp.setSize({200, 200});
  int closed = 0;
  popUp.add<BlankOffToast>().OffCallback = [&] { ++closed; };
  ToastManager::addBlankOffToast(popUp);
  for (int frame = 0; frame < 3; ++frame) ToastManager::checkBlankOffUI({10, 10});
  EXPECT_EQ(closed, 1);
}
