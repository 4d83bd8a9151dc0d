#pragma once

#include "core/tables/task.h"
#include "engine/component.h"
#include "game/Task.names.h"

class Image;
class Text;

// One thing that the mayor's task asks for.
class MasterTaskCell : public Component {
 public:
  void initTask(const TaskInfo& task, Row<TaskCompJsonData> goal, std::string description,
                const TaskCount& count);
  void OnClickSkip();  // to where it is done

  static void members(Class&);

 private:
  bool canReceive = false;  // it is done
  Row<TaskCompJsonData> currentComp;
  Bound<Image> taskIcon, proGress;
  Bound<Text> detailTipText, detailNumText;
  Bound<SceneObject> btnSkip, over;
};
