#include "map/LoadingData.h"

Ref<LoadingData> LoadingData::instance;

MEMBERS(LoadingData, Component, weathId)

int LoadingData::shownTown() {
  return 0;  // visits come with the player's profile
}
