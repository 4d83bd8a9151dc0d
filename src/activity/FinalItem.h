#pragma once

#include "activity/passReward.h"
#include "core/table.h"

class Button;
class GetItemId;
class Text;
struct ActiveTicketJsonData;

// The last level of the pass, with the grand prize.
class FinalItem : public Component {
 public:
  void init(Row<ActiveTicketJsonData> info);
  void onClickGetReward(int type);
  bool waits() const;  // the prize can be taken

  static void members(Class&);

 private:
  Row<ActiveTicketJsonData> info;
  PassReward reward;
  Bound<Text> levelText, tip;
  Bound<Image> iconVip;
  Bound<Button> btnVipGet;
  Bound<GetItemId> prize;
  Bound<SceneObject> vipObj, lockObj, getOverObj, levelTip;
};
