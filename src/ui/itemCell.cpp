#include "ui/itemCell.h"

#include <cmath>

#include "core/AssetsManager.h"
#include "core/ids.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "ui/GetItemId.h"

void showItem(SceneObject& cell, int item, const std::string& count) {
  const auto row = ItemJsonData::getItemData(item);
  if (SceneObject* icon = cell.findDeep("icon")) {
    icon->get<Image>()->sprite = AssetsManager::LoadItemIcon(item);
    icon->setActive(bool(icon->get<Image>()->sprite));
  }
  if (SceneObject* frame = cell.findDeep("heroPiece"))
    frame->setActive(row && row->F_type == ItemType::heroPiece);
  if (SceneObject* text = cell.findDeep("count")) text->get<Text>()->setText(count);
  if (SceneObject* text = cell.findDeep("name"))
    text->get<Text>()->setText(row ? std::string(row->F_name) : "");
  if (GetItemId* id = cell.get<GetItemId>()) id->InitId(item);
  cell.setActive(true);
}

SceneObject& cellAt(SceneObject& row, int index) {
  return cellAt(row, index, row.child(0));
}

SceneObject& cellAt(SceneObject& row, int index, const SceneObject& prefab) {
  return index < row.childCount() ? row.child(index) : copy(prefab, &row);
}

void endCells(SceneObject& row, int count) {
  for (int i = count; i < row.childCount(); ++i) row.child(i).setActive(false);
}

void popIn(SceneObject& cell, int index) {
  Tween::stop(cell);
  cell.setScale(0);
  Tween::scale(cell, 1, 0.25f).ease(Ease::OutBack).delay(0.06f * float(std::min(index, 12)));
}

void countUp(SceneObject& text, double to, const std::string& before) {
  Text& number = *text.get<Text>();
  Tween::stop(number);
  number.setText(before + digits(std::trunc(to * 0.3)));
  Tween::run(number, 0.45f, [&number, to, before](float part) {
    number.setText(before + digits(part < 1 ? std::trunc(to * std::lerp(0.3, 1.0, part)) : to));
  });
}
