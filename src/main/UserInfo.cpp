/*
 * Fills the bar with money, name, level, experience and head, and lists the running buffs.
 * updateInfo is the centre: given a message it shows that player, given null the player's own
 * UserData, while the money comes from the own inventory either way. It does nothing until started
 * has measured the bar and the resting places of the gain labels. Buffs arrive separately, through
 * the BuffManager::changed event. Experience can be set at once or animated, and both ways end in
 * fillTo.
 */
#include "main/UserInfo.h"

#include <cmath>

#include "building/BuffTip.h"
#include "building/buffIcons.h"
#include "core/AssetsManager.h"
#include "core/MusicManager.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Info.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "ui/BaseWindow.h"
#include "ui/ExtendButton.h"
#include "ui/WindowManager.h"

using Tarn::UserData;

MEMBERS(UserInfo, Component, instance, NowPlayerId, addGold, addExp, lastGoldPos, lastExpPos, buffTip,
        updateInfo, OpenAddGoldNum, ShowBuff, CloseBuff, OnClickSwitchBuff, updateBuffList, onPressBuff,
        ShowLevelBoard, CloseLevelBoard, TurnToString, Clear, townName, level, exp, gold, jewel, dwcoin,
        comme, LvNum, headImg, progressImg, expIcon, levelNumBoard, buffListBtn, buffListContent, buffNode,
        btnSwitchBuff, proWidth, onStartOver)

Ref<UserInfo> UserInfo::instance;

namespace {

constexpr int jewelItem = 1, goldItem = 2, commeItem = 3, pointsItem = 10002;

// True only for a factory window that has been created and is now inactive. With no entry, or an
// empty one, the answer is false.
bool factoryIsHidden() {
  const auto factory = MainButtonUi::Window.find(WindowType::Factory);
  return factory != MainButtonUi::Window.end() && factory->second && !factory->second->object().active();
}

}  // namespace

void UserInfo::started() {
  instance = this;
  // Must be set before updateInfo below, which returns at once without it. proWidth is likewise
  // needed by then, as fillTo places the icon with it.
  onStartOver = true;
  proWidth = progressImg->object().size().x;
  lastGoldPos = addGold->object().position();
  lastExpPos = addExp->object().position();
  addGold->object().setActive(false);
  addExp->object().setActive(false);
  expIcon->setActive(false);
  updateInfo(nullptr, false);
  buffListBtn->onLongPress.add(mine([this] {
    // buffTip is looked at when the press happens, since it may be set after this handler is
    // added.
    if (buffTip) buffTip->get<BuffTip>()->show();
  }));
  levelNumBoard->setActive(false);
  ShowBuff();
  // The event tells only of later changes, so the list as it stands is shown once by hand.
  updateBuffList(BuffManager::buffList);
  BuffManager::changed.add({this, &UserInfo::updateBuffList});
}

void UserInfo::destroyed() {
  // Names the same object and method as the add in started; otherwise the event would go on
  // calling a destroyed bar.
  BuffManager::changed.remove({this, &UserInfo::updateBuffList});
}

void UserInfo::frame(float) {
  BuffManager::updateBuffTime();
}

void UserInfo::updateInfo(Shared<const PlayerMsg> msg, bool isChangeExp) {
  HOTFIX(this, msg, isChangeExp);
  if (!onStartOver) return;
  showMoney();
  // On a visit a call without a message refreshes the money and stops here, so the friend's name
  // and level are not overwritten by the player's own.
  if (!msg && UserData::IsVisitor) return;
  townName->setText(msg ? msg->name() : UserData::townName);
  NowPlayerId = msg ? msg->playerid() : UserData::userId;
  showExperience(msg ? msg->level() : UserData::level, msg ? msg->exp() : UserData::exp, isChangeExp);
  if (const auto head = DefaultHeadJsonData::getItemData(msg ? msg->head() : UserData::headId))
    if (const Sprite picture = AssetsManager::LoadHeroHeadSprite(head->F_url)) headImg->sprite = picture;
}

// --- Money ---

std::string UserInfo::amount(double count) {
  // Cuts off and never rounds up: 99999 stays "99999", and 123999 becomes "123K".
  return count < 100000 ? std::to_string(int64_t(count))
                        : std::to_string(int64_t(std::floor(count / 1000))) + "K";
}

