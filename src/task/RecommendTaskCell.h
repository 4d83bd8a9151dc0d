#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/component.h"
#include "engine/sprite.h"
#include "game/Task.names.h"
#include "hero/HeroSpineManager.h"
#include "task/taskGoals.h"

class EffectsManager;
class Image;
class RecommBonusPoints;
class Text;

// A hero and what he suggests. Whoever takes the reward sees him go and come back.
class RecommendTaskCell : public Component {
 public:
  using Action = std::function<void()>;
  inline static std::map<int, int> heroSpineDic;  // task to its hero, for the whole run

  void initTask(const TaskInfo& data, TaskTargets targetList, std::vector<std::string> describe, int model);
  int TaskStatus() const { return taskStatus; }
  bool isClaimed() const;
  float TotalRate() const { return totalrate; }

  void OnClickGet();
  void OnClickGoTo();

  void showSpine(Action callback);  // which runs when the hero has come
  void CloseSpine(Action callback);
  void spineKill();
  void showScoreBonus();
  void hideScoreBonus();

  static void members(Class&);

 private:
  void showHero();
  void comeBack();
  void GetItemFly();

  int taskStatus = 0, taskId = 0;
  float totalrate = 0, fill = 0;  // how much is done, and what the bar shows of it
  int index = 0;                  // rewards in the tip
  Row<TaskCompJsonData> currentComp;
  ItemCounts rewardlist;

  Bound<Text> detailTipText, detailNumText;
  std::vector<Ref<SceneObject>> bonusCell;
  Bound<Image> derailProgress, TaskTypeIcon;
  Sprite libao;  // flies with the rewards in it
  Bound<SceneObject> btnGoto, finishedTag, btnGet, rewardTow, FlyItemSwitchPos, heroSpineParent;
  Bound<EffectsManager> bonEff, board, heroSpineNode;
  Bound<RecommBonusPoints> bonusPoints;
  HeroPortrait heroSpine;
};
