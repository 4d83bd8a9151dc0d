/*
 * Prepares rows of the guide, task and unlock data for lookup. An init() takes one row, or one
 * message from the server, works out what the raw values mean and files the result in static
 * dictionaries, from which getItemData() reads. So init() has to run before a lookup can find
 * anything. Running it again for the same row leaves no duplicates behind.
 */
#include "core/tables/task.h"

#include "core/OrlDebug.h"
#include "core/parse.h"
#include "game/General.pb.h"
#include "net/messageValue.h"

FILED_BY(TaskCompJsonData, id)

ROW_MEMBERS(GuideJsonData, headPosition, levelGuideDic, getItemData)
ROW_MEMBERS(GuideTagJsonData, getItemData)
ROW_MEMBERS(TaskBaseJsonData, ConList, getItemData)
MEMBERS(UnlockJsonData, void, FuncId, Funclevel, dataDic, dataLevelDic, init, getItemData)

LOOKED_UP_BY(GuideJsonData, const std::string&)
LOOKED_UP_BY(TaskBaseJsonData, int)

namespace {

void openAtLevels(const std::string& levels, int group) {
  for (const std::string& piece : split(levels, ',')) {
    const auto level = wholeNumber(piece);
    if (level) addOnce(GuideJsonData::levelGuideDic[*level], group);
  }
}

// Zero for what is no place.
Vec3 place(const BaseFormData::Text& text) {
  if (text.absent()) return {};
  // An empty text counts as a place of its own with z 1, while an absent text, too few pieces or a
  // bad number give zero.
  if (text.empty()) return {0, 0, 1};
  const auto pieces = split(text, ',');
  if (pieces.size() < 3) return {};
  const auto x = decimalNumber(pieces[0]), y = decimalNumber(pieces[1]), z = decimalNumber(pieces[2]);
  return x && y && z ? Vec3{float(*x), float(*y), float(*z)} : Vec3{};
}

}  // namespace

void GuideJsonData::init() {
  HOTFIX(this);
  const int byLevel = 1;
  if (F_Open_Class == byLevel) openAtLevels(F_Open_Parameter, F_Guide_Group);
  headPosition = place(F_Head_Position);
  dataDic[tableKey(F_Guide_Group, F_Step)] = self();
}

void GuideTagJsonData::init() {
  HOTFIX(this);
  dataDic[id] = F_tag;
}

BaseFormData::Text GuideTagJsonData::getItemData(int id) {
  HOTFIX_VALUE(id);
  return lookUp(dataDic, id);
}

void TaskBaseJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  // Without this a second init() would append the same conditions again.
  conlist.clear();
  if (F_condition.given().empty()) return;
  for (const std::string& piece : split(F_condition, '&')) {
    const auto condition = wholeNumber(piece);
    if (condition)
      conlist.push_back(*condition);
    else
      OrlDebug::LogException(std::invalid_argument(str("task ", id, ": \"", piece, "\" is no condition")));
  }
}

void UnlockJsonData::init(const Functioninfo& info) {
  HOTFIX(this, info);
  FuncId = info.id();
  Funclevel = info.level();

  // After a new login the functions come again, some perhaps with another level.
  if (const int* before = dataDic.get(FuncId)) {
    if (*before == Funclevel) return;
    // Moves the function out of its old level: going from 3 to 5 it leaves the list of 3, and a
    // list left empty goes too. This has to happen before dataDic takes the new level, as the old
    // one is known from there.
    std::erase(dataLevelDic[*before], FuncId);
    if (dataLevelDic[*before].empty()) dataLevelDic.erase(*before);
  }
  dataDic[FuncId] = Funclevel;
  dataLevelDic[Funclevel].push_back(FuncId);
}

int UnlockJsonData::getItemData(int id) {
  HOTFIX_VALUE(id);
  return lookUp(dataDic, id);
}
