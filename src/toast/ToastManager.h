#pragma once

#include "engine/sprite.h"
#include "toast/MessageBox.h"
#include "toast/ToastHandler.h"

namespace protocol {
class ItemShowRes;
}
using namespace protocol;

class Achievement;
class GetItem;
class InventoryTip;
class loadingwait;

// The toast layer: short texts that fade away, and message boxes.
class ToastManager : public Component {
 public:
  using Action = MessageBox::Action;

  static Ref<ToastManager> Instance;
  static Ref<ToastManager> GetInstance();

  // Short forms that stand a missing layer: a text, or a row of the tip table.
  static void tip(const std::string& text, bool sound = true);
  static void tip(int id, bool sound = true);

  void CreatToast(std::string str, Action action, int msgid, bool playSound);
  void ToastMove(float speed);
  void showMsgBox(int type, std::string title, std::string content, Action callback, Action cancel,
                  std::string confirmtip, bool fromCharge);
  void showOwnMsgBox(int type, std::string title, std::string content, Action callback, Action cancel,
                     std::string confirmtip);

  // Celebrates a task, a new level or more land; `type` says which. The pop-up is made with the first one.
  Ref<Achievement> achievement;
  void showAchievement(int type, std::string Sprite, std::string Tip,
                       Shared<const ItemShowRes> itemChangeRes);

  // --- What the player gains flies to where it will be found; in ToastManager.itemFlights.cpp ---
  // From a thing of the town, or from a place of the interface. A scale of 1 is an item's usual size.
  void createGetItem(Ref<SceneObject> target, int itemId, int num);
  void createGetItem(Vec3 uiposition, int itemId, int num, float scale);
  void createGetItem(Vec3 uiposition, int itemId, int num, Ref<SceneObject> target, float scale);
  // Out of the bag; only money and what stays in the bag flies.
  void createGetItemTipFormInventory(int itemId, int num, float Scale, Action callback);
  // Out of a gift pack, which flies from BonusPoints to FlyItemSwitchPos first; jewels, experience and cloud
  // coins.
  void createGetItemTipFormRecommendTask(int itemId, int num, Ref<SceneObject> BonusPoints,
                                         Ref<SceneObject> FlyItemSwitchPos, Sprite spr, float Scale,
                                         Action callback);
  void checkInventoryTipShow(int itemNum);  // goods are on their way to the warehouse
  void checkGetOver();                      // and have landed there
  // The picture of a newly unlocked button flies to its place, and the button appears. In
  // ToastManager.unlockFlight.cpp.
  void createGetItemTipFromUPDateLevel(Sprite itemIcon, Ref<SceneObject> positionFi, int id, Action callback);

  // A text that rises from a place of the interface and fades. With `trackcd` several come one by one.
  void createTextTip(Vec3 uiposition, std::string content, bool trackcd);

  // The sign that the connection is lost. It stays for a second at least; `outtime` says that it won't
  // return.
  void updateNetState(bool connected, bool outtime);
  void Clear();
  void DestoryOthers();  // all that has gathered on the layer

  // Pop-ups that go when the player taps elsewhere; the map's camera asks once for each press. In
  // ToastManager.tapBeside.cpp.
  static void addBlankOffToast(Ref<SceneObject> toast);
  static void removeBlankOffToast(Ref<SceneObject> target);
  static void clearBlankOff();
  static void offBlankOffCheck();
  static void checkBlankOffUI(Vec2 touchpos);

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  GetItem& takeCell(const Ref<SceneObject>& prefab);
  void flyToBag(int num);
  void gainExperience(int num);

  Bound<SceneObject> ToastPrefab, Parent;
  // Where gains fly to, and what they are made from; the town's scene fills them.
  Ref<SceneObject> jewelNode, GoldNode, DWCoinNode, ExpNode;
  Ref<InventoryTip> inventoryTip;
  Ref<SceneObject> getTipCellPrefab, getTipMsgCellPrefab, unlockPrefab, textTipPrefab;
  int getNum = 0;           // on their way to the warehouse
  int tipMsgNum = 0;        // that have flown out of the bag
  float textTipCDTime = 0;  // seconds that the next text waits
  Bound<MessageBox> ownMessageBox;
  Ref<SceneObject> reconnecttip;
  Ref<loadingwait> loadingtip;
  Ref<MessageBox> messageBox;  // made when it is first needed, on the main screen where there is one
  bool connectoutflag = false;
  float connectcdtime = 0;  // seconds until the sign may go
  ToastLines lines;
};
