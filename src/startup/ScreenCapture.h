#pragma once

#include <functional>
#include <string>

#include "engine/image.h"

class Texture;

// Photos of the screen, for the phone's album and for sharing. The callback of each call runs in every case,
// so that the caller can show its buttons again.
class ScreenCapture : public Component {
 public:
  using Action = std::function<void()>;
  static ScreenCapture& instance();

  Routine Capture(Rect rect, std::string fileName, Action precall, Action callback);
  Routine CaptureOnly(Rect rect, Ref<Image> shareIcon, Action precall, Action callback);
  // Answers with the file's path, which is there only once the player has allowed it.
  static std::string Save(std::string fileName, Shared<Texture> texture, Action callback, bool toTip);

  // Whether photos may be stored; asks the player when that is not known yet.
  static void CallAndroid(std::function<void(bool)> callback);
  static void onPermission(bool granted);

  static void members(Class&);
};
