#pragma once

#include "core/orderedMap.h"
#include "engine/sprite.h"
#include "game/Task.names.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}
class FishItem;
class FishingCollectionBonus;
class Image;
class Text;

// All kinds of fish, those that the player has caught first. Its badge tells of rewards for the fisher.
class FishingHandbook : public ServerView {
 public:
  static Ref<FishingHandbook> instance;

  void Show(const OrderedMap<int, int>& fishList, int totalType, int colletType, bool showtask);
  void Hide();
  void OnSelectFish(Ref<FishItem> fishItem);
  void UpdateFishInfo();
  void OnClickBonus();
  void RequestTaskState(int index);  // 0: of the day, then those of the collection
  void RequestTaskList(int moduleId);
  void askAgain() override { RequestTaskState(0); }
  void UpdateRedPoint();

  void InitListener();
  void ClearListener();
  void OnDataRes(MSG msg, const Message::MessageEvent& event);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  Bound<Text> fishName, fishDesc, fishNum, fisCollectNum;
  Bound<Image> fishIcon, rareIcon;
  std::vector<Sprite> rareTags;  // from quality 1
  Bound<SceneObject> fishItemPrefab, fishContent, redPoint;
  Bound<FishingCollectionBonus> fishingCollectionBonus;
  Ref<FishItem> currentFishItem;
  Shared<const TaskListRes> dailyList, achieveList;
};
