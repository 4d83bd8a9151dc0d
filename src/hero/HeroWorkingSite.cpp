#include "hero/HeroWorkingSite.h"

#include "building/UBuilding.h"
#include "engine/hotfix.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroMain.h"
#include "hero/HeroRealationDispatch.h"
#include "net/messageValue.h"

MEMBERS(HeroWorkingSite, BaseWindow, currentBuilding, close, UpdateHeroRelationList, onClickDoing, page,
        dispatchNode)

bool HeroWorkingSite::opens(Ref<UBuilding>) {
  dispatchNode->object().setActive(false);
  object().setActive(true);
  return true;
}

void HeroWorkingSite::close() {
  HOTFIX(this);
  HideWindow(true, nullptr, false);
}

void HeroWorkingSite::UpdateHeroRelationList(std::shared_ptr<const HeroRelationBuildingRes> reply) {
  HOTFIX(this, reply);
  page->UpdateHeroRelationList(reply);
  dispatchNode->refresh();
}

void HeroWorkingSite::onClickDoing(int infoId) {
  HOTFIX(this, infoId);
  dispatchNode->UpdateHeroList(infoId);
}

bool HeroWorkingSite::hasModel(int model) const {
  return page->hasModel(model);
}
