/*
 * Builds one kept object with the game's services on the first call of Entry().
 */
#include "startup/FrameEntry.h"

#include "core/CustomConsole.h"
#include "core/DataManager.h"
#include "core/LoadExcelData.h"
#include "engine/scene.h"
#include "net/NetManager.h"
#include "startup/EventManager.h"

MEMBERS(FrameEntry, Component)

Ref<FrameEntry> FrameEntry::entry;

FrameEntry& FrameEntry::Entry() {
  if (entry) return *entry;
  SceneObject& services = Scene::keptRoot().addChild("LoadGD");
  // Set before the others are added, so a service that calls Entry() while it is created doesn't
  // build a second object.
  entry = services.add<FrameEntry>();
  services.add<DataManager>();
  services.add<CustomConsole>();
  services.add<EventManager>();
  services.add<LoadExcelData>();
  services.add<Net::NetManager>();
  return *entry;
}

void FrameEntry::LoadData() {
  LoadExcelData::LoadGameData();
}
