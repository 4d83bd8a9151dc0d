#include "production/PlantManager.h"

Ref<PlantManager> PlantManager::_instance;

MEMBERS(PlantManager, Component, _instance, draging)
