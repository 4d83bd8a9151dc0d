#include "ui/itemCell.h"

#include "core/AssetsManager.h"
#include "core/tables/item.h"
#include "engine/image.h"
#include "engine/text.h"
#include "ui/GetItemId.h"

void showItem(SceneObject& cell, int item, const std::string& count) {
  constexpr int heroPiece = 24;
  const auto row = ItemJsonData::getItemData(item);
  if (SceneObject* icon = cell.findDeep("icon")) {
    icon->get<Image>()->sprite = AssetsManager::LoadItemIcon(item);
    icon->setActive(bool(icon->get<Image>()->sprite));
  }
  if (SceneObject* frame = cell.findDeep("heroPiece")) frame->setActive(row && row->F_type == heroPiece);
  if (SceneObject* text = cell.findDeep("count")) text->get<Text>()->setText(count);
  if (SceneObject* text = cell.findDeep("name"))
    text->get<Text>()->setText(row ? std::string(row->F_name) : "");
  if (GetItemId* id = cell.get<GetItemId>()) id->InitId(item);
  cell.setActive(true);
}
