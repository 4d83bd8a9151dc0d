// How a step of the guide looks: the girl who tells it, the dark around what she speaks of, and the hand or
// arrow that points at it.
#include "task/Guide.h"

#include <cmath>
#include <numbers>

#include "badges/RedDotSystem.h"
#include "building/UBuilding.h"
#include "building/overBuilding.h"
#include "core/AssetsConf.h"
#include "core/OrlDebug.h"
#include "core/chance.h"
#include "core/parse.h"
#include "core/tables/task.h"
#include "engine/animation.h"
#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/control.h"
#include "engine/cover.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "engine/utf.h"
#include "logistics/Express.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "production/CropManager.h"
#include "production/PlantManager.h"
#include "task/EventPenetrate.h"

using Mode = EventPenetrate::RAYCAST_MODE;

namespace {

constexpr int circle = 1, rectangle = 2;  // F_Mask
constexpr int speaks = 1, narrates = 2;   // F_Parameter
constexpr int fromBuilding = 3;           // F_operation_type
constexpr float darkness = 0.8f, glide = 0.5f;
constexpr float half = 540;  // of the screen's height; at -half the girl stands on its lower edge

bool isGrey(const SceneObject& button) {
  const Control* control = button.get<Control>();
  return control && !control->usable();
}

// What carries the tag and can be touched now, or will be.
Ref<SceneObject> tagged(const std::string& tag) {
  const auto found = tag.empty() ? std::vector<Ref<SceneObject>>() : Scene::withTag(tag);
  const auto ready = [](const Ref<SceneObject>& object) {
    return object->activeInScene() && !isGrey(*object);
  };
  const auto best = std::ranges::find_if(found, ready);
  return best != found.end() ? *best : found.empty() ? nullptr : found.front();
}

// Which height of the screen holds the panel of an object: 0 is its lower edge, 0.5 its middle.
float heldAt(const Ref<SceneObject>& object) {
  float height = 0.5f;
  for (const SceneObject* one = object.get(); one && one->box() && !one->get<Canvas>(); one = one->parent())
    if (one->box()->anchorMin.y == one->box()->anchorMax.y) height = one->box()->anchorMin.y;
  return height;
}

// Places are measured from the middle of a screen of 1080. On any other the girl stays on what she stands on:
// the lower edge, or the panel that she speaks of.
void stand(SceneObject& girl, Vec2 place, const Ref<SceneObject>& target) {
  const float height = place.y <= -half ? 0 : heldAt(target);
  girl.setAnchors({0.5f, height}, {0.5f, height});
  girl.setAnchored({place.x, place.y + half - 2 * half * height});
}

// A column holds the number of a tag, or nothing.
std::string tagOf(const std::string& column) {
  const auto id = wholeNumber(column);
  return id ? std::string(GuideTagJsonData::getItemData(*id)) : "";
}

bool isReady(const UBuilding* field, bool ripe) {
  return field && field->isGrowed == ripe && (!ripe || (field->crop && field->crop->canHarvest));
}

// One that is still empty, or that is ripe. Where seeds or the sickle lie ready, the finger has to begin with
// the field that they came for.
Ref<SceneObject> field(const std::string& tag, bool ripe) {
  const Ref<PlantManager> panel = PlantManager::_instance;
  if (panel && isReady(panel->fromBuilding.get(), ripe)) return panel->fromBuilding->object();
  const auto fields = Scene::withTag(tag);
  const auto found = std::ranges::find_if(
      fields, [&](const Ref<SceneObject>& object) { return isReady(object->get<UBuilding>(), ripe); });
  return found != fields.end() ? *found : nullptr;
}

// What is celebrated closes the seeds and the sickle, and on a slow line it comes in the middle of a step.
bool reopenPlanting(const std::string& fields) {
  const bool reaps = Guide::awaits(Act::Harvested);
  if (!reaps && !Guide::awaits(Act::Sowed)) return false;
  const Ref<SceneObject> place = field(fields, reaps);
  if (!place || !MainButtonUi::_instance) return false;
  PlantManager::finishFlag = reaps;
  MainButtonUi::_instance->openPlant(place->get<UBuilding>(), 0);
  return true;
}

// Over the middle of what is seen of it: fields are flat.
void putOverMiddle(const UBuilding& building, SceneObject& sign) {
  putOver(building, {0, building.isField() ? -building.center.y / 2 : 0}, sign);
}

UBuilding* buildingOn(const Ref<SceneObject>& target) {
  return target ? target->get<UBuilding>() : nullptr;
}

}  // namespace

