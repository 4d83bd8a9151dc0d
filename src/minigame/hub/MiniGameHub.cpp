/*
 * Carries a window of mini games from the server's list to a running game. Opening it empties both
 * areas. The answer to requestList() passes through onDataRes() to initData(), which filters it;
 * initMenu() then fills the buttons and showMenu() picks a game, whose front panel showGameEntry()
 * creates. From then on currentEntry is the link to the chosen game: refreshing, vitality and
 * start data go through it, and without it those methods do nothing or give a default. Whether a
 * game runs is read from gameContent, and the town's sounds follow that in each frame.
 */
#include "minigame/hub/MiniGameHub.h"

#include <algorithm>

#include "activity/ActivityManager.h"
#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuilding.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/MusicManager.h"
#include "core/PlayerPrefsOverride.h"
#include "core/cooldown.h"
#include "core/tables/activity.h"
#include "core/tip.h"
#include "engine/assets.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "main/MainButtonUi.h"
#include "minigame/gamePace.h"
#include "minigame/hub/MiniGamePanel.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(MiniGameHub, BaseWindow, init, checkMini, onClickHelp, onClickClose, onClickOther, initData, initMenu,
        showMenu, showGameEntry, startActivityGame, updateData, checkVit, getScoreId, GetGameData, btnList,
        entryContent, gameContent, currentEntry, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

namespace {

constexpr const char* known = "Show_Mini_Game_time";  // on this device

}  // namespace

// The window listens from its creation to its destruction, not just while it is shown.
void MiniGameHub::created() {
  MsgManager::AddListener(MSG::ActivityInfosRes, this);
}

void MiniGameHub::frame(float) {
  hearTown(!gameRuns());
}

void MiniGameHub::destroyed() {
  MsgManager::RemoveListener(MSG::ActivityInfosRes, this);
}

// --- Opening and closing ---

bool MiniGameHub::opens(Ref<UBuilding>) {
  // Opening again while shown is refused, for init() would destroy the front panel and a running
  // game.
  if (showing) return false;
  init();
  return true;
}

void MiniGameHub::appears() {
  showing = true;
  // checkMini() looks for this mark, so opening the window by hand also uses up the one time it
  // opens by itself.
  Settings::setInt(known, 1);
  if (const Ref<BaseWindow> before = MainButtonUi::Window[other()]) before->object().setActive(false);
}

int MiniGameHub::other() const {
  return type == WindowType::MiniGamesEntry ? WindowType::MiniGamesEntryNew : WindowType::MiniGamesEntry;
}

// This window goes once the other one is there.
void MiniGameHub::onClickOther() {
  HOTFIX(this);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main) return;
  other() == WindowType::MiniGamesEntry ? main->OpenMiniGamesEntry() : main->OpenMiniGamesEntryNew();
}

// Also when all windows go at once: then a game may have been running, and have stopped the time.
void MiniGameHub::closed() {
  showing = false;
  // frame() silences the town while a game runs; closing brings the sounds back whether or not
  // there was one.
  hearTown(true);
  entryContent->destroyChildren();
  if (!gameRuns()) return;
  gamePace = 1;
  bringMusicBack();
}

void MiniGameHub::hearTown(bool heard) {
  if (const auto sounds = MusicBKSoundManager::_instance) sounds->object().setActive(heard);
}

void MiniGameHub::checkMini() {
  HOTFIX(this);
  // During the guide nothing is marked, so a later call can still open the window.
  if (Guide::guiding || Settings::has(known)) return freeMain();
  if (MainButtonUi::_instance) MainButtonUi::_instance->InitWindow(type, {}, nullptr);
}

void MiniGameHub::onClickHelp() {
  HOTFIX(this);
  showHelp(Tarn::CommonVariable::TipType::helpMiniGameEntry);
}

void MiniGameHub::onClickClose() {
  HOTFIX(this);
  close();
}

void MiniGameHub::init() {
  HOTFIX(this);
  gameContent->destroyChildren();
  entryContent->destroyChildren();
  // Until the next answer fills the list, showMenu() returns without a choice and getScoreId()
  // gives -1.
  activityIdList.clear();
}

// --- The games that are open ---

std::string MiniGameHub::tag() const {
  return std::to_string(object().number());
}

void MiniGameHub::requestList() {
  ActivityManager::requestActivities(tag(), nullptr);
}

void MiniGameHub::askAgain() {
  if (!currentEntry) requestList();
}

void MiniGameHub::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg != MSG::ActivityInfosRes) return;
  Loom::QueueOnMainThread(mine([this, res = messageEvent.as<ActivityInfosRes>()] {
    // Answers to the requests of others arrive here too; only one that carries this object's own
    // number is taken.
    if (res->msghash() != tag()) return;
    initData(res);
    rememberSeen();
  }));
}

// Once looked at, the openings of games are no longer new.
void MiniGameHub::rememberSeen() {
  // An opening of 0 is passed over, and a value is written only where it differs from the stored
  // one.
  for (const auto& [game, opening] : ActivityManager::miniGamesDic)
    if (opening && PlayerPrefsOverride::GetInt(game) != opening) PlayerPrefsOverride::SetInt(game, opening);
  RedDotDataMgr::Main_Activity_isRead = true;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainActivity);
}

