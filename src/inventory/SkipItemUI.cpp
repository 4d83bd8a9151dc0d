#include "inventory/SkipItemUI.h"

#include "building/UBuilding.h"
#include "core/UserData.h"
#include "core/tables/item.h"
#include "core/tables/production.h"
#include "core/timeText.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"
#include "production/FactoryStuffManager.h"

MEMBERS(SkipItemUI, PopUpWindow, instance, level, curryBuilding,
        (showCreateStuff, void(int, int), void(int, int, int)), Close, timeText, stuff, stuffRoot,
        infoEnabled, infoLocked, infoName, itemMessage, stuffTime, unlockLevel)

Ref<SkipItemUI> SkipItemUI::instance;

void SkipItemUI::created() {
  if (!instance) instance = this;
}

bool SkipItemUI::opens(Ref<UBuilding> building) {
  for (const Ref<SceneObject>& line : stuffRoot->children())
    if (line != &stuff->object()) line->destroy();
  curryBuilding = building;
  return true;
}

void SkipItemUI::showCreateStuff(int id, int type) {
  HOTFIX(this, id, type);
  const auto recipe = SynthesisJsonData::getItemData(id);
  if (recipe)
    for (const auto& [item, count] : recipe->Cost()) add(item, count, type);
  describe(id);
}

void SkipItemUI::showCreateStuff(int id, int num, int type) {
  HOTFIX(this, id, num, type);
  add(id, num, type);
  describe(id);
}

void SkipItemUI::add(int item, int num, int type) {
  FactoryStuffManager& line = copy(*stuff, &*stuffRoot);
  line.init(item, num, type);
  line.object().setActive(true);
}

void SkipItemUI::describe(int id) {
  const auto recipe = SynthesisJsonData::getItemData(id);
  const auto item = ItemJsonData::getItemData(id);
  level = recipe ? recipe->F_unlocking : 0;
  const bool can = Tarn::UserData::level >= level;
  infoEnabled->setActive(can);
  infoLocked->setActive(!can);
  unlockLevel->setText(str(level, "级解锁"));
  infoName->setText(item ? std::string(item->F_name) : "");
  itemMessage->setText(item ? std::string(item->F_describe) : "");
  stuffTime->setText(timeText(recipe ? recipe->F_time : 0));
}

// Parts in front that are nothing are left out, hours also behind days.
std::string SkipItemUI::timeText(int seconds) {
  HOTFIX_VALUE(seconds);
  const int days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  std::string text;
  if (days > 0) text += str(days, ":");
  if (hours > 0) text += twoDigits(hours) + ":";
  if (minutes > 0 || !text.empty()) text += twoDigits(minutes) + ":";
  if (seconds % 60 > 0 || !text.empty()) text += twoDigits(seconds % 60);
  return text.empty() ? "0" : text;
}

void SkipItemUI::Close() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseSkipUI();
}
