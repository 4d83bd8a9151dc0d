// One building on the map: its picture, what a finger hits, its place, and its entries in the tables.
#include "building/UBuildingManager.h"

#include "building/ProgressUIManager.h"
#include "building/UbuildingSpineManager.h"
#include "building/objtext.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/tables/general.h"
#include "engine/collider.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "engine/tween.h"
#include "map/UMap.h"
#include "map/layerFile.h"
#include "map/onlyOne.h"
#include "map/spreadsheet.h"
#include "map/wayTypes.h"
#include "task/Guide.h"

using Tarn::CommonVariable;
using Type = BuildingType;

namespace {

// Where the game remembers the buildings of which there is one.
int* onlyOneOf(int type) {
  switch (type) {
    case Type::cangku:
      return &CommonVariable::InventoryBuildingId;
    case Type::shangdian:
      return &CommonVariable::ShopBuildingId;
    case Type::nongmaoshichang:
      return &CommonVariable::MarketBuildingId;
    case Type::kuaidizhan:
      return &CommonVariable::ExpressBuildingId;
    case Type::gaotie:
      return &CommonVariable::TrainBuildingId;
    case Type::gangkou:
      return &CommonVariable::PortBuildingId;
    default:
      return nullptr;
  }
}

// Some have a figure in place of their picture; a field has it beside.
void addFigure(UBuilding& made, const SceneObject& prefab) {
  SceneObject& figure = copy(prefab, &made.picture().object());
  for (Figure* part : figure.inChildren<Figure>()) part->data = AssetsManager::inSeason(part->data);
  auto& manager = *figure.get<UbuildingSpineManager>();
  manager.buildingType = made.buildingType;
  made.spineObj = figure;
  if (made.isField()) return manager.ShowSpineNode(false, true);
  made.picture().setEnabled(false);
  const auto row = made.row();
  manager.showBorn({row->Actions().begin(), row->Actions().end()}, row->F_code_type, row->id);
}

// What a finger hits: what is drawn around the figure, or what is visible and the ground beneath.
void addColliders(UBuilding& made, const SceneObject* figure) {
  SceneObject& picture = made.picture().object();
  PolygonCollider& first = picture.add<PolygonCollider>();
  if (const PolygonCollider* drawn = figure ? figure->child(0).get<PolygonCollider>() : nullptr) {
    first.points = drawn->points;
    first.offset = drawn->offset + figure->child(0).position().xy();
    return;
  }
  const float w = float(made.width), h = float(made.height);
  picture.add<PolygonCollider>().points = {{0, w / 2}, {w, 0}, {w + h, h / 2}, {h, (w + h) / 2}};
}

}  // namespace

Vec2 UBuildingManager::GuidingInitBuiling(int type) {
  HOTFIX_VALUE(type);
  const Vec2* fixed = Guide::guiding ? ConfigJsonData::guideBuildingDic.get(type) : nullptr;
  return fixed ? *fixed : Vec2{};
}

Ref<SceneObject> UBuildingManager::initBuilding(int x, int y, int type, bool locked, int bId,
                                                int materialIndex, int areaLevel, int theme) {
  HOTFIX_VALUE(this, x, y, type, locked, bId, materialIndex, areaLevel, theme);
  UBuilding& made = make({x, y}, type, locked, bId, materialIndex, areaLevel, theme);
  enter(made);
  return made.object();
}

UBuilding& UBuildingManager::make(Cell wanted, int type, bool locked, int id, int materialIndex,
                                  int areaLevel, int theme) {
  static Ref<SceneObject> town;
  if (!town) town = Scene::find("Building");
  SceneObject& object = copy(*baseBuildingPrefab, town.get());
  UBuilding& made = *object.get<UBuilding>();
  const Vec2 fixed = type == Type::weijiesuodikuai ? Vec2{} : GuidingInitBuiling(type);
  const Cell cell = fixed == Vec2{} ? wanted : Cell{int(fixed.x), int(fixed.y)};
  made.id = id;
  made.dx = cell.x;
  made.dy = cell.y;
  made.locked = locked;
  made.MaterialIndex = materialIndex;
  made.areaLevel = areaLevel;
  made.modelTheme = theme;
  made.setBuildingType(type);
  if (made.row()) dress(made);
  object.setPosition(reCalculatePos(cell.x, cell.y, made));
  made.setSortOrder(false);
  made.addEditSprites(made.canEdit);
  made.checkTag();
  if (!Tarn::UserData::IsVisitor && (made.canEdit || made.isPlot())) {
    ProgressUIManager::Instance()->createTimerText(made, GUICamera);
    if (made.timerText && type == Type::gaotie)
      made.timerText->btnOverTip->setTag(str("GUIDE_building_1_btn_confirm_", type));
  }
  return made;
}

void UBuildingManager::enter(UBuilding& made) {
  const Cell cell{made.dx, made.dy};
  maxBuildingId = std::max(maxBuildingId, made.id);
  buildingObjectsList.push_back(made.object());
  buildingCoordList[cell] = made;
  buildingDic[made.id] = made;
  stand(made, cell);
  if (made.isPlot()) weijiesuoList.push_back(made);
  if (made.isField()) gengdiList.push_back(made.id);
  if (int* only = onlyOneOf(made.buildingType)) *only = made.id;
}