void Guide::created() {
  instance = this;
  GetEv()->setRaycastMode(Mode::targetAllow);
  _rawImage->object().setActive(false);
}

void Guide::started() {
  initListener();
}

void Guide::destroyed() {
  guiding = false;
  clearListener();
}

Ref<EventPenetrate> Guide::GetEv() {
  HOTFIX_VALUE(this);
  return _rawImage->get<EventPenetrate>();
}

void Guide::frame(float seconds) {
  guarded([this] { follow(); });
  const bool there = TargetStart && TargetStart->activeInScene();
  if (state == State::Asked && !there && row->headPosition.y > -half)
    NpcNode->setActive(false);  // she goes with her panel
  if (draging && Input::touches().empty()) changeDragingRaycastMode(false);
  if (state == State::Shown && guideMode == GUIDE_MODE::MSG) {
    // What she explains may have gone, as when a new level is celebrated. She does so when it opens again.
    const auto [window, building] = ownWindow();
    if (window && !building && !isSeen(Act::Opened, window)) closeGuide();
  }
  if (!hiding) watch(seconds);
}

void Guide::showCG(bool start) {
  HOTFIX(this, start);
  if (MainButtonUi::_instance) MainButtonUi::_instance->showCG(start, nullptr);
}

// --- Which touches reach the game ---

void Guide::lockOperation() {
  HOTFIX(this);
  GetEv()->lockOperation();
}

void Guide::unlockOperation() {
  HOTFIX(this);
  GetEv()->unlockOperation();
}

void Guide::changeDragingRaycastMode(bool draging) {
  HOTFIX(this, draging);
  this->draging = draging;
  setLockState();
}

void Guide::setLockState() {
  HOTFIX(this);
  const bool frees = state == State::Aside || draging || guideMode == GUIDE_MODE::WAIT;
  const bool asks = state == State::Aside || (state == State::Shown && guideMode != GUIDE_MODE::MSG);
  GetEv()->setRaycastMode(!asks ? Mode::block : frees ? Mode::allow : Mode::targetAllow);
  nexttip->setActive(guideMode == GUIDE_MODE::MSG);
  GetEv()->SetTargetImage(TargetStart);
}

void Guide::hide() {
  HOTFIX(this);
  if (state == State::None) return;
  hiding = lost = true;
  _rawImage->object().setActive(false);
}

void Guide::reshow() {
  HOTFIX(this);
  if (!std::exchange(hiding, false) || !guiding) return;
  _rawImage->object().setActive(state != State::Opening);
  if (state == State::Shown) present();  // windows have closed meanwhile
}

void Guide::onClick() {
  HOTFIX(this);
  if (state == State::Shown && EndShowText(text) && guideMode == GUIDE_MODE::MSG) onStepOver();
}

// --- A step ---

void Guide::showGuideCallBcak() {
  HOTFIX(this);
  enter(State::Shown);
  operanum = 0;
  OrlDebug::Log(str("guideStep========= 3 ", GuideStep));
  if (!row) return closeGuide();

  speedUpGuide = row->F_Accelerate == 1;
  markRecommendedTasks();
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainTask);
  tell();
  pointAt(*row);
}

void Guide::tell() {
  if (GetEv()->lockstate) GetEv()->unlockOperation();
  guideMode = row->F_Class;
  findTargets(*row);
  NpcNode->setActive(row->F_Parameter == speaks);
  asideNode->setActive(row->F_Parameter == narrates);
  text = row->F_Text;
  _rawImage->object().setActive(!hiding);
  showHead(row->F_Head_Name);
  turnArrow(row->F_Angle);
  setLockState();
  OrlDebug::Log("guide target " + (TargetStart ? TargetStart->name : "none"));
  updateTip(row->headPosition, text, row->F_Parameter);
  clearCover();
}

