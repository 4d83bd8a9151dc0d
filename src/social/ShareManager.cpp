#include "social/ShareManager.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "engine/bridge.h"
#include "engine/files.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/stage.h"
#include "engine/texture.h"
#include "engine/time.h"
#include "game/Task.pb.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "net/ClientSocket.h"
#include "net/NetManager.h"
#include "net/send.h"
#include "social/longDate.h"
#include "startup/EventManager.h"
#include "startup/ScreenCapture.h"
#include "toast/ToastManager.h"
#include "ui/ExtendButton.h"

MEMBERS(ShareManager, BaseWindow, instance, Shareing, moveFromSlider, cameraSlider, CloseShare, showShare,
        returnPhotoNode, changeCamera, addcameraSize, lesscameraSize, OnclickScreenCapture, save,
        onClickToShare, saveTemp, waitToShare, shareDirectory, shareIcon, photoNode, shareNode, PhotoAfter,
        PhotoOver, add, dec, maxSize, minSize, refresh, currentPath, toShareCheckTimes, setTexture, texture,
        GetTexture)
MEMBERS(ShareSlider, Component, OnEndDrag)

Ref<ShareManager> ShareManager::instance;

namespace {

Path folder() {
  return dataFolder() / "Pictures";
}

std::string stamp() {
  std::string now = longDateTime(Clock::localMillis());
  std::erase_if(now, [](char c) { return c == '.' || c == ':'; });
  return now;
}

void showMenu(bool on) {
  if (MainButtonUi::_instance) MainButtonUi::_instance->menuGroup->setActive(on);
}

}  // namespace

void ShareManager::created() {
  instance = this;
}

// --- Opening and closing ---

void ShareManager::appears() {
  showShare();
  Shareing = true;
  moveFromSlider = false;
  if (CameraManager::instance) CameraManager::instance->fromUIArea = true;
}

bool ShareManager::closes() {
  showMenu(true);
  return true;
}

void ShareManager::closed() {
  showMenu(true);
  Shareing = false;
  if (CameraManager::instance) CameraManager::instance->fromUIArea = false;
}

void ShareManager::CloseShare() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseShare();
}

void ShareManager::showShare() {
  HOTFIX(this);
  returnPhotoNode();
  showMenu(false);
  const Ref<CameraManager> town = CameraManager::instance;
  if (!town) return;
  if (maxSize < 0) wireButtons();
  maxSize = town->MaxZoom() - town->ClampZoom();
  minSize = town->MinZoom() + town->ClampZoom();
  showZoom();
}

void ShareManager::showZoom() {
  const Ref<CameraManager> town = CameraManager::instance;
  if (town) cameraSlider->setValue((town->MainCamera->halfHeight - minSize) / (maxSize - minSize));
}

// Fingers and the wheel zoom, too.
void ShareManager::frame(float) {
  if (Shareing && !moveFromSlider) showZoom();
}

void ShareManager::wireButtons() {
  const struct {
    ExtendButton& button;
    void (ShareManager::*zoom)();
  } buttons[] = {{*add, &ShareManager::addcameraSize}, {*dec, &ShareManager::lesscameraSize}};
  for (const auto& [button, zoom] : buttons) {
    const auto letGo = mine([this] { moveFromSlider = false; });
    button.click.add({this, zoom});
    button.click.add(letGo);
    button.onLongPress.add({this, zoom});
    button.onPressCancel.add(letGo);
  }
}

void ShareManager::returnPhotoNode() {
  HOTFIX(this);
  photoNode->setActive(true);
  PhotoAfter->setActive(true);
  PhotoOver->setActive(false);
  shareNode->setActive(false);
}

// --- Framing ---

void ShareManager::changeCamera() {
  HOTFIX(this);
  moveFromSlider = true;
  if (CameraManager::instance)
    CameraManager::instance->MainCamera->halfHeight = std::lerp(minSize, maxSize, cameraSlider->value());
}

void ShareManager::addcameraSize() {
  HOTFIX(this);
  constexpr float step = 0.1f;
  const Ref<CameraManager> town = CameraManager::instance;
  moveFromSlider = true;
  if (town && town->MainCamera->halfHeight < maxSize - step) town->UpdateSceneZoom(-step);
}

void ShareManager::lesscameraSize() {
  HOTFIX(this);
  constexpr float step = 0.1f;
  const Ref<CameraManager> town = CameraManager::instance;
  moveFromSlider = true;
  if (town && town->MainCamera->halfHeight > minSize + step) town->UpdateSceneZoom(step);
}

void ShareSlider::OnEndDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  if (ShareManager::instance) ShareManager::instance->moveFromSlider = false;
}

void ShareSlider::OnPointerUp(const PointerEvent& event) {
  OnEndDrag(event);
}

// --- The photo ---

void ShareManager::OnclickScreenCapture() {
  HOTFIX(this);
  GetTexture = mine([this](Shared<Texture> photo) { setTexture(std::move(photo)); });
  ScreenCapture::instance().CaptureOnly({0, 0, Screen::size().x, Screen::size().y}, shareIcon, mine([this] {
                                          PhotoAfter->setActive(false);
                                          PhotoOver->setActive(true);
                                        }),
                                        mine([this] {
                                          photoNode->setActive(false);
                                          shareNode->setActive(true);
                                        }));
  refresh = true;
}

void ShareManager::setTexture(Shared<Texture> texture) {
  HOTFIX(this, texture);
  this->texture = std::move(texture);
}

void ShareManager::save() {
  HOTFIX(this);
  if (texture) ScreenCapture::Save(shareDirectory + stamp(), texture, nullptr, true);
}

// Those that were shared before have arrived by now.
std::string ShareManager::saveTemp() {
  HOTFIX_VALUE(this);
  if (std::filesystem::exists(folder()))
    for (const auto& old : std::filesystem::directory_iterator(folder()))
      if (old.path().filename().string().starts_with("dwtemp_")) std::filesystem::remove(old.path());
  const std::string name = "dwtemp_" + stamp();
  const Path file = folder() / (name + ".png");
  if (!shareIcon->sprite || !shareIcon->sprite->texture->save(file))
    throw std::runtime_error("the photo can't be written to " + file.string());
  return name;
}

void ShareManager::onClickToShare(int sceneId) {
  HOTFIX(this, sceneId);
  constexpr int tries = 10;
  if (refresh) currentPath = saveTemp();
  refresh = false;
  const std::string file = currentPath + ".png";
  const Value leaves = Phone::current().call("com.Orlith.Velmora.OrlAndroidFrame", "callToShare",
                                             {"", "", file, (folder() / file).string(), str(sceneId)});
  if (!leaves.truth()) return;
  EventManager::SetShareBack(mine([this] {
    toShareCheckTimes = tries;
    waitToShare();
  }));
}

// The connection may have been lost while the player was away.
void ShareManager::waitToShare() {
  HOTFIX(this);
  constexpr float pause = 2;
  const auto socket = Net::Connection::socket();
  const bool told = socket && socket->checkNetState() && Net::send(TaskShareReq());
  if (!told && toShareCheckTimes-- > 0) return later(pause, &ShareManager::waitToShare);
  if (told) ToastManager::tip("分享成功");
  EventManager::ShareOver();
}