// A game belongs to the window for which the table gives it a front panel.
void MiniGameHub::initData(Shared<const ActivityInfosRes> res) {
  HOTFIX(this, res);
  activityIdList.clear();
  for (const ActivityInfo& info : res->infos()) {
    const auto row = ActivityJsonData::getItemData(info.activityid());
    // address() is each window's own, so a row can pass here and fail in the other window. What
    // passes is copied into shared ownership, because a front panel is handed the entry and may
    // hold it longer than the answer lives.
    if (row && row->f_model_id == MINIGAME && Assets::exists(address(row->f_entry_res)))
      activityIdList.push_back(std::make_shared<ActivityInfo>(info));
  }
  initMenu();
}

void MiniGameHub::initMenu() {
  HOTFIX(this);
  const int count = int(activityIdList.size());
  for (int i = 0; i < count; ++i) {
    SceneObject& button = cellAt(*btnList, i);
    button.setActive(true);
    for (const char* name : {"UnSecNode/name", "SecNode/name"})
      button.find(name)->get<Text>()->setText(activityIdList[size_t(i)]->name());
    // A button may still have its handler from an earlier list; without clearing, one tap would
    // call showMenu() several times. The handler holds the place in the list, not the game, so it
    // must be set anew with each list.
    button.get<Button>()->click.clear();
    button.get<Button>()->click.add(mine([this, i] { showMenu(i); }));
  }
  endCells(*btnList, count);
  showMenu(-1);
}

void MiniGameHub::showMenu(int index) {
  HOTFIX(this, index);
  constexpr int selection = 71100000;
  // The cooldown applies to a chosen place only. The call with -1 from initMenu() has to get
  // through, or a new list would leave the buttons marked as before.
  if (index >= 0 && !mayAsk(selection, 1.2f)) return;
  if (index == menuIndex || index >= int(activityIdList.size()) || activityIdList.empty()) return;
  // A new list can move the game in sight: if C is shown and the list changes from A, B, C to B,
  // C, inSight() gives 1 and C stays chosen. If C is gone, it gives 0 and the panel of B replaces
  // it.
  menuIndex = index < 0 ? inSight() : index;
  for (int i = 0; i < btnList->childCount(); ++i) {
    btnList->child(i).find("UnSecNode")->setActive(i != menuIndex);
    btnList->child(i).find("SecNode")->setActive(i == menuIndex);
  }
  const auto& chosen = activityIdList[size_t(menuIndex)];
  showGameEntry(chosen->activityid(), chosen);
}

int MiniGameHub::inSight() const {
  const auto shown = std::ranges::find_if(activityIdList, [this](const auto& info) {
    return currentEntry && info->activityid() == currentEntry->gameId;
  });
  return shown == activityIdList.end() ? 0 : int(shown - activityIdList.begin());
}

void MiniGameHub::showGameEntry(int id, Shared<const ActivityInfo> info) {
  HOTFIX(this, id, info);
  // The list has come again. A new panel wouldn't know of the play that this one is paying for.
  if (currentEntry && currentEntry->gameId == id) return currentEntry->updateData();
  // place() empties the area only after it has found a template. Emptying it here too keeps the
  // former game's panel from staying when the row or the template is missing.
  entryContent->destroyChildren();
  const auto row = ActivityJsonData::getItemData(id);
  SceneObject* made = row ? place(address(row->f_entry_res), *entryContent) : nullptr;
  // This stays null when nothing was placed or the template has no MiniGamePanel, so every use has
  // to test it. While it is null, askAgain() asks for the list.
  currentEntry = made ? made->get<MiniGamePanel>() : nullptr;
  if (currentEntry) currentEntry->show(this, id, std::move(info));
}

SceneObject* MiniGameHub::place(const std::string& address, SceneObject& area) {
  // The lookup comes before the area is emptied, so a missing template returns null and leaves the
  // area as it was.
  const SceneObject* prefab = Assets::exists(address) ? Assets::prefab(address) : nullptr;
  if (!prefab) return nullptr;
  area.destroyChildren();
  return &copy(*prefab, &area);
}

// --- For front panels and games ---

Ref<SceneObject> MiniGameHub::startActivityGame(int activityId, int stage) {
  HOTFIX_VALUE(this, activityId, stage);
  // Hands out the template itself, not a copy as place() makes.
  const auto row = ActivityJsonData::getItemData(activityId);
  const std::string game = row ? address(row->f_game_res) : "";
  return Assets::exists(game) ? Assets::prefab(game) : nullptr;
}

void MiniGameHub::updateData() {
  HOTFIX(this);
  if (currentEntry) currentEntry->updateData();
}

bool MiniGameHub::gameRuns() const {
  // Anything put into gameContent counts as a running game, so nothing else may be placed there.
  return gameContent->childCount();
}

bool MiniGameHub::checkVit() {
  HOTFIX_VALUE(this);
  // Without a front panel the vitality isn't known, which counts as having none.
  if (currentEntry && currentEntry->vitnum > 0) return true;
  ToastManager::tip(Tip::noEnergy);
  return false;
}

int MiniGameHub::getScoreId(int gameId) {
  HOTFIX_VALUE(this, gameId);
  const bool listed =
      std::ranges::any_of(activityIdList, [&](const auto& info) { return info->activityid() == gameId; });
  // The row is used untested because initData() lists only activities that have one.
  return listed ? ActivityJsonData::getItemData(gameId)->f_score_type : -1;
}

GameData MiniGameHub::GetGameData() {
  HOTFIX_VALUE(this);
  // The caller gets a copy, so changing it doesn't touch the panel's data.
  return currentEntry ? currentEntry->gameDateDic : GameData();
}
