#pragma once

#include "core/tables/task.h"
#include "engine/component.h"
#include "engine/sprite.h"
#include "game/Task.names.h"

class Image;
class Text;

// A task of the snow season. Its button leads to where it is done, and then fetches the reward.
class SnowSeasonTaskCell : public Component {
 public:
  void updateInfo(const TaskInfo& task);
  void onClickGet();

  static void members(Class&);

 private:
  void showButton();
  std::string progressOf(const TaskInfo& task, const TaskBaseJsonData& row);

  std::vector<Ref<Text>> bonusTip;
  Bound<Text> title, progress, btnText;
  Bound<Image> btnGet;
  std::vector<Sprite> btnSps;  // while it is open, and afterwards
  Shared<const TaskInfo> info;
  Row<TaskCompJsonData> goal;
};
