#include "building/UBuildingWindow.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "badges/RedDotItem.h"
#include "building/UBuildingCell.h"
#include "building/UBuildingManager.h"
#include "building/UBuildingUnlockCell.h"
#include "building/menuEntry.h"
#include "core/AssetsManager.h"
#include "core/PlayerPrefsOverride.h"
#include "core/tables/general.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "inventory/stock.h"
#include "task/Guide.h"

MEMBERS(UBuildingWindow, Component, instance, buildingTypeNum, listType, buildingType, mainMenu, mainList,
        mainListContent, btnCellPrefab, subList, subListContent, buildingCellPrefab, btnBack2MainList,
        btnDestroy, subScrollrect, imgBtnChoose, infoNode, costRoot, costPrefab, freeTip, infoName, builtTime,
        GenreTips, panelTerrain, panelRoad, panelPavement, show, onClickClose, updateBuildingTypeData,
        initMainList, chgListType, openCategory,
        (onClickMainButton, void(int, std::string, std::string), void(Row<MenuIconJsonData>)),
        showLandscapeList, onBackMainList, checkGoldEnough, showInfo, hideInfoNode, onItemClick,
        onClickDestroy, ExitBuildingEditMode, ExitTerrainEditMode, ExitPavementEditMode, ExitRoadEditMode,
        updateRedDot)

Ref<UBuildingWindow> UBuildingWindow::instance;

void UBuildingWindow::created() {
  instance = this;
}

// The list stays where it is while the guide points at one of its buildings.
void UBuildingWindow::frame(float) {
  subScrollrect->setEnabled(!Guide::guiding);
}

void UBuildingWindow::show() {
  HOTFIX(this);
  updateBuildingTypeData();
  initMainList();
  onBackMainList();
  hideInfoNode();
  if (const auto text = TipJsonData::getItemData(Tip::build)) GenreTips->setText(text->F_explain);
  mainMenu->setActive(false);
}

void UBuildingWindow::onClickClose() {
  HOTFIX(this);
  object().setActive(false);
  mainMenu->setActive(true);
}

void UBuildingWindow::updateBuildingTypeData() {
  HOTFIX(this);
  buildingTypeNum.clear();
  for (const auto& [id, building] : UBuildingManager::buildingDic)
    if (building) ++buildingTypeNum[building->buildingType];
}

// --- The categories ---

void UBuildingWindow::initMainList() {
  HOTFIX(this);
  mainListContent->destroyChildren();
  std::map<int, Entry> categories;  // with their first entries
  for (const auto& [id, entry] : MenuIconJsonData::dataDic) categories.emplace(entry->menu_type, entry);
  for (const auto& [type, first] : categories) addCategory(first);
  Guide::did(Act::BuildMenuOpened);
}

void UBuildingWindow::addCategory(const Entry& first) {
  constexpr int farms = 4, factories = 5, firstBadge = 200;
  SceneObject& button = copy(*btnCellPrefab, &*mainListContent);
  button.child(0).need<Image>().sprite = AssetsManager::LoadBuildingMenuIcon(first->menu_icon);
  button.child(1).need<Text>().setText(first->menu_name);
  button.need<RedDotItem>().redKey = Pim::RedDotDefine(firstBadge + first->menu_type);
  if (first->menu_type == farms) button.setTag("GUIDE_buildmain_1_btn_breed");
  if (first->menu_type == factories) button.setTag("GUIDE_buildmain_1_btn_factory");
  button.need<Button>().click.add(mine([this, first, target = Ref<SceneObject>(button)] {
    openCategory(first->menu_type);
    Guide::touched(target);
  }));
}

void UBuildingWindow::onBackMainList() {
  HOTFIX(this);
  mainList->setActive(true);
  subList->setActive(false);
  btnDestroy->setActive(false);
}

// --- One category ---

void UBuildingWindow::openCategory(int type) {
  HOTFIX(this, type);
  for (const auto& [id, entry] : MenuIconJsonData::dataDic)
    if (entry->menu_type == type) return onClickMainButton(type, entry->menu_name, entry->menu_icon);
}

void UBuildingWindow::onClickMainButton(int index, std::string name, std::string icon) {
  HOTFIX(this, index, name, icon);
  chgListType(index);
  head(name, icon);
  showLandscapeList(0);
}

void UBuildingWindow::onClickMainButton(Row<MenuIconJsonData> json) {
  HOTFIX(this, json);
  chgListType(json->menu_type);
  head(json->menu_name, json->menu_icon);
  showLandscapeList(json->sort_type);
  if (const SceneObject* cell = subListContent->find(json->name)) subScrollrect->reveal(*cell);
}

void UBuildingWindow::head(const std::string& name, const std::string& icon) {
  btnBack2MainList->child(0).need<Image>().sprite = AssetsManager::LoadBuildingMenuIcon(icon);
  btnBack2MainList->child(1).need<Text>().setText(name);
}

void UBuildingWindow::chgListType(int type) {
  HOTFIX(this, type);
  listType = type;
  for (int i = 0; const Ref<SceneObject>& mark : imgBtnChoose) mark->setActive(++i == type);
}

