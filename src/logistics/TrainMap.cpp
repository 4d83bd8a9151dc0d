/*
 * Draws the train of each line as a row of cells beside the station and drives it in and out. The
 * cells are placed for a train at the platform, while the row's own position is how far it has
 * moved from there. UpdateTrainList and UpdateTrainBody hide the old cells and let UpdateBody
 * draw; leave and arrive add a movement through drive and moveTo. The map driving holds the
 * running movement of each line, so that a redraw doesn't disturb it.
 */
#include "logistics/TrainMap.h"

#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "game/Exchange.pb.h"
#include "logistics/TrainBody.h"
#include "logistics/mapTrainCell.h"
#include "net/messageValue.h"
#include "ui/itemCell.h"

MEMBERS(TrainMap, Component, instance, UpdateTrainList, UpdateTrainBody, UpdateBody, GetOutStation, bodys,
        offset, tunnel, TrainMapPrefab, curve, outStation, GetInstance)

Ref<TrainMap> TrainMap::instance;

Ref<TrainMap> TrainMap::GetInstance() {
  HOTFIX_VALUE();
  // Searches again whenever the kept reference is empty.
  if (!instance) instance = Scene::findComponent<TrainMap>();
  return instance;
}

// The player's own trains don't come along when he visits somebody.
void TrainMap::frame(float) {
  for (const Ref<SceneObject>& row : bodys) row->setActive(!Tarn::UserData::IsVisitor);
}

// --- Drawing ---

void TrainMap::UpdateTrainList(Shared<const TrainListRes> res) {
  HOTFIX(this, res);
  constexpr float seconds = 5;
  bool first = true;
  for (const Ref<SceneObject>& row : bodys) {
    // Hidden cells still count as children, so the trains drive in only if no row has had any
    // cells before.
    first = first && row->childCount() == 0;
    for (int i = 0; i < row->childCount(); ++i) row->child(i).setActive(false);
  }
  for (int i = 0; i < std::min(res->infos_size(), int(bodys.size())); ++i) {
    const TrainInfo& line = res->infos(i);
    if (line.state() == TrainState::Loading || line.state() == TrainState::Unloading)
      UpdateBody(i, {res, &line});
  }
  for (int i = 0; first && i < int(bodys.size()); ++i) drive(i, outStation, {}, seconds, curve, nullptr);
}

void TrainMap::UpdateTrainBody(Line info) {
  HOTFIX(this, info);
  // Line ids start at 1, rows at 0; an id without a row is ignored.
  const int line = info->id() - 1;
  if (line < 0 || line >= int(bodys.size())) return;
  for (const Ref<SceneObject>& cell : bodys[size_t(line)]->children()) cell->setActive(false);
  if (info->state() != TrainState::Away) UpdateBody(line, info);
}

// The near end of a train at the platform.
std::optional<Vec2> TrainMap::platform(int line) const {
  const Ref<UBuilding> station = UBuildingManager::building(Tarn::CommonVariable::TrainBuildingId);
  if (!station) return std::nullopt;
  // Each further line is shifted by (-1, -0.5): line index 2 stands at the station's position plus
  // (1.5, -1.5).
  return station->object().worldPosition().xy() + offset - Vec2{1, 0.5f} * float(line);
}

// Draws count + 2 cells: the far end, the wagons and the near end. Cells left over from a longer
// train are not hidden here, so the callers in this class hide them all first.
void TrainMap::UpdateBody(int bodyId, Line info) {
  HOTFIX(this, bodyId, info);
  const int count = info->items_size();
  const auto place = platform(bodyId);
  SceneObject& row = *bodys.at(size_t(bodyId));
  // A finished departure leaves the row at outStation, so it is put back; a train on its way keeps
  // its place.
  if (!driving[bodyId].running()) row.setPosition({});
  for (int k = 0; k <= count + 1; ++k) {
    SceneObject& object = cellAt(row, k, *TrainMapPrefab);
    const bool wagon = k > 0 && k <= count, full = wagon && info->items(k - 1).isfull();
    // Done is a full wagon while loading, but an empty one while unloading.
    const bool done =
        (info->state() == TrainState::Loading && full) || (info->state() == TrainState::Unloading && !full);
    const int look = k == 0   ? mapTrainCell::FarEnd
                     : !wagon ? mapTrainCell::NearEnd
                     : done   ? mapTrainCell::Done
                              : mapTrainCell::Waiting;
    mapTrainCell& cell = *object.get<mapTrainCell>();
    // With 3 wagons the far end gets (-4, 2) and the near end (0, 0), each cell one step further
    // back.
    const Vec2 back = Vec2{-1, 0.5f} * float(count + 1 - k);
    place ? cell.InitTrainCell(place->x + back.x, place->y + back.y, look) : cell.SetSprite(look, false);
    object.setActive(true);
  }
}

// --- Driving ---

void TrainMap::drive(int line, Vec3 from, Vec3 to, float seconds, const Curve& curve,
                     std::function<void()> then) {
  // The old movement has to stop first, or two would set the same row. The row then jumps to its
  // start at once instead of waiting for the first step.
  driving[line].stop();
  moveTo(line, from);
  Tween way = Tween::run(*bodys.at(size_t(line)), seconds,
                         mine([=, this](float part) { moveTo(line, lerp(from, to, part)); }));
  if (!curve.empty()) way.ease(curve);
  if (then) way.then(mine(std::move(then)));
  driving[line] = way;
}

// Farther up it is farther away. The tunnel swallows it.
void TrainMap::moveTo(int line, Vec3 way) {
  SceneObject& row = *bodys.at(size_t(line));
  const auto place = platform(line);
  row.setPosition({way.x, way.y, mapTrainCell::depth(way.xy())});
  for (mapTrainCell* cell : row.inChildren<mapTrainCell>()) {
    // How far the cell is beyond the near end's place, counted to the left. A cell 4 to the left
    // of it gets 8 - 4 = 4 at the platform, and 4 - 11 = -7 at the default outStation. Without a
    // station nothing is subtracted.
    const float ahead = place ? place->x - cell->object().position().x - way.x : 0;
    cell->show(tunnel - ahead);
  }
}

Vec3 TrainMap::GetOutStation() const {
  HOTFIX_VALUE(this);
  return outStation;
}

void TrainMap::leave(Line info, float seconds, const Curve& curve) {
  const int line = info->id() - 1;
  if (line < 0 || line >= int(bodys.size())) return;
  for (mapTrainCell* cell : bodys[size_t(line)]->inChildren<mapTrainCell>())
    cell->SetSprite(mapTrainCell::Done, true);
  // The redraw waits for the end of the way. If info says Away, it hides the cells, which must not
  // happen while the train is still leaving.
  drive(line, {}, outStation, seconds, curve, [=, this] { UpdateTrainBody(info); });
}

void TrainMap::arrive(Line info) {
  constexpr float seconds = 2;
  const int line = info->id() - 1;
  if (line < 0 || line >= int(bodys.size())) return;
  // The cells may be hidden since the departure, so they are drawn before the drive. It then puts
  // the row at outStation straight away.
  UpdateTrainBody(info);
  drive(line, outStation, {}, seconds, {}, nullptr);
}
