#include "net/NetManager.h"

#include "engine/hotfix.h"

void Net::NetManager::tryCheckNetState() {
  HOTFIX();  // there is no connection yet that could be kept alive
}