Ref<SceneObject> Guide::targetOf(int tag) {
  return tagged(GuideTagJsonData::getItemData(tag));
}

void Guide::findTargets(const GuideJsonData& row) {
  TargetStart = TargetEnd = nullptr;
  guarded([&] {
    const std::string start = tagOf(row.F_Start_Ui_Button), end = tagOf(row.F_Stop_Ui_Button);
    const bool reaps = asksFor(Act::ChoseCrops);
    TargetStart = reaps || asksFor(Act::ChoseField) ? field(start, reaps) : tagged(start);
    TargetEnd = tagged(end);
    const bool there = TargetStart && TargetStart->activeInScene();
    if (!hiding && !there && reopenPlanting(end)) TargetStart = tagged(start);
  });
}

// --- What she says ---

void Guide::showHead(const std::string& name) {
  constexpr const char* girl = "girl";
  bighead->setActive(name == "girl_large");
  minihead->setActive(name == "girl_small");
  if (name != "girl_large") return;
  if (std::exchange(nowHeadName, girl) != girl) {
    auto& data = NpcSkeletonDic[girl];
    if (!data)
      data = Assets::load<Skeleton>(AssetsConf::assetPath + "Spine/UI/Guide/" + girl + "/" + girl +
                                    "_SkeletonData.asset");
    head->data = data;
    head->play("girl/born");
    later(2.5f, &Guide::idle);
  }
  if (!waiting(&Guide::blink)) every(3, chance(3.f, 5.f), &Guide::blink);
}

void Guide::blink() {
  HOTFIX(this);
  constexpr int eyes = 1;  // a track
  head->play("girl/closetheeyes", false, eyes);
}

void Guide::idle() {
  HOTFIX(this);
  head->play("girl/idle", true);
}

// The board is as large as its text needs. What stands on the other side is mirrored, but not the writing.
void Guide::updateTip(Vec3 place, const std::string& text, int parameter) {
  HOTFIX(this, place, text, parameter);
  constexpr float widest = 640, narrowest = 288;
  tipboard->setActive(true);
  if (parameter == narrates) {
    stopCor.stop();
    stopCor = ShowText(text);
    return;
  }
  tip->setText(text);
  const float whole = std::min(tip->preferredWidth(), tip->fontSize * float(Utf::length(text)));
  const bool lines = whole > widest;
  const float width = std::clamp(whole, narrowest, widest), more = guideMode == GUIDE_MODE::MSG ? 48.f : 0.f;
  tip->align = lines ? Align::Left : Align::Center;
  tip->object().setSize({width + 32, tip->object().size().y});
  const float height = std::max(tip->sizeWithin(width + 32).y + 64, 112.f) + more;
  tipboard->setSize({width + 128, height});
  stand(*NpcNode, place.xy(), TargetStart);
  NpcNode->setScale({place.z, 1, 1});
  tip->object().setScale({place.z, 1, 1});
  nexttip->setScale({place.z, 1, 1});
  tip->object().setPosition({tip->object().position().x, height / 2 + (more > 0 ? 32 : 0)});
  OrlDebug::Log(str("guide tip at ", place.x, " ", place.y));
}

Routine Guide::ShowText(std::string text) {
  HOTFIX_ROUTINE(this, text);
  asideFinish = false;
  for (int shown = 0; shown < Utf::length(text); ++shown) {
    asideTip->setText(std::string(Utf::part(text, 0, shown)));
    co_await ::seconds(0.05f);
  }
  EndShowText(text);
}

// Whether all of it could be read before.
bool Guide::EndShowText(const std::string& text) {
  HOTFIX_VALUE(this, text);
  if (!asideNode->active()) return true;
  asideTip->setText(text);
  stopCor.stop();
  return std::exchange(asideFinish, true);
}

// --- What she points at ---

// The number is the z of a quaternion whose w is 1: from 30 on the arrow points upwards.
void Guide::turnArrow(int angle) {
  arrownode->turn(2 * std::atan(float(angle)) * 180 / std::numbers::pi_v<float>);
}

