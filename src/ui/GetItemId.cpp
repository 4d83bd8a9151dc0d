#include "ui/GetItemId.h"

#include "engine/hotfix.h"

MEMBERS(GetItemId, Component, itemId, InitId)

void GetItemId::InitId(int Itemid) {
  HOTFIX(this, Itemid);
  itemId = Itemid;
}
