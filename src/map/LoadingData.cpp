#include "map/LoadingData.h"

#include "core/CommonVariable.h"

Ref<LoadingData> LoadingData::instance;

MEMBERS(LoadingData, Component, weathId)

int LoadingData::shownTown() {
  return 0;  // visits come with the player's profile
}

bool LoadingData::mayTakeIn(int town) {
  return Tarn::CommonVariable::initOver() && town == shownTown();
}