void Guide::pointAt(const GuideJsonData& row) {
  hidePointers();
  mask = row.F_Mask;
  targetType = !TargetStart              ? TARGET_TYPE::NONE
               : buildingOn(TargetStart) ? TARGET_TYPE::BUILDING
                                         : TARGET_TYPE::BUTTON;
  if (targetType == TARGET_TYPE::NONE) return;
  if (targetType == TARGET_TYPE::BUILDING) {
    pointAtBuilding(row.F_Mask);
  } else {
    if (row.F_operation_type == fromBuilding && CameraManager::instance)
      if (const Ref<SceneObject> seen = targetOf(row.F_UITarget)) {
        const UBuilding* building = buildingOn(seen);
        CameraManager::instance->moveMainCameraToPosition(
            seen->worldPosition() + (building ? building->center : Vec3()), mine([this] { setLockState(); }),
            glide);
      }
    arrownode->setActive(true);
    pointereffectnode->setActive(true);
    cut(row.F_Mask);
  }
  follow();
  demonstrate();
}

void Guide::demonstrate() {
  const bool drags = TargetStart && TargetEnd;
  handnode->setActive(drags);
  if (!drags) return;
  demonstration = showDragTarget();
  arrownode->setActive(false);
  pointereffectnode->setActive(true);
}

void Guide::pointAtBuilding(int mask) {
  const UBuilding& building = *buildingOn(TargetStart);
  const std::function<void()> arrived = mine([=, this, target = TargetStart] {
    if (state != State::Shown || TargetStart != target) return;
    setLockState();
    arrownode->setActive(!TargetEnd);
    pointereffectnode->setActive(true);
    cut(mask);
    follow();
  });
  if (!CameraManager::instance) return arrived();
  CameraManager::instance->moveMainCameraToPosition(building.object().worldPosition() + building.center,
                                                    arrived, glide);
}

void Guide::hidePointers() {
  demonstration.stop();
  for (const Ref<SceneObject>& one :
       {Ref<SceneObject>(arrownode), Ref<SceneObject>(pointereffectnode), Ref<SceneObject>(handnode)})
    one->setActive(false);
}

// Arrow, ring and hole stay with what they mean, also while its window is still opening.
void Guide::follow() {
  if (!TargetStart || !_rawImage->object().active()) return;
  const bool asks = (state == State::Shown || state == State::Aside) && !vanIsAway() && !isGrey(*TargetStart);
  const bool shown = asks && (reachable() || lookForAnother()), drags = bool(TargetEnd);
  const UBuilding* building = buildingOn(TargetStart);
  for (const Ref<SceneObject>& one : {Ref<SceneObject>(arrownode), Ref<SceneObject>(pointereffectnode)}) {
    if (building)
      putOverMiddle(*building, *one);
    else
      one->setWorldPosition(Vec3{TargetStart->worldRect().center()});
  }
  const float away = building ? 39.f : 55.f, turn = arrownode->rotation().z * std::numbers::pi_v<float> / 180;
  arrownode->setPosition(arrownode->position() + Vec3{-away * std::sin(turn), away * std::cos(turn)});
  if (background->color.a > 0) cut(mask);
  arrownode->setActive(shown && !drags);
  pointereffectnode->setActive(shown);
}

// An order that she asks to be sent has to wait for it.
bool Guide::vanIsAway() const {
  return asksFor(Act::Delivered) && Express::instance && Express::instance->drives();
}

// The button may have opened a message box whose own button bears the same tag: points at that one.
bool Guide::lookForAnother() {
  const Ref<SceneObject> covered = TargetStart;
  if (!covered->box()) return false;
  for (const Ref<SceneObject>& other : Scene::withTag(covered->tag())) {
    TargetStart = other;
    if (reachable()) return GetEv()->SetTargetImage(other), true;
  }
  TargetStart = covered;
  return false;
}

bool Guide::inSight() const {
  if (!TargetStart || !TargetStart->activeInScene() || !reachable()) return false;
  if (TargetStart->box()) return true;
  const UBuilding* building = buildingOn(TargetStart);
  const Vec3 middle = TargetStart->worldPosition() + (building ? building->center : Vec3());
  const Vec2 at = CameraManager::instance->MainCamera->toScreen(middle), screen = Screen::size();
  return Rect{0, 0, screen.x, screen.y}.contains(at);
}

