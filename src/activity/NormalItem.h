#pragma once

#include "activity/passReward.h"
#include "core/table.h"

class TicketEffectManager;
class Text;
struct ActiveTicketJsonData;

// A level of the pass: a reward for everybody, and a paid one.
class NormalItem : public Component {
 public:
  void init(Row<ActiveTicketJsonData> info, bool toUnlock);  // locked still, when it will be unlocked now
  void showUnlock(float delay);
  void onClickGetReward(int type);
  void onClickDetail(int type);  // 0 and 1 tell what a reward is, others end that
  bool GetCanToGet() const { return canToGet; }
  bool waits() const;  // something can be taken

  static void members(Class&);

 private:
  Row<ActiveTicketJsonData> info;
  bool canToGet = false;  // the paid one, with the pass
  PassReward normalReward, vipReward;
  Bound<Text> levelText, numNormal, numVip;
  Bound<Image> iconNormal, iconVip;
  Bound<SceneObject> btnNormalGet, btnVipGet, btnDetailNormal, btnDetailVip, normalObj, vipObj, normalBase,
      vipBase, normalOverTip, vipOverTip, lockObj, levelTip;
  Bound<TicketEffectManager> unlockEffect;
};

// Tells what a reward is while a finger lies on it.
class DetailBtn : public Component {
 public:
  int type = 0;
  Ref<NormalItem> item;

  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override;

  static void members(Class&);
};
