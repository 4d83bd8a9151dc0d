/*
 * Fills the player panel with name, level, experience, money and head picture. updateInfo takes
 * them from a message or, without one, from UserData, while the money comes from the inventory
 * either way. started must have run first: it measures the bar and the label's resting place, and
 * until then updateInfo returns at once.
 */
#include "ui/UserInfo.h"

#include <cmath>

#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Info.pb.h"
#include "market/InventoryManager.h"

using Tarn::UserData;

MEMBERS(UserInfo, Component, instance, updateInfo, OpenAddGoldNum, ShowLevelBoard, CloseLevelBoard,
        NowPlayerId, townName, level, exp, gold, jewel, dwcoin, addGold, LvNum, headImg, progressImg, expIcon,
        levelNumBoard)

Ref<UserInfo> UserInfo::instance;

namespace {

constexpr int jewelItem = 1, goldItem = 2, pointsItem = 10002;

}  // namespace

void UserInfo::started() {
  instance = this;
  // Set before the call below, which would otherwise return without filling anything.
  onStartOver = true;
  proWidth = progressImg->object().size().x;
  lastGoldPos = addGold->object().position();
  addGold->object().setActive(false);
  levelNumBoard->setActive(false);
  expIcon->setActive(false);
  updateInfo(nullptr, false);
}

// Shortens from 100000 on and rounds down: 99999 stays as it is, 123456 becomes 123K.
std::string UserInfo::amount(double count) {
  return count < 100000 ? std::to_string(int64_t(count))
                        : std::to_string(int64_t(std::floor(count / 1000))) + "K";
}

void UserInfo::showMoney() {
  gold->setText(amount(InventoryManager::inquireAmount(goldItem)));
  jewel->setText(amount(InventoryManager::inquireAmount(jewelItem)));
  dwcoin->setText(amount(InventoryManager::inquireAmount(pointsItem)));
}

void UserInfo::updateInfo(std::shared_ptr<const PlayerMsg> msg, bool isChangeExp) {
  HOTFIX(this, msg, isChangeExp);
  if (!onStartOver) return;
  showMoney();
  // On a visit a call without a message refreshes the money alone, so the name and level on show
  // aren't replaced by the player's own.
  if (!msg && UserData::IsVisitor) return;
  townName->setText(msg ? msg->name() : UserData::townName);
  NowPlayerId = msg ? msg->playerid() : UserData::userId;
  showExperience(msg ? msg->level() : UserData::level, msg ? msg->exp() : UserData::exp, isChangeExp);
  // An unknown head or a picture that doesn't load leaves the old one in place.
  if (const auto head = DefaultHeadJsonData::getItemData(msg ? msg->head() : UserData::headId))
    if (const Sprite picture = AssetsManager::LoadHeroHeadSprite(head->F_url)) headImg->sprite = picture;
}

void UserInfo::showExperience(int reached, int experience, bool animated) {
  level->setText(std::to_string(reached));
  const int needed = LevelJsonData::getItemData(reached);
  LvNum->setText(str(experience, "/", needed));
  // 150 of 200 gives 0.75 and the text 75%. Experience beyond the need stops at a full bar, and a
  // need of 0 gives an empty one instead of a division by zero.
  const float part = needed > 0 ? std::clamp(float(experience) / float(needed), 0.f, 1.f) : 0;
  exp->setText(str(int(part * 100), "%"));
  const auto show = [this](float fill) {
    progressImg->fillAmount = fill;
    const Vec3 at = expIcon->position();
    // The icon rides on the end of the fill, counted from the middle of the bar: at 0.75 of a
    // width of 400 it stands at 100.
    expIcon->setPosition({(fill - 0.5f) * proWidth, at.y});
  };
  if (!animated) return show(part);
  // The bar moves from what it shows now, while the texts above have already changed.
  const float from = progressImg->fillAmount;
  expIcon->setActive(true);
  Tween::run(*this, 0.35f, [=](float way) { show(from + (part - from) * way); }).then([this] {
    expIcon->setActive(false);
  });
}

// Stopping the old move and starting from the stored place lets quick gains follow each other
// without the label drifting: it begins 40 below, rises for one second and is hidden.
void UserInfo::OpenAddGoldNum(int num) {
  HOTFIX(this, num);
  SceneObject& label = addGold->object();
  Tween::stop(label);
  addGold->setText(str("+", num));
  label.setPosition(lastGoldPos - Vec3{0, 40});
  label.setActive(true);
  Tween::move(label, lastGoldPos, 1).then([&label] { label.setActive(false); });
}

// Stays shut on a visit; closing works at any time.
void UserInfo::ShowLevelBoard() {
  HOTFIX(this);
  if (!UserData::IsVisitor) levelNumBoard->setActive(true);
}

void UserInfo::CloseLevelBoard() {
  HOTFIX(this);
  levelNumBoard->setActive(false);
}
