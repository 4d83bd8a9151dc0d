#pragma once

#include "engine/object.h"
#include "game/Welfare.names.h"

class Text;

// The calendar of a month: one present a day, and a few missed days that can be made up for.
class SignManager : public Component {
 public:
  static Ref<SignManager> instance;
  Shared<const SginGroupListRes> sginBaseMessage;  // as last told

  void UpdateSgin();  // asks how its days stand
  void UpdateInfo(const SginGroupListRes& reply);
  void initPass();  // the way to the level pass
  void SkipToActiveTicket();
  void HelpShuoMing();

  void created() override { instance = this; }
  static void members(Class&);

 private:
  Bound<SceneObject> content, ticketNode, PassBuy, PassOver;
  Bound<Text> remainderNum, titleNum;
};
