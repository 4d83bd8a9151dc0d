#include "map/ULevelArea.h"

#include "core/AssetsConf.h"
#include "engine/animation.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "toast/ToastManager.h"

MEMBERS(ULevelArea, Component, level, coord, size, cloud, Level, Coord, Size, init, unlock, getCenterPosition)

void ULevelArea::init(Cell coord, Cell size, int level) {
  HOTFIX(this, coord, size, level);
  this->coord = coord;
  this->size = size;
  this->level = level;
  const SceneObject* fog = Assets::prefab(
      str(AssetsConf::assetPath, "Effect/Clode/Prefab_FX/ButtleFog_", size.x, "x", size.y, ".prefab"));
  if (!fog) return;
  cloud = copy(*fog, &object());
  const float width = float(size.x);
  cloud->setScale({1, 1, 0.01f});
  cloud->setWorldPosition(object().worldPosition() + Vec3{width + 0.2f, 0.5f - width * 0.5f, -10.001f});
}

void ULevelArea::unlock() {
  HOTFIX(this);
  if (!cloud) return;
  if (Animator* drift = cloud->child(0).get<Animator>()) {
    drift->speed = 0.5f;
    drift->play("drift");
  }
  later(3.5f, &ULevelArea::open);
}

void ULevelArea::open() {
  ToastManager::tip("解锁了新的地图区域");
  cloud->setActive(false);
}

Vec3 ULevelArea::getCenterPosition() {
  HOTFIX_VALUE(this);
  const float around = float(size.x + size.y);
  return object().worldPosition() + Vec3{around * 0.5f, -float(size.x) * 0.5f + around * 0.25f};
}
