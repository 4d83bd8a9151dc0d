#pragma once

#include "badges/RedDotSystem.h"
#include "engine/object.h"

class Text;

// Shows a badge at whatever the template puts it on; see content/Package/Prefab/UI/Common/redDot.prefab.
class RedDotItem : public Component {
 public:
  Pim::RedDotDefine redKey = Pim::RedDotDefine::None;
  Bound<SceneObject> redDotObj;
  Bound<Text> countText;

  void OnRedDotStateChangeEvent(Pim::RedDotType type, bool active, int count);

  void started() override;
  void shown() override;
  void destroyed() override;
  static void members(Class&);
};
