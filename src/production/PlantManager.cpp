#include "production/PlantManager.h"

#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "net/send.h"
#include "task/Guide.h"

Ref<PlantManager> PlantManager::_instance;

MEMBERS(CropManager, Component, canHarvest)
MEMBERS(PlantManager, Component, _instance, draging, cropList, harvestAll)

void PlantManager::harvestAll() {
  HOTFIX();
  for (const Ref<SceneObject>& crop : cropList) {
    const CropManager* growth = crop ? crop->get<CropManager>() : nullptr;
    if (!growth || !growth->canHarvest) continue;
    BuildingSynthesisCollectReq request;
    request.set_buildingid(std::atoi(crop->name.c_str()));
    request.set_index(1);
    Net::send(MSG::BuildingSynthesisCollectReq, request);
    ++Guide::operanum;
  }
}
