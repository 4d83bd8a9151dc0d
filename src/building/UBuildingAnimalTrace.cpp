#include "building/UBuildingAnimalTrace.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/chance.h"
#include "engine/hotfix.h"

MEMBERS(UBuildingAnimalTrace, MarkedWalk, CurryBuilding, traceContent, tracePoints, spineParent, show, hide)

static const Gait animal{{"animation/idle", "animation/walk", {"animation/free"}},
                         {"animation/back_idle", "animation/back_walk", {"animation/back_free"}},
                         {3, 6.5f},
                         {3, 6.5f},
                         1};

UBuildingAnimalTrace::UBuildingAnimalTrace() : MarkedWalk(animal) {}

void UBuildingAnimalTrace::show(int mindex, Ref<UBuilding> building) {
  HOTFIX(this, mindex, building);
  CurryBuilding = building;
  object().setActive(true);
  end();
  cancel(&UBuildingAnimalTrace::place);
  if (spine) std::exchange(spine, nullptr)->object().destroy();
  if (traceContent) std::exchange(traceContent, nullptr)->destroy();
  tracePoints.clear();
  if (chance(0, 9) > 0) return;  // most plots stay empty
  const SceneObject* trace =
      AssetsManager::LoadAnimalTracePointsPrefab(str("trace_", mindex / 10 % 10, mindex % 10));
  if (!trace) return;
  traceContent = copy(*trace, &object());
  tracePoints = pointsOf(traceContent);
  later(chance(5.0f, 10.0f), &UBuildingAnimalTrace::place);
}

void UBuildingAnimalTrace::place() {
  if (!CurryBuilding || CurryBuilding->GetCheckCanUnlock() || tracePoints.empty()) return;
  const SceneObject* kind = AssetsManager::LoadAnimalTraceSpinePrefab(str("type_0", chance(1, 6)));
  if (!kind) return;
  SceneObject& made = copy(*kind, spineParent ? spineParent.get() : &object());
  spine = made.get<Figure>();
  begin(tracePoints, made);
}

void UBuildingAnimalTrace::hide() {
  HOTFIX(this);
  cancel(&UBuildingAnimalTrace::place);
  object().setActive(false);
}

// It turns late: at the last point it stays for a second time.
void UBuildingAnimalTrace::advance(int last) {
  index += direct;
  if (index < 0) index = 1, direct = 1;
  if (index > last) index = last, direct = -1;
}
