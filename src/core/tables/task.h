#pragma once

#include "core/table.h"

namespace protocol {
class Functioninfo;
}

// The steps of the guide, in groups that are counted through: F_Next_Step only says whether one more follows.
struct GuideJsonData : TableRow<GuideJsonData, std::string> {
  // Groups of F_Open_Class 1 open at the levels in F_Open_Parameter, "3,7". F_Head_Position is "x,y,z".
  COLUMNS(int id, int F_Open_Class, Text F_Open_Parameter, int F_Guide_Group, int F_Step, int F_Parameter,
          Text F_Head_Name, Text F_Head_Position, int F_Mask, int F_End, int F_Angle, int F_Crux,
          int f_Skip_Boot, int F_Next_Step, Text F_Text, int F_Class, int F_operation_type,
          Text F_Start_Ui_Button, Text F_Stop_Ui_Button, int F_UITarget, Text F_reward, int F_Accelerate,
          int F_Offset, Text F_Act, Text F_Past, Text F_Window, int F_Stay)
  // Acts end a step ("Opened=14;Named"), or make it pointless (F_Past). A step in a window opens it when it
  // is closed ("9=105", with its building), and may not let the player leave it.

  Vec3 headPosition;

  inline static OrderedMap<int, std::vector<int>> levelGuideDic;  // player's level to the groups that open

  void init() override;
  static Row<GuideJsonData> getItemData(const std::string& str);  // group and step, "5_2"
  static void members(Class&);
};

// What the guide can point at: numbers for tags of scene objects.
struct GuideTagJsonData : TableRow<GuideTagJsonData, int, BaseFormData::Text> {
  COLUMNS(int id, Text F_tag)

  void init() override;
  static Text getItemData(int id);
  static void members(Class&);
};

// Tasks.
struct TaskBaseJsonData : TableRow<TaskBaseJsonData> {
  COLUMNS(int id, Text F_condition, Text f_random_reward, int f_random_reward_number, Text F_title,
          Text F_describe)

  std::vector<int> conlist;  // of F_condition, "101&102"

  const std::vector<int>& ConList() const { return conlist; }

  void init() override;
  static Row<TaskBaseJsonData> getItemData(int id);
  static void members(Class&);
};

// How a task is completed, and where its button leads: f_comp_jump is a place that task/TaskJump.cpp knows, a
// WindowType or the type of a building.
struct TaskCompJsonData : TableRow<TaskCompJsonData> {
  COLUMNS(int id, int F_type, int f_Jump_comparisonvalue, int f_comp_jump, int f_comp_num, Text f_icon)

  void init() override;
  static Row<TaskCompJsonData> getItemData(int id);
  static void members(Class&);
};

// The player's level from which each function of the game is open. The server tells it at each login.
struct UnlockJsonData {
  int FuncId = 0;
  int Funclevel = 0;

  inline static OrderedMap<int, int> dataDic;                    // function to level
  inline static OrderedMap<int, std::vector<int>> dataLevelDic;  // level to its functions

  void init(const protocol::Functioninfo& info);
  static int getItemData(int id);  // 0 for a function that is unknown
  static void members(Class&);
};
