#include "production/FactoryProduceIcon.h"

#include <cmath>

#include "core/MusicManager.h"
#include "core/ids.h"
#include "core/tables/production.h"
#include "core/tip.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/hotfix.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "inventory/TextMsgManager.h"
#include "inventory/stock.h"
#include "main/MainButtonUi.h"
#include "net/news.h"
#include "production/FactoryManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

MEMBERS(FactoryProduceIcon, IconDrag, id, synthesisId, unlockLevel, dragenabled, outflag, nameBoard, numBoard,
        scrollRect, initScrollRect, updateInfo, initDragState, produce, OpenSkipUI, ExitPointer, exitDrag,
        shown, OnBeginDrag, OnDrag, OnEndDrag)

namespace {

constexpr float pulledUp = 64, pulledAside = 96;

void closeRecipe() {
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseSkipUI();
}

}  // namespace

void FactoryProduceIcon::shown() {
  HOTFIX(this);
  IconDrag::shown();
  if (!baseParent) baseParent = object().parent();
}

void FactoryProduceIcon::initScrollRect(Ref<ScrollView> list) {
  HOTFIX(this, list);
  scrollRect = list;
}

// --- What it says ---

void FactoryProduceIcon::updateInfo(int num, const std::string& name) {
  HOTFIX(this, num, name);
  constexpr Color some{1, 0.808f, 0.29f}, none{1, 0, 0};
  Text& count = *numBoard->child(0).get<Text>();
  count.setText(str(num));
  count.color = num ? some : none;
  if (!name.empty()) nameBoard->child(0).get<Text>()->setText(name);
}

void FactoryProduceIcon::initDragState(bool enabled) {
  HOTFIX(this, enabled);
  dragenabled = enabled;
  numBoard->setActive(enabled);
  if (TextMsgManager* finger = get<TextMsgManager>()) finger->setEnabled(enabled);
}

void FactoryProduceIcon::showLabels(bool on) {
  nameBoard->setActive(on);
  numBoard->setActive(on && dragenabled);
}

void FactoryProduceIcon::OpenSkipUI() {
  HOTFIX(this);
  if (!FactoryManager::refusesNow() && !Guide::guiding) FactoryManager::instance->showCreateStuff(id);
}

// --- Under the finger ---

void FactoryProduceIcon::OnBeginDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  if (FactoryManager::UnlockAnimationNum > 0 || FactoryManager::currentProduce) return;
  pullsList = bool(scrollRect);
  if (pullsList) scrollRect->OnBeginDrag(event);
  if (!dragenabled) return;
  IconDrag::OnBeginDrag(event);
  if (!dragFlag) return;
  FactoryManager::currentProduce = this;
  FactoryManager::instance->draging = true;
  outflag = false;
  beginPos = Input::placeFor(object(), event.pressed);
  closeRecipe();
  MusicManager::play(Sound::dragStart);
}

// People go straight to the machine. Only a list that is longer than its window has to know whether it is
// pulled aside.
bool FactoryProduceIcon::isPulled(const PointerEvent& event) const {
  const Vec2 way = Input::placeFor(object(), event.at) - beginPos;
  const bool scrolls = scrollRect && scrollRect->enabled() && !Guide::guiding;
  return way.y > pulledUp && (!scrolls || std::abs(way.x) < pulledAside);
}

void FactoryProduceIcon::OnDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  if (dragFlag && !onScreen(event.at)) return ExitPointer(event);
  if (dragFlag && !outflag && isPulled(event)) letListGo(event), pullOut();
  if (dragFlag && outflag)
    IconDrag::OnDrag(event);
  else if (pullsList)
    scrollRect->OnDrag(event);
}

void FactoryProduceIcon::letListGo(const PointerEvent& event) {
  if (std::exchange(pullsList, false)) scrollRect->OnEndDrag(event);
}

// Over everything else in the window.
void FactoryProduceIcon::pullOut() {
  constexpr float grown = 1.15f;
  outflag = true;
  closeRecipe();
  preIndex = object().siblingIndex();
  object().setParent(FactoryManager::instance->object());
  showLabels(false);
  Tween::scale(object(), grown, 0.12f);
  FactoryManager::instance->factoryBoxes->setActive(true);
}

void FactoryProduceIcon::putBack() {
  if (FactoryManager::currentProduce == this) {
    FactoryManager::currentProduce = nullptr;
    FactoryManager::instance->draging = false;
  }
  pointerdown = dragFlag = false;
  if (!std::exchange(outflag, false)) return;
  FactoryManager::instance->factoryBoxes->setActive(false);
  Tween::stop(object());
  object().setParent(*baseParent, Keep::Local);
  object().setSiblingIndex(preIndex);
  object().setAnchored({});
  object().setScale(1);
  showLabels(true);
}

void FactoryProduceIcon::ExitPointer(const PointerEvent& event) {
  HOTFIX(this, event);
  letListGo(event);
  putBack();
}

void FactoryProduceIcon::exitDrag() {
  HOTFIX(this);
  putBack();
}

void FactoryProduceIcon::OnEndDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  letListGo(event);
  const bool dropped = dragFlag && outflag && FactoryManager::UnlockAnimationNum == 0 && isOverFactory();
  putBack();
  if (dropped && drop()) FactoryManager::instance->updateProduceList(false);
}

// --- Making it ---

bool FactoryProduceIcon::isOverFactory() const {
  const Collider *own = get<Collider>(), *factory = FactoryManager::instance->factoryBoxes->get<Collider>();
  return own && factory && own->touches(*factory);
}

bool FactoryProduceIcon::drop() {
  FactoryManager& factory = *FactoryManager::instance;
  if (factory.checkFull()) return ToastManager::tip(Tip::queueFull), false;
  if (!produce(id)) return ToastManager::tip(Tip::materialsMissing), false;
  if (!Net::mayBegin()) return false;
  factory.requestSynthesis(synthesisId);
  if (!factory.addNewWork(synthesisId)) return false;
  MusicManager::play(Sound::feed);
  return true;
}

bool FactoryProduceIcon::produce(int produceID) {
  HOTFIX_VALUE(this, produceID);
  const auto recipe = SynthesisJsonData::getItemData(produceID);
  return recipe && holds(recipe->Cost());
}
