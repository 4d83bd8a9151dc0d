#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "core/orderedMap.h"

// What the loader of the tables has read: the list of files, and the tables as they stand in them.
struct DataDicVariables {
  struct FileListAttr {
    std::string fileName;  // without ".json"
    std::vector<std::string> tables;
  };
  struct TableAttr {
    std::string t_name;
    std::string MD5;
    int version = 0;
    int length = 0;
  };

  inline static int dataItemNum = 0;
  inline static std::vector<std::string> fileList;                   // still to be read
  inline static std::vector<TableAttr> tableList;                    // in the order of conversion
  inline static OrderedMap<std::string, std::string> fileContainer;  // table to file
  inline static OrderedMap<std::string, FileListAttr> fileContainerList;
  inline static OrderedMap<std::string, nlohmann::json> tableJsonDic;

  static void clear() {
    dataItemNum = 0;
    fileList.clear();
    tableList.clear();
    fileContainer.clear();
    fileContainerList.clear();
    tableJsonDic.clear();
  }
};
