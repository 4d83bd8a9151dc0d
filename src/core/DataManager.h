#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"

namespace protocol {
class SceneTexturesRes;
class SceneWayRes;
class BuildingInitRes;
}  // namespace protocol

// Reads the tables: first the list of files, then one file after the other, and at last turns all of them
// into rows at once. It lives as long as the program.
class DataManager : public Component {
 public:
  using Progress = std::function<void(int percent, std::string text)>;
  inline static Signal<> failed;  // a file can't be read, so there are no tables

  static Ref<DataManager> instance;
  static Ref<DataManager> getInstance();

  static void init(Progress progress);
  void initData(Progress progress);
  void loadConfTablelist(Progress progress);
  void loadConfDicData(std::vector<std::string> files);
  Routine readConfFile();                                // the list
  Routine readConfFile(std::vector<std::string> files);  // the first of them, then the others
  Routine convertTableData();

  // Replies for the map; only scripts use them.
  inline static Shared<const protocol::SceneTexturesRes> tileRes;
  inline static Shared<const protocol::SceneWayRes> wayRes;
  inline static Shared<const protocol::BuildingInitRes> buildingRes;
  inline static int resNum = 3;
  static void clearMapData();
  void initMapDataListener();
  static bool loadNetDataOver();

  void created() override;
  static void members(Class&);

 private:
  void report();
  bool took(const std::shared_ptr<const std::string>& text,
            const std::function<void(const std::string&)>& convert);

  Progress proc;
  int maxnum = 6;  // files, until the list has been read
  int procnum = 0;
};