bool Guide::reachable() const {
  if (!TargetStart) return false;
  if (!TargetStart->box()) return MainButtonUi::_instance && MainButtonUi::_instance->isFree();
  const Canvas* canvas = TargetStart->inParents<Canvas>();
  const auto hits = Input::interfaceUnder(canvas->toScreen(TargetStart->worldRect().center()));
  const Ref<SceneObject> top = hits.empty() ? nullptr : hits.front();
  return top && (top->isInside(*TargetStart) || top->isInside(_rawImage->object()));
}

// --- The dark ---

void Guide::clearCover() {
  background->color.a = 0;
}

void Guide::cut(int mask) {
  if (mask == circle) showCircleGuide(TargetStart, 0);
  if (mask == rectangle) showRectMask(TargetStart);
}

void Guide::showCircleGuide(Ref<SceneObject> target, float extra) {
  HOTFIX(this, target, extra);
  background->color.a = darkness;
  CreateCircleMask(target, extra);
}

void Guide::showRectMask(Ref<SceneObject> target) {
  HOTFIX(this, target);
  background->color.a = darkness;
  CreateRectangleMask(target);
}

void Guide::CreateCircleMask(Ref<SceneObject> target, float extra) {
  HOTFIX(this, target, extra);
  constexpr float beside = 30, around = 100;
  Vec2 middle = target->worldPosition().xy();
  float radius = around + extra;
  if (const UBuilding* building = buildingOn(target)) {
    middle = pointereffectnode->worldPosition().xy();
    const Camera& camera = *CameraManager::instance->MainCamera;
    const float width = float(building->width + building->height);
    const auto onScreen = [&](float x) { return Input::placeFor(object(), camera.toScreen(Vec3{x, 0})).x; };
    radius = (onScreen(width) - onScreen(0)) / 2 + beside;
  } else if (target->box()) {
    const Rect rect = target->worldRect();
    middle = rect.center();
    radius = rect.size().length() / 2 + extra;
  }
  background->round = true;
  background->hole = background->object().fromWorld(middle);
  background->holeSize = {2 * radius, 2 * radius};
}

void Guide::CreateRectangleMask(Ref<SceneObject> target) {
  HOTFIX(this, target);
  const Rect rect = target->worldRect();
  background->round = false;
  background->hole = background->object().fromWorld(rect.center());
  background->holeSize = rect.size();
}

// --- How to drag ---

// From the thing to where it belongs, again and again: on to the next field, once one is sown or reaped.
Routine Guide::showDragTarget() {
  HOTFIX_ROUTINE(this);
  const Image* picture = TargetStart->get<Image>();
  itemIcon->sprite = picture ? picture->sprite : Sprite{};
  itemIcon->object().setSize(TargetStart->size());
  itemIcon->object().setScale(1.2f * TargetStart->scale().x);
  while (TargetStart && TargetEnd) {
    constexpr float under = 8;
    const Vec2 start = TargetStart->worldRect().center();
    const Ref<SceneObject> next = field(TargetEnd->tag(), asksFor(Act::Harvested));
    const Ref<SceneObject> to = next ? next : TargetEnd;
    Vec2 end = to->worldRect().center();
    if (const UBuilding* building = buildingOn(to)) {
      putOverMiddle(*building, *handnode);
      end = handnode->worldPosition().xy() - Vec2{0, under};
    }
    handnode->setWorldPosition(Vec3{start});
    itemIcon->object().setActive(false);
    co_await ::seconds(0.5f);
    itemIcon->object().setActive(bool(itemIcon->sprite));
    co_await ::seconds(0.5f);
    co_await Tween::moveWorld(handnode, Vec3{end}, 1.5f).ease(Ease::Linear);
    itemIcon->object().setActive(false);
    co_await ::seconds(0.5f);
  }
}

void Guide::showGuidePlant() {
  HOTFIX(this);
  guidePlant->setActive(true);
}

void Guide::CloseGuidePlant() {
  HOTFIX(this);
  guidePlant->setActive(false);
}