std::vector<int> UserInfo::TurnToString(int num) {
  HOTFIX_VALUE(num);
  std::vector<int> digits;
  // The body runs before the test, so 0 still yields one digit. 305 gives 5, 0, 3.
  do digits.push_back(num % 10);
  while (num /= 10);
  return digits;
}

void UserInfo::showMoney() {
  const auto show = [](Text& text, int item) {
    // An item missing from the bag counts as 0.
    const double* held = InventoryManager::itemDic.get(item);
    text.setText(amount(held ? *held : 0));
  };
  show(*gold, goldItem);
  show(*jewel, jewelItem);
  show(*dwcoin, pointsItem);
  if (comme->object().active()) show(*comme, commeItem);
}

void UserInfo::OpenAddGoldNum(int num) {
  HOTFIX(this, num);
  SceneObject& label = addGold->object();
  Tween::stop(label);
  // A label that is still active is in mid-flight, and its position then is not the resting place.
  // Taking it would let the label sink lower with each quick gain.
  if (!label.active()) lastGoldPos = label.position();  // the screen may have another size by now
  addGold->setText(str("+", num));
  label.setPosition(lastGoldPos - Vec3{0, 40});
  label.setActive(true);
  Tween::move(label, lastGoldPos, 1).then([&label] { label.setActive(false); });
}

// --- Experience ---

float UserInfo::progress(int level, int experience) {
  const int needed = LevelJsonData::getItemData(level);
  // Without experience the bar is empty, even at a level that needs none. With some, such a level
  // counts as full. 150 of 400 gives 0.375, and 500 of 400 is capped at 1.
  if (experience <= 0) return 0;
  return needed <= 0 ? 1 : std::min(float(experience) / float(needed), 1.f);
}

void UserInfo::showExperience(int reached, int experience, bool animated) {
  level->setText(std::to_string(reached));
  const int needed = LevelJsonData::getItemData(reached);
  LvNum->setText(str(experience, "/", needed));
  constexpr float margins = 50, least = 150;
  // The board grows with its text but never falls below the least width: a text 80 wide gives 150,
  // one 120 wide gives 170.
  levelNumBoard->setSize({std::max(least, LvNum->preferredWidth() + margins), levelNumBoard->size().y});
  const float part = progress(reached, experience);
  exp->setText(str(int(part * 100), "%"));
  // Stopped before the icon is switched on below, because the stopped run hides that same icon.
  Tween::stop(progressImg);
  if (!animated) return fillTo(part);
  if (factoryIsHidden()) MusicManager::play(Sound::exp);
  expIcon->setActive(true);
  // Starts from what is shown now, so an interrupted run goes on without a jump. From 0.2 to 0.6,
  // half way shows 0.4.
  const float from = progressImg->fillAmount;
  const auto rest = mine([this] { expIcon->setActive(false); });
  Tween::run(progressImg, 0.35f, [=, this](float way) { fillTo(from + (part - from) * way); })
      .then(rest)
      .ifStopped(rest);
}

void UserInfo::fillTo(float part) {
  progressImg->fillAmount = part;
  // Keeps the icon at the end of the filled part, measured from the middle: with a width of 200,
  // 0.75 gives 50 and 0 gives -100.
  expIcon->setPosition({(part - 0.5f) * proWidth, expIcon->position().y});
}

void UserInfo::ShowLevelBoard() {
  HOTFIX(this);
  if (!UserData::IsVisitor) levelNumBoard->setActive(true);
}

void UserInfo::CloseLevelBoard() {
  HOTFIX(this);
  levelNumBoard->setActive(false);
}

// --- What helps for a time ---

// One icon for each kind, as many as there is room for.
void UserInfo::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  buffNode->setActive(!list.empty());
  showBuffs(*buffListContent, list, [](const BuffJsonData&) { return true; });
}

void UserInfo::ShowBuff() {
  HOTFIX(this);
  btnSwitchBuff->setScale({1, 1, 1});
  buffListContent->setActive(true);
}

void UserInfo::CloseBuff() {
  HOTFIX(this);
  btnSwitchBuff->setScale({1, -1, 1});
  buffListContent->setActive(false);
}

void UserInfo::OnClickSwitchBuff() {
  HOTFIX(this);
  // The content's own active state is the only record of whether the list is unfolded.
  if (buffListContent->active())
    CloseBuff();
  else
    ShowBuff();
}

void UserInfo::onPressBuff() {
  HOTFIX(this);
}
