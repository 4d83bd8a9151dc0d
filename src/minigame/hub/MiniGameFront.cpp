/*
 * Shows vitality, score and next reward of a game, and passes the start on to the hub. Answers
 * from the server arrive in initData, onStart and updateScoreReward, which fill the fields and
 * texts, while frame() redraws the countdowns. initData also asks for the score, so that answer
 * comes after the base data. Until initover is set, the button does nothing and the texts of
 * frame() stay as they are.
 */
#include "minigame/hub/MiniGameFront.h"

#include <nlohmann/json.hpp>

#include "core/AssetsManager.h"
#include "core/timeText.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "game/SmallGame.pb.h"
#include "net/messageValue.h"
#include "net/send.h"

MEMBERS(MiniGameFront, MiniGamePanel, instance, initData, updateScoreReward, onClickStart, time, vitTime,
        score, vitNum, bonusNum, bonusIcon, vitTimeTip, vitFullTip, activityTimeTip, bonusNode, show)

Ref<MiniGameFront> MiniGameFront::instance;

namespace {

constexpr int minesweeper = 4;

Value valueOf(const nlohmann::ordered_json& json) {
  // Must come before is_number(), which is true for whole numbers as well: 3 stays an integer, and
  // 2.5 becomes a double. Null, lists and nested objects give an empty Value.
  if (json.is_number_integer()) return toValue(json.get<int64_t>());
  if (json.is_number()) return toValue(json.get<double>());
  if (json.is_boolean()) return toValue(json.get<bool>());
  if (json.is_string()) return toValue(json.get<std::string>());
  return {};
}

}  // namespace

void MiniGameFront::show(Ref<MiniGameHub> manager, int gameId, Shared<const ActivityInfo> info) {
  HOTFIX(this, manager, gameId, info);
  instance = this;
  MiniGamePanel::show(manager, gameId, std::move(info));
  object().setActive(true);
}

std::string MiniGameFront::tag() const {
  // Sent along with the score request and compared in updateScoreReward, so a panel ignores
  // answers meant for another.
  return std::to_string(object().number());
}

// The answer brings the data that the next play starts with.
void MiniGameFront::requestMore() {
  SmallgameStartReq request;
  request.set_activityid(gameId);
  Net::send(request);
}

void MiniGameFront::onStart(const SmallgameStartRes& res) {
  // Only this game gets its data from the answer; for the others it is dropped.
  if (gameId != minesweeper) return;
  const auto json = nlohmann::ordered_json::parse(res.gamedata());
  // Filled apart and moved in at the end: if the text can't be parsed or is no object, the library
  // throws and the old data stays whole.
  GameData data;
  for (const auto& [name, value] : json.get_ref<const nlohmann::ordered_json::object_t&>())
    data[name] = valueOf(value);
  gameDateDic = std::move(data);
}

void MiniGameFront::initData(const SmallgameBaseRes& res) {
  HOTFIX(this, res);
  stage = res.stage();
  stale = false;
  takeVitality(res.recoverinfo());
  requestScoreInfo(activityInfo->activityid(), tag());
}

void MiniGameFront::updateScoreReward(const ScoreInfoRes& res) {
  HOTFIX(this, res);
  if (res.msghash() != tag()) return;
  bonusNode->setActive(res.rewards_size() > 0);
  const ScoreReward* next = nextReward(res);
  // Once no reward is left the goal reads 0, as in "120/0".
  score->setText(str(res.scorehas(), "/", next ? next->score() : 0));
  const Sprite icon = next ? AssetsManager::LoadItemIcon(next->rewards(0).itemid()) : Sprite();
  bonusIcon->object().setActive(bool(icon));
  bonusNum->object().setActive(bool(icon));
  // With no next reward or no picture for it, both parts are hidden and keep their old content.
  if (!icon) return;
  bonusIcon->sprite = icon;
  bonusNum->setText(str("x", next->rewards(0).num()));
}

void MiniGameFront::onClickStart() {
  HOTFIX(this);
  // initover is tested first, so the vitality isn't checked before it has arrived.
  if (initover && manager->checkVit()) manager->startGame(gameId, stage);
}

void MiniGameFront::frame(float) {
  constexpr int day = 86400;
  timeUpdate();
  if (!initover) return;
  const bool full = vitnum >= maxvitnum;
  // Whole days, rounded down: 172799 seconds show as 1.
  time->setText(str(activityLeftTime / day));
  vitNum->setText(str(vitnum));
  vitFullTip->setActive(full);
  vitTimeTip->setActive(!full);
  vitTime->object().setActive(!full);
  // 3725 seconds give 1, 62 % 60 = 2 and 5, shown as "1:02:05".
  vitTime->setText(
      str(vitLeftTime / 3600, ":", twoDigits(vitLeftTime / 60 % 60), ":", twoDigits(vitLeftTime % 60)));
  activityTimeTip->setActive(activityInfo->opentime() > 0);
}