void UBuildingWindow::showLandscapeList(int sortType) {
  HOTFIX(this, sortType);
  mainList->setActive(false);
  subList->setActive(true);
  subListContent->destroyChildren();
  std::vector<Entry> entries;
  bool canTakeAway = false;
  for (const auto& [id, entry] : MenuIconJsonData::dataDic) {
    if (entry->menu_type != listType || entry->F_edit) continue;
    entries.push_back(entry);
    buildingType = entry->building_type;
    canTakeAway |= entry->F_dismantle != 1 && !buildingType.starts_with("building_base");
  }
  btnDestroy->setActive(canTakeAway);
  std::ranges::sort(entries, {},
                    [](const Entry& one) { return std::tuple(one->sort_type, one->level, one->id); });
  for (const Entry& entry : entries) addCell(entry, entry->sort_type == sortType);
  subScrollrect->toStart();
  updateRedDot();
}

void UBuildingWindow::addCell(const Entry& entry, bool chosen) {
  SceneObject& cell = copy(*buildingCellPrefab, &*subListContent);
  if (entry->id == BuildingType::siliaochang) cell.setTag("GUIDE_buildsub_1_btn_siliao");
  if (entry->id == BuildingType::danjichang) cell.setTag("GUIDE_buildsub_1_btn_danji");
  const MenuEntry offer(entry->building_type);
  const int standing = offer.kind == MenuEntry::Building ? built(offer.id) : 0;
  cell.need<UBuildingCell>().init(
      entry, standing, mine([this, entry, target = Ref<SceneObject>(cell)] { choose(entry, target); }),
      chosen);
}

// --- What the next building costs ---

int UBuildingWindow::built(int type) const {
  return lookUp(buildingTypeNum, type);
}

// None for a building that costs nothing.
Row<BuildingUnlockJsonData> UBuildingWindow::next(int type) const {
  return BuildingUnlockJsonData::getItemData(
      tableKey(type, BuildingUnlockJsonData::numberUpTo(type, built(type) + 1)));
}

bool UBuildingWindow::checkGoldEnough(int type, std::string& msg) {
  HOTFIX_VALUE(this, type, msg);
  msg.clear();
  const auto row = next(type);
  const bool enough = !row || holds(row->buildStartCostDic);
  if (!enough) msg = "材料不足，长按建筑图标查看所需物品";
  return enough;
}

void UBuildingWindow::showInfo(int type, Ref<SceneObject> target) {
  HOTFIX(this, type, target);
  const auto row = next(type);
  if (!row || infoNode->active()) return;
  infoNode->setActive(true);
  const bool free = row->buildStartCostDic.empty();
  for (const auto& [item, count] : row->buildStartCostDic)
    copy(*costPrefab, &*costRoot).need<UBuildingUnlockCell>().init(item, count);
  costRoot->setActive(!free);
  freeTip->setActive(free);
  infoName->setText(target->name);
  builtTime->setText(wholeTime(row->F_build_time));

  const Rect cell = target->worldRect(), screen = object().worldRect();
  const float half = infoNode->worldRect().w / 2;
  infoNode->setWorldPosition(
      {std::clamp(cell.center().x, screen.x + half, screen.right() - half), cell.top()});
}

void UBuildingWindow::hideInfoNode() {
  HOTFIX(this);
  infoNode->setActive(false);
  costRoot->destroyChildren();
}

// --- Badges ---

RedDotDataMgr::Seen* UBuildingWindow::seenIn(int category) {
  using Data = RedDotDataMgr;
  Data::Seen* const all[] = {&Data::BUilding_GoundDic,     &Data::BUilding_PaveMentDic,
                             &Data::BUilding_FloorTileDic, &Data::BUilding_BreedDic,
                             &Data::BUilding_FactoryDic,   &Data::BUilding_DecorateDic};
  return category >= 1 && category <= 6 ? all[category - 1] : nullptr;
}

void UBuildingWindow::updateRedDot() {
  HOTFIX(this);
  using Key = Pim::RedDotDefine;
  if (buildingTypeNum.empty()) updateBuildingTypeData();
  for (const auto& [id, entry] : MenuIconJsonData::dataDic) {
    if (entry->F_edit || entry->red_dot != 1) continue;
    const MenuEntry offer(entry->building_type);
    if (offer.kind == MenuEntry::Unknown) continue;
    const int allowed = offer.allowed(*entry);
    const bool seen = PlayerPrefsOverride::GetInt(buildingRedDot + entry->building_type) >= allowed;
    const bool all = offer.kind == MenuEntry::Building && built(offer.id) >= allowed;
    if (auto* category = seenIn(entry->menu_type)) (*category)[entry->building_type] = seen || all;
  }
  for (const Key key :
       {Key::MainBuilding, Key::BUilding_Gound, Key::BUilding_PaveMent, Key::BUilding_FloorTile,
        Key::BUilding_Breed, Key::BUilding_Factory, Key::BUilding_Decorate})
    Pim::RedDotSystem::UpdateRedDotState(key);
}
