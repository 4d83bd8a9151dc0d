/*
 * Fills one line of a recipe's ingredients and answers its button. init stores the item and the
 * building type that OnClickGetItem reads later, so it has to run before a click. The click looks
 * up the item's recipe, then either tells the player it is made here or leads to the maker.
 */
#include "production/FactoryStuffManager.h"

#include "building/BuildingType.h"
#include "building/workshops.h"
#include "core/AssetsManager.h"
#include "core/tables/production.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "production/goToMaker.h"
#include "toast/ToastManager.h"

MEMBERS(FactoryStuffManager, Component, itemId, type, img, numTxt, inventoryTxt, init, OnClickGetItem)

using Type = BuildingType;

namespace {

void closeWindowOf(int type, MainButtonUi& main) {
  if (isFactory(type)) return main.CloseFactory();
  if (isFarm(type)) return main.closeBreed();
  if (type == Type::kuaidizhan) return main.CloseExpress();
  if (type == Type::gaotie) return main.CloseTrain();
  if (type == Type::gangkou) return main.ClosePort();
}

}  // namespace

void FactoryStuffManager::init(int id, int num, int type) {
  HOTFIX(this, id, num, type);
  itemId = id;
  this->type = type;
  const int owned = InventoryManager::inquireAmount(id);
  img->sprite = AssetsManager::LoadItemIcon(id);
  numTxt->setText(str("/", num));
  inventoryTxt->setText(std::to_string(owned));
  // Both texts share one colour: 3 owned of 5 reads "3" and "/5" in red, 5 of 5 in green.
  for (const Bound<Text>& text : {numTxt, inventoryTxt})
    text->outline = utils::getColorFromString(owned < num ? "#ee0f0f" : "#3eb509");
}

void FactoryStuffManager::OnClickGetItem() {
  HOTFIX(this);
  const auto recipe = SynthesisJsonData::getItemData(itemId);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!recipe || !main) return;
  // The open window already belongs to the maker, so it stays. With type 0 neither branch runs.
  if (type == recipe->F_building) {
    ToastManager::tip(Tip::madeHere);
  } else if (type != 0) {
    closeWindowOf(type, *main);
    goToMaker(recipe->F_building, itemId);
  }
  main->CloseSkipUI();
}
