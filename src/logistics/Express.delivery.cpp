// The van of the express station on its way over the small map, and the strip that tells how far it is.
#include "logistics/Express.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Exchange.pb.h"
#include "net/NetManager.h"
#include "ui/itemCell.h"

void Express::takeRun(const ExpressDestination* destination) {
  if (!destination) return;
  publicCDStart = destination->cdstart();
  publicCDEnd = destination->cdend();
  delivering = true;
  updateDeliveringState(expressPort->position().xy(), getBuildingPos(destination->x(), destination->y(), 0));
  updateCarMoveState();
}

// A flat arc, with a point for every 12 units of its chord.
void Express::updateDeliveringState(Vec2 start, Vec2 target) {
  HOTFIX(this, start, target);
  constexpr float below = 16, pi = std::numbers::pi_v<float>;
  constexpr float apart = 12, most = 300;  // the longest way on the map has fewer
  start.y -= below;
  target.y -= below;
  const Vec2 way = target - start;
  const int between = int(std::clamp(way.length() / apart, 1.f, most));
  const Vec2 aside = way.x > 0 ? Vec2{-way.y, way.x} : Vec2{way.y, -way.x};
  const Vec2 center = (start + target) / 2 + aside;
  const float radius = Vec2::distance(start, center);
  const float from = std::atan2(start.y - center.y, start.x - center.x);
  float sweep = std::atan2(target.y - center.y, target.x - center.x) - from;
  if (sweep > pi) sweep -= 2 * pi;
  if (sweep < -pi) sweep += 2 * pi;

  delivernum = between + 2;
  for (int i = 0; i < delivernum; ++i) {
    const float angle = from + sweep * float(i) / float(between + 1);
    const bool end = i == 0 || i == delivernum - 1;
    SceneObject& point = cellAt(*deliverNode, i);
    point.setPosition(center + Vec2{std::cos(angle), std::sin(angle)} * radius);
    point.setScale(end ? 0.3f : 0.2f);
    point.get<Image>()->sprite = pointDoing;
    point.setActive(true);
  }
  endCells(*deliverNode, delivernum);
}

void Express::updateCarMoveState() {
  HOTFIX(this);
  const int64_t whole = (publicCDEnd - publicCDStart) / 1000,
                left = publicCDEnd / 1000 - Net::Connection::now();
  const float each = std::max(float(whole), 1.f) / float(delivernum - 1);
  const int at = std::clamp(int(float(whole - left) / each), 0, delivernum - 1);
  OrlDebug::Log(str("============> check left time ", left, " ", at, " ", whole));
  const Vec3 first = deliverNode->child(0).position(), last = deliverNode->child(delivernum - 1).position();
  Tween::stop(car);
  car->setPosition(deliverNode->child(at).position());
  car->setScale({first.x > last.x ? 1.f : -1.f, 1, 1});
  car->setActive(true);
  carTrailPointIndex = at + 1;
  if (carTrailPointIndex < delivernum) carMove(each);
  showDelivery();
}

void Express::carMove(float time) {
  HOTFIX(this, time);
  Tween::move(car, deliverNode->child(carTrailPointIndex).position(), time)
      .ease(Ease::Linear)
      .then(mine([=, this] {
        if (++carTrailPointIndex < delivernum) carMove(time);
      }));
}

// --- How far it is ---

void Express::showDelivery() {
  const int64_t now = Net::Connection::now(), end = publicCDEnd / 1000, start = publicCDStart / 1000;
  if (!delivering || now > end + 1) return endDelivery();
  const float left = float(std::max<int64_t>(end - now, 0)) / float(std::max<int64_t>(end - start, 1));
  ButtonOver(false);
  delivingProgress->fillAmount = 1 - left;
  for (int i = 0; i < delivernum; ++i)
    deliverNode->child(i).get<Image>()->sprite = i <= carTrailPointIndex ? pointOver : pointDoing;
}

void Express::endDelivery() {
  delivering = false;
  Tween::stop(car);
  car->setActive(false);
  endCells(*deliverNode, 0);
  ButtonOver(true);
  delivingProgress->fillAmount = 1;
}

void Express::ButtonOver(bool isover) {
  HOTFIX(this, isover);
  const std::vector<Sprite>& looks = isover ? over : Delivery;
  const Ref<Image> parts[] = {third, delivingProgress, sencond, accept};
  for (size_t i = 0; i < std::min(std::size(parts), looks.size()); ++i) parts[i]->sprite = looks[i];
  deliveryText->setText(isover ? "派送" : "派送中");
  Over->setActive(isover);
}
