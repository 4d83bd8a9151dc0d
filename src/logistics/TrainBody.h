#pragma once

#include <vector>

#include "building/BuildingType.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "game/Exchange.names.h"
#include "logistics/FillTip.h"
#include "net/awaited.h"

class Text;
class TextMsgManager;

// Where the train of a line is on its round.
struct TrainState {
  enum : int { Loading = 1, Unloading = 2, Away = 3, Back = 4 };
};

// A carriage at the platform. Its door stands open while the player has something to do with the goods.
class TrainBody : public Fillable {
 public:
  using Action = std::function<void()>;
  enum Kind { Head, Middle, Tail };
  // The closed door, by kind; the way to where it is open; and the goods behind it.
  static constexpr Vec2 DOOR_POS[] = {{80, -6}, {1, -6}, {-25, -6}};
  static constexpr Vec2 DOOR_OFFSET{-106, 4}, ITEM_OFFSET{-4, -5};

  int state = 0;       // of its train, when it was laid out
  int itemnum = 0;     // goods that still have to take off for it
  Net::Awaited asked;  // to be loaded or unloaded

  void initData(int bodytype, Shared<const TrainItem> itemData, int state, int trainId, int index,
                bool isUpdate);
  void shutDoor();  // at once, as on a train that comes in
  void OpenDoor(bool isfull, Action callback);
  void CloseDoor(bool isfull, Action callback);
  void CreateItem(float delay, Action callback);  // one of its goods drops into it
  void showGoods(bool on);
  void showGetItem();  // what it has brought flies to the player
  void onClickItem();
  bool requestExchangeItem();  // unloads it; false when it comes too soon after the last time
  void fetch();                // the same, and the goods are gone at once
  void release();              // ends all its movements
  void ClearFx();

  Slot slot(int index) override;
  Vec3 getItemPosition(int index) override;
  void fill(int index, int repayOption) override;

  int getTrainId() const;
  int getTrainState() const;
  int getIndex() const;  // from 1
  int GetBodyType() const;
  bool isFull() const;  // loaded, or with something to be unloaded
  Shared<const TrainItem> getItem() const;
  bool pressable() const;
  void SetItemInteract(bool interactable);

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Vec2 closedDoor() const { return DOOR_POS[bodytype]; }
  void showStock();

  Bound<SceneObject> door, itemNode;  // the mark of a closed carriage is the door's first child
  Bound<Image> itemIcon, bodyImg;
  Bound<Button> btn_item;
  Bound<Text> itemNum;
  float hight = 5;    // above the icon, where goods appear
  float time = 0.5f;  // that they take to reach it
  std::vector<Sprite> baseBoardSprite;
  Ref<TextMsgManager> textMsg;
  int bodytype = Head, trainId = 0, index = 0, itemId = 0;
  bool full = false, fetching = false;
  Shared<const TrainItem> item;
  std::vector<Ref<SceneObject>> itemsobj;  // in the air
};
