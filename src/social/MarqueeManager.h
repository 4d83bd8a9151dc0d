#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <vector>

#include "engine/object.h"
#include "game/Notice.names.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}
class Text;

// Announcements that cross the main screen from right to left, one after the other.
class MarqueeManager : public Component {
 public:
  static Ref<MarqueeManager> instance;

  bool moving = false;  // an announcement is on its way, from its first pass to its last
  float contentlength = 0, tipslength = 0;
  int times = 0;  // passes that are left, with the present one
  float delaytime = 5;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void updateMarqueeInfos(const google::protobuf::RepeatedPtrField<MarqueeInfo>& infos);
  void checkNeedStartShow();
  void showMsg(Shared<const MarqueeInfo> info, bool start);

  void created() override;
  void destroyed() override;
  void frame(float) override;
  static void members(Class&);

 private:
  std::vector<Shared<const MarqueeInfo>> marqueeInfos;  // waiting, those for low levels first
  Shared<const MarqueeInfo> current;
  bool covered = false;  // by the picture between two towns
  Bound<SceneObject> mask, msgNode;
  Bound<Text> tips;
};
