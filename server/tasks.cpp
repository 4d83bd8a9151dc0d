// Tasks: what the player has done for them, and what they pay. The thousands of a task's number are its list.
#include "tasks.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <utility>

#include "activities.h"
#include "calendar.h"
#include "exchanges.h"
#include "game/General.pb.h"
#include "game/Task.pb.h"
#include "items.h"
#include "lasting.h"
#include "mail.h"
#include "passes.h"
#include "player.h"
#include "scores.h"
#include "snowSeason.h"
#include "tables.h"
#include "town.h"
#include "videos.h"

using namespace protocol;
using nlohmann::json;

namespace {

enum List { Daily = 11, Achievements = 12, Recommended = 15, MainLine = 16, FishingDaily = 28, Fishing = 29 };
enum State { Open = 2, Done = 3, Claimed = 4 };

constexpr int raisedADay = 3, raisedBy = 2, recommendedADay = 5;

struct Tasks {
  std::map<int, int> counts;  // by goal
  std::set<int> done, claimed;
  int recommended = 0;  // claimed today
  int64_t day = -1, season = -1;
};
LASTS(Tasks, counts, done, claimed, recommended, day, season)

int idOf(const json& row) {
  return row["id"];
}
int listOf(int task) {
  return task / 1000;
}
int listOfGoal(int goal) {
  return goal / 10000;
}
bool isDaily(int list) {
  return list == Daily || list == Recommended || list == FishingDaily || isOfSnowSeason(list, true);
}

std::vector<const json*> goalsOf(const json& task) {
  std::vector<const json*> goals;
  std::istringstream all(task["F_condition"].get<std::string>());
  for (std::string goal; std::getline(all, goal, '&');)
    goals.push_back(&Tables::row("t_task_comp", std::atoi(goal.c_str())));
  return goals;
}

int thingOf(const json& goal) {
  return goal.value("f_Jump_comparisonvalue", 0);
}

// --- How far a player is ---

int owned(Player& player, const std::function<bool(int type)>& wanted) {
  return int(std::ranges::count_if(player.of<Standing>().buildings, [&](const auto& entry) {
    const Standing::Building& one = entry.second;
    const bool stands = one.type == BuildingType::weijiesuodikuai ? one.state != Standing::Working
                                                                  : one.state == Standing::Idle;
    return stands && wanted(one.type);
  }));
}

int reached(Player& player, const json& goal) {
  const int thing = thingOf(goal);
  switch (goal["F_type"].get<int>()) {
    case Counted::Level:
      return player.of<Profile>().level;
    case Counted::Owned:
      return owned(player, [=](int type) { return type == thing; });
    case Counted::OwnedOfKind:
      return owned(player, [kind = kindOf(thing)](int type) { return kindOf(type) == kind; });
    case Counted::Room:
      return player.of<Bag>().capacity;
  }
  return player.of<Tasks>().counts[idOf(goal)];
}

State stateOf(Player& player, const json& task) {
  if (player.of<Tasks>().claimed.contains(idOf(task))) return Claimed;
  const auto goals = goalsOf(task);
  const bool done = std::ranges::all_of(
      goals, [&](const json* goal) { return reached(player, *goal) >= goal->value("f_comp_num", 0); });
  return done ? Done : Open;
}

// What a task asks for opens at a level, too: a recipe, or the place where it is done.
int levelOf(const json& goal) {
  using Place = Tarn::Ids::MODEL_ID;
  switch (goal["F_type"].get<int>()) {
    case Counted::Gained:
    case Counted::Made:
    case Counted::Planted: {
      const json& recipe = Tables::row("t_synthesis", thingOf(goal));
      return recipe.is_null() ? 1 : recipe["F_unlocking"].get<int>();
    }
    case Counted::Bought:
      return levelFor(Place::shop);
    case Counted::Delivered:
      return levelFor(Place::express);
    case Counted::Loaded:
      return levelFor(Place::train);
    case Counted::Shipped:
      return levelFor(Place::port);
    case Counted::Fished:
    case Counted::Caught:
    case Counted::FishKnown:
      return levelFor(Place::Fishing);
    case Counted::Cooked:
    case Counted::Linked:
      return levelFor(Place::MiniGame);
  }
  return 1;
}

// Nobody is sent to a factory or a farm that he hasn't built.
bool placeStands(Player& player, const json& goal) {
  using Kind = Tarn::Ids::BUILDING_CODE;
  const int place = goal.value("f_comp_jump", 0), kind = kindOf(place);
  const bool isBuilt = kind == Kind::FACTORY || kind == Kind::BREEDING;
  return !isBuilt || owned(player, [=](int type) { return type == place; }) > 0;
}

bool canBeDone(Player& player, const json& task) {
  return std::ranges::all_of(goalsOf(task), [&](const json* goal) {
    return levelOf(*goal) <= player.of<Profile>().level && placeStands(player, *goal);
  });
}

// Most lists show all their tasks. The main line and the fisher's achievements go on from one to the next.
std::vector<const json*> listed(Player& player, int list) {
  std::vector<const json*> tasks;
  for (const json& task : Tables::rows("t_task_base"))
    if (listOf(idOf(task)) == list && (!isDaily(list) || canBeDone(player, task))) tasks.push_back(&task);
  if ((list != MainLine && list != Fishing) || tasks.empty()) return tasks;
  const auto next = std::ranges::find_if(
      tasks, [&](const json* task) { return !player.of<Tasks>().claimed.contains(idOf(*task)); });
  return {next == tasks.end() ? tasks.back() : *next};
}

// The table names the least experience that a task of the day gives, and how many thousandths of what the
// level takes.
std::map<int, int> rewardsOf(Player& player, const json& task) {
  std::map<int, int> rewards = costOf(task["f_random_reward"]);
  const auto experience = rewards.find(Bag::Experience);
  if (experience != rewards.end() && isDaily(listOf(idOf(task))))
    experience->second =
        std::max(experience->second, experienceFor(player.of<Profile>().level) * experience->second / 1000);
  return rewards;
}

// --- What the player is told ---

void describe(Player& player, const json& task, TaskInfo& out) {
  out.set_taskid(task["id"]);
  out.set_state(stateOf(player, task));
  for (const json* goal : goalsOf(task)) {
    TaskCount& count = *out.add_counts();
    count.set_countid((*goal)["id"]);
    count.set_count(reached(player, *goal));
  }
  for (const auto& [id, number] : rewardsOf(player, task)) {
    Item& item = *out.add_rewards();
    item.set_itemid(id);
    item.set_num(number);
  }
}

void tellBadge(Player& player, int list, Reply& reply) {
  constexpr int ofTasks = 3;
  RedPointInfo& badge = *reply.push<RedPointRes>().add_infos();
  badge.set_type(ofTasks);
  badge.set_id(list);
  badge.set_show(std::ranges::any_of(listed(player, list),
                                     [&](const json* task) { return stateOf(player, *task) == Done; }));
}

void celebrate(int task, Reply& reply) {
  constexpr int ofTask = 2;
  auto& tip = reply.push<GeneralTipRes>();
  tip.set_tiptype(ofTask);
  tip.set_tipid(task);
}

// Those that have been done since this was asked last.
std::vector<int> newlyDone(Player& player, int list) {
  std::vector<int> tasks;
  for (const json* task : listed(player, list))
    if (stateOf(player, *task) == Done && player.of<Tasks>().done.insert(idOf(*task)).second)
      tasks.push_back(idOf(*task));
  return tasks;
}

// --- Counting ---

// The lists in which it changes something. A goal counts the thing that it names, but for these: theirs is
// one like it, or where the button leads.
std::set<int> count(Player& player, int kind, int id, int number) {
  constexpr int any[] = {Counted::Level, Counted::OwnedOfKind, Counted::SentToWork};
  std::set<int> lists;
  for (const json& goal : Tables::rows("t_task_comp")) {
    const int wanted = goal["F_type"];
    const bool sameKind = wanted == kind || (wanted == Counted::OwnedOfKind && kind == Counted::Owned);
    const bool isOther = thingOf(goal) && thingOf(goal) != id;
    if (!sameKind || (isOther && !std::ranges::count(any, wanted))) continue;
    int& counted = player.of<Tasks>().counts[idOf(goal)];
    counted = int(std::min<int64_t>(int64_t(counted) + number, goal["f_comp_num"]));
    lists.insert(listOfGoal(idOf(goal)));
  }
  return lists;
}

void forget(Tasks& tasks, const std::function<bool(int list)>& over) {
  std::erase_if(tasks.counts, [&](const auto& entry) { return over(listOfGoal(entry.first)); });
  for (std::set<int>* marked : {&tasks.done, &tasks.claimed})
    std::erase_if(*marked, [&](int task) { return over(listOf(task)); });
}

// Whoever comes for the first time has earned nothing yet, whatever the tasks ask for.
void endSeason(Player& player) {
  const auto over = [](int list) { return isOfSnowSeason(list, false); };
  Tasks& tasks = player.of<Tasks>();
  for (const json& task : Tables::rows("t_task_base"))
    if (tasks.season > 0 && over(listOf(idOf(task))) && stateOf(player, task) == Done)
      keepForLetter(player, snowSeason, rewardsOf(player, task));
  forget(tasks, over);
}

// Begins a new day for the player, if there is one, and a new season.
Tasks& today(Player& player, const Reply& reply) {
  Tasks& tasks = player.of<Tasks>();
  const int64_t now = reply.server.millis();
  if (isOver(tasks.season, now)) {
    endSeason(player);
    tasks.season = openingOf(now).from;
  }
  if (!newDay(tasks.day, now)) return tasks;
  forget(tasks, isDaily);
  tasks.recommended = 0;
  count(player, Counted::Login, 0, 1);
  for (const int list : {Achievements, Daily, Recommended}) newlyDone(player, list);  // no news for him
  return tasks;
}

// --- Requests ---

const bool lists = on<TaskListReq>([](Player& player, const TaskListReq& request, Reply& reply) {
  const Tasks& tasks = today(player, reply);
  const int list = request.moduleid();
  if (!list) return tellOffers(player, reply);
  auto& answer = reply.send<TaskListRes>();
  answer.set_moduleid(list);
  for (const json* task : listed(player, list)) describe(player, *task, *answer.add_tasks());
  if (list == MainLine)  // the town has just appeared, or a task is over
    for (const int badge : {Daily, Achievements}) tellBadge(player, badge, reply);
  if (list != Recommended) return;
  TaskRecommendInfo& limits = *answer.mutable_recommend();
  limits.set_finishtasknum(tasks.recommended);
  limits.set_rewardmaxnum(raisedADay);
  limits.set_rewardredio(raisedBy);
  limits.set_getmaxnum(recommendedADay);
});

void pay(Player& player, const json& task, bool doubled, Reply& reply) {
  constexpr int activity = 5, activeness = 14;
  Tasks& tasks = player.of<Tasks>();
  tasks.claimed.insert(idOf(task));
  int times = doubled ? 2 : 1;
  if (listOf(idOf(task)) == Recommended && tasks.recommended++ < raisedADay) times *= raisedBy;
  std::map<int, int> rewards = rewardsOf(player, task);
  for (auto& [id, number] : rewards) number *= times;
  if (const auto points = rewards.extract(activeness)) {
    addScore(player, activity, points.mapped(), reply);
    gainPassExperience(player, points.mapped(), reply.server.millis());
  }
  give(player, rewards, reply);
  rankTokens(player, rewards, reply.server);
}

// Whoever asks too early, or twice, hears how the task stands.
const bool pays = on<TaskGetRewardReq>([](Player& player, const TaskGetRewardReq& request, Reply& reply) {
  constexpr int forVideo = 1, videos = 11;
  const Tasks& tasks = today(player, reply);
  const int list = listOf(request.taskid());
  for (const json* task : listed(player, list)) {
    if (idOf(*task) != request.taskid()) continue;
    auto& answer = reply.send<TaskGetRewardRes>();
    answer.set_moduleid(list);
    const bool allowed = list != Recommended || tasks.recommended < recommendedADay;
    if (allowed && stateOf(player, *task) == Done)
      pay(player, *task, request.repaytype() == forVideo && useVideo(player, videos), reply);
    describe(player, *task, *answer.mutable_task());
    if (list == Daily || list == Achievements) tellBadge(player, list, reply);
  }
});

}  // namespace

void progress(Player& player, int kind, int id, int number, Reply& reply) {
  today(player, reply);
  for (const int list : count(player, kind, id, number)) {
    const std::vector<int> done = newlyDone(player, list);
    if (list == MainLine) {
      auto& news = reply.push<TaskSingleRes>();
      news.set_moduleid(list);
      describe(player, *listed(player, list).front(), *news.mutable_tasks());
    } else if (!done.empty()) {
      tellBadge(player, list, reply);
    }
    if (list == Achievements)
      for (const int task : done) celebrate(task, reply);
  }
}

void listTasks(Player& player, int list, TaskListRes& out, Reply& reply) {
  today(player, reply);
  out.set_moduleid(list);
  for (const json* task : listed(player, list)) describe(player, *task, *out.add_tasks());
}

bool allDone(Player& player, int list) {
  return std::ranges::all_of(listed(player, list),
                             [&](const json* task) { return stateOf(player, *task) != Open; });
}
