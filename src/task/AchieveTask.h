#pragma once

#include "task/UpMessage.h"

class Text;

// A task has been completed. Its text comes when the picture has come to rest.
class AchieveTask : public UpMessage {
 public:
  void Show(std::string tip);

  static void members(Class&);

 private:
  Bound<Text> Tip;
};