// Puts it on a cell; fences join what stands beside them.
void UBuildingManager::stand(UBuilding& building, Cell cell) {
  if (cell != Cell{building.dx, building.dy}) leave(building);
  building.dx = cell.x;
  building.dy = cell.y;
  Tween::stop(building.object());  // it may still come down where it stood before
  building.object().setPosition(reCalculatePos(cell.x, cell.y, building));
  if (building.IsFence)
    building.updateFenceModel(getFenceList(cell.x, cell.y, building.buildingType, false, true), false);
}

void UBuildingManager::leave(UBuilding& building) {
  if (building.IsFence) getFenceList(building.dx, building.dy, building.buildingType, true, true);
}

// Size, picture and what a finger hits, by the building's row.
void UBuildingManager::dress(UBuilding& made) {
  const auto row = made.row();
  made.width = row->F_size_x;
  made.height = row->F_size_y;
  made.canEdit = row->F_move == 1;
  made.IsFence = row->F_fence > 0;
  made.settleSurface = surfacesIn(std::string(row->F_apply_scene_type));
  made.object().name = row->F_name.empty() ? "newbuilding" : std::string(row->F_name);
  if (made.buildingType == Type::nongmaoshichang) ChangeLayer(made.object(), "exbuilding");

  SpriteRenderer& picture = made.picture();
  if (made.isPlot()) {
    picture.sprite = AssetsManager::LoadBuildingIcon(row->id, made.MaterialIndex);
    made.animate(AnimationType::None);
  } else if (!made.IsFence) {
    picture.sprite = AssetsManager::LoadBuildingIcon(row->id, -1);
  }
  const SceneObject* figure = row->F_spine_animation.empty()
                                  ? nullptr
                                  : AssetsManager::LoadBuildingSpinePrefab(row->id, made.modelTheme);
  if (figure) addFigure(made, *figure);
  addColliders(made, figure);
}

Vec3 UBuildingManager::reCalculatePos(int x, int y, const UBuilding& building) {
  HOTFIX_VALUE(x, y, building);
  return reCalculatePos(x, y, building.width, building.height) - Vec3{0, 0, 10};
}

Vec3 UBuildingManager::reCalculatePos(int x, int y, int width, int height) {
  HOTFIX_VALUE(x, y, width, height);
  static Ref<UMap> map;
  const Cell size = onlyOne(map)->Size2D();
  const float w = float(width), h = float(height);
  const float X = float(x + y - size.x - 1);
  const float Y = float(y - x) / 2 - float(size.y) / 2 - w / 2 + 1;
  return {X, Y, (Y + (w + h) / 4 + ((w + h) / 2 + X) * 0.001f) * 0.01f};
}

UBuilding::Neighbours UBuildingManager::getFenceList(int x, int y, int type, bool cancel, bool next) {
  HOTFIX_VALUE(x, y, type, cancel, next);
  constexpr struct {
    Cell way;
    int facing;  // the neighbour's own side towards this cell
  } sides[] = {{{0, 1}, 2}, {{1, 0}, 3}, {{0, -1}, 0}, {{-1, 0}, 1}};
  const auto standing = [type](Cell cell) {
    const Building* there = buildingCoordList.get(cell);
    return there && *there && (*there)->buildingType == type && !(*there)->isEditing ? *there : nullptr;
  };
  const bool joins = !cancel || standing({x, y});  // it may only have been carried over another one
  UBuilding::Neighbours neighbours{};
  for (size_t i = 0; i < neighbours.size(); ++i) {
    const Building there = standing(Cell{x, y} + sides[i].way);
    if (!there) continue;
    neighbours[i] = true;
    if (next) there->updateFenceModel(sides[i].facing, joins, false);
  }
  return neighbours;
}

void UBuildingManager::ChangeLayer(Ref<SceneObject> object, const std::string& layer) {
  HOTFIX(object, layer);
  object->setLayer(layer, true);
}

std::vector<UBuildingManager::MapBuilding> UBuildingManager::mapBuildingList() {
  std::vector<MapBuilding> list;
  for (const auto& [id, one] : buildingDic)
    list.push_back(
        {one->dx, one->dy, one->buildingType, one->locked, id, one->MaterialIndex, one->areaLevel});
  return list;
}

void UBuildingManager::saveMapBuildingInfo(std::vector<MapBuilding> list) {
  HOTFIX(this, list);
  saveLayer("building.bytes", MapBuildingInfo{list});
  OrlDebug::Log("save MapBuilding Success!");
}

void UBuildingManager::WriteExcel(std::string excelName, std::string sheetName) {
  HOTFIX(this, excelName, sheetName);
  std::vector<SheetRow> rows{{"x", "y", "type", "locked", "id"}};
  for (const MapBuilding& one : mapBuildingList())
    rows.push_back({one.x, one.y, one.type, one.locked, one.id});
  writeSpreadsheet(excelName, sheetName, rows);
}
