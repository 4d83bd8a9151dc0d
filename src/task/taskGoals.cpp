/*
 * Reads what a task asks for from the tables and sets the player's progress from the server beside
 * it. goalsOf() gives the targets with their texts, countFor() and doneFor() find the count for
 * one of them, and partOf() and countOf() turn such a count into a bar or a label.
 */
#include "task/taskGoals.h"

#include <algorithm>

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/coloured.h"
#include "core/parse.h"
#include "game/Info.pb.h"
#include "game/Task.pb.h"

using Tarn::CommonVariable;

TaskGoals goalsOf(int task) {
  const auto row = TaskBaseJsonData::getItemData(task);
  if (!row) return {};
  const std::vector<std::string> texts = split(row->F_describe, ';');
  TaskGoals goals;
  for (size_t i = 0; i < row->ConList().size(); ++i) {
    const auto target = TaskCompJsonData::getItemData(row->ConList()[i]);
    if (!target) {
      OrlDebug::LogError(str("task ", task, " asks for ", row->ConList()[i], ", which is unknown"));
      continue;
    }
    // Both lists grow together, so one index fits both. Texts go by the position in ConList: if
    // the second of three targets is unknown, the third still gets the third text.
    goals.targets.push_back(target);
    goals.describe.push_back(i < texts.size() ? texts[i] : "");
  }
  return goals;
}

TaskCount countFor(const TaskInfo& task, const TaskCompJsonData& target) {
  const auto& counts = task.counts();
  const auto count =
      std::ranges::find_if(counts, [&](const TaskCount& one) { return one.countid() == target.id; });
  return count == counts.end() ? TaskCount() : *count;
}

int doneFor(const TaskInfo& task, const TaskCompJsonData& target) {
  return countFor(task, target).count();
}

float partOf(int have, int needed) {
  // 3 of 5 gives 0.6 and 7 of 5 gives 1. A need of 0 gives 0 and avoids the division.
  return needed > 0 ? std::clamp(float(have) / float(needed), 0.f, 1.f) : 0;
}

std::string countOf(double have, int needed) {
  // The colour goes by the exact value, the text by the truncated one: 2.7 of 3 is red and reads
  // "(2/3)".
  const char* color = have < needed ? CommonVariable::fontcolor_red : CommonVariable::fontcolor_green;
  return str("(", coloured(color, digits(std::trunc(have))), "/", needed, ")");
}

ItemCounts rewardsOf(const google::protobuf::RepeatedPtrField<Item>& rewards) {
  constexpr int activeness = 14;
  ItemCounts sums;
  for (const Item& item : rewards)
    if (item.itemid() != activeness) sums[item.itemid()] += item.num();
  return sums;
}
