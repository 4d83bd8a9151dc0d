#include "production/FactoryStuffManager.h"

#include "core/AssetsManager.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "market/InventoryManager.h"

MEMBERS(FactoryStuffManager, Component, itemId, type, img, numTxt, inventoryTxt, init)

void FactoryStuffManager::init(int id, int num, int type) {
  HOTFIX(this, id, num, type);
  itemId = id;
  this->type = type;
  const int owned = InventoryManager::inquireAmount(id);
  img->sprite = AssetsManager::LoadItemIcon(id);
  numTxt->setText(str("/", num));
  inventoryTxt->setText(std::to_string(owned));
  for (const Bound<Text>& text : {numTxt, inventoryTxt})
    text->outline = utils::getColorFromString(owned < num ? "#ee0f0f" : "#3eb509");
}
