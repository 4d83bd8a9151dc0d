#pragma once

#include <string>

#include "engine/component.h"

class Text;

// The last six dots of a text appear one after the other, again and again.
class loadingwait : public Component {
 public:
  std::string tip = "场景加载中......";

  void showTip(std::string tip);

  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Ref<Text> tiptext;
  float index = 0;  // dots, less one
};
