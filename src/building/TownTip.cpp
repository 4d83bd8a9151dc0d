/*
 * Keeps the town's name over its building. Each late frame compares the name with the status bar's
 * text, so a change there shows up by itself.
 */
#include "building/TownTip.h"

#include "building/UBuilding.h"
#include "building/overBuilding.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "main/UserInfo.h"
#include "map/CameraManager.h"

MEMBERS(TownTip, Component, baseBuilding, offset, nameText, init, updateName)

void TownTip::init(Ref<UBuilding> building) {
  HOTFIX(this, building);
  baseBuilding = building;
  // lateFrame turns the tip off when its building is gone, so it has to be turned on again here.
  object().setActive(true);
}

void TownTip::updateName(std::string name) {
  HOTFIX(this, name);
  nameText->setText(name);
}

void TownTip::lateFrame() {
  if (!baseBuilding) return object().setActive(false);  // another town comes
  const Ref<UserInfo> status = UserInfo::instance;
  // Without a status bar or a name, a placeholder is shown.
  const std::string name = status ? status->townName->text() : "", shown = name.empty() ? "无名小镇" : name;
  if (nameText->text() != shown) updateName(shown);
  if (CameraManager::instance) object().setScale(CameraManager::instance->getScaleFactor());
  putOver(*baseBuilding, offset, object());
}
