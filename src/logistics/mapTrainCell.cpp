#include "logistics/mapTrainCell.h"

#include <algorithm>

#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "engine/spriteRenderer.h"
#include "main/MainButtonUi.h"

MEMBERS(mapTrainCell, Component, InitTrainCell, SetSprite, reCalculatePointZ, SprRender, trainSpr, sprType,
        OnPointerClick)

float mapTrainCell::depth(Vec2 way) {
  return (way.y + way.x * 0.001f) * 0.01001f;
}

float mapTrainCell::reCalculatePointZ(float x, float y) {
  HOTFIX_VALUE(x, y);
  return depth({x + 1, y + 0.5f}) - 10 - 0.002f;
}

void mapTrainCell::InitTrainCell(float x, float y, int sprType) {
  HOTFIX(this, x, y, sprType);
  object().setPosition({x, y, reCalculatePointZ(x, y)});
  SetSprite(sprType, false);
  show(1);
}

void mapTrainCell::SetSprite(int sprType, bool needExclud) {
  HOTFIX(this, sprType, needExclud);
  if (needExclud && (this->sprType == NearEnd || this->sprType == FarEnd)) return;
  this->sprType = sprType;
  SprRender->sprite = trainSpr.at(size_t(sprType));
}

void mapTrainCell::show(float part) {
  SprRender->color.a = std::clamp(part, 0.0f, 1.0f);
}

void mapTrainCell::OnPointerClick(const PointerEvent& event) {
  HOTFIX(this, event);
  if (MainButtonUi::townIsFree()) MainButtonUi::_instance->openTrain();
}
