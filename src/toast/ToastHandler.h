#pragma once

#include "engine/image.h"
#include "engine/text.h"

// One toast line: it fades away by itself.
class ToastHandler : public Component {
 public:
  void InitToast(std::string str, std::function<void()> callback);
  void FadeOut(std::function<void()> callback);
  void Move(float speed, int targetPos);
  void release();  // at once

  static void members(Class&);

 private:
  Bound<Image> image;
  Bound<Text> text;
};

// The lines of a toast layer, the newest first. Each pushes the older ones upwards.
struct ToastLines {
  std::vector<Ref<ToastHandler>> ToastList;
  int lastmsgid = -1;
  float Timer = 0;  // seconds since the last one

  // False when the same message, told by a number above 0, was shown just before.
  bool show(const SceneObject& line, SceneObject& parent, const std::string& str,
            std::function<void()> action, int msgid);
  void ToastMove(float speed);
};
