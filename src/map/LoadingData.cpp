#include "map/LoadingData.h"

#include "core/CommonVariable.h"

Ref<LoadingData> LoadingData::instance;

MEMBERS(LoadingData, Component, weathId)

bool LoadingData::mayTakeIn(int town) {
  return Tarn::CommonVariable::initOver() && town == shownTown;
}
