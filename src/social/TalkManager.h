#pragma once

#include "engine/object.h"

// The chat. There is none yet.
class TalkManager : public Component {
 public:
  static Ref<TalkManager> instance;
  Ref<SceneObject> BtnRedDot, BtnWordsRedDot;  // badges of its own: a friend has written, or the group
};
inline Ref<TalkManager> TalkManager::instance;
