/*
 * Photographs a part of the screen and stores it, or hands it on for sharing. Capture() and Save()
 * pass their storing step to CallAndroid(), which queues it until onPermission() brings the
 * answer; CaptureOnly() writes no file and asks nothing. The queue is shared by all calls, so one
 * answer serves every step that is waiting.
 */
#include "startup/ScreenCapture.h"

#include <utility>

#include "core/OrlDebug.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/bridge.h"
#include "engine/capture.h"
#include "engine/files.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "engine/texture.h"
#include "social/ShareManager.h"
#include "toast/ToastManager.h"

MEMBERS(ScreenCapture, Component, instance, Capture, CaptureOnly, Save, CallAndroid, onPermission)

namespace {

std::vector<std::function<void(bool)>> awaiting;  // the player's answer

// A title or a code may hold anything and be of any length; a file's name may not. What tells it from others
// stands at its end.
std::string fileName(std::string name) {
  constexpr size_t most = 200;  // bytes
  if (name.size() > most) {
    // For 203 bytes the cut begins at byte 3. It then moves on past UTF-8 continuation bytes, so
    // the name never starts in the middle of a character.
    size_t start = name.size() - most;
    while ((name[start] & 0xC0) == 0x80) ++start;  // within a character
    name.erase(0, start);
  }
  // The cast to uint8_t matters: where char is signed, the bytes of Chinese characters are
  // negative and would all count as control characters.
  for (char& c : name)
    if (c == '/' || c == '\\' || uint8_t(c) < ' ' || c == 127) c = '_';
  return "雾岭传说_" + name + ".png";
}

std::string pathOf(const std::string& name) {
  return (pictureFolder() / fileName(name)).string();
}

void toast(const std::string& text) {
  if (ToastManager::Instance) ToastManager::Instance->CreatToast(text, nullptr, 0, true);
}

}  // namespace

ScreenCapture& ScreenCapture::instance() {
  static Ref<ScreenCapture> only;
  if (!only) only = Scene::keptRoot().addChild("ScreenCapture").add<ScreenCapture>();
  return *only;
}

Routine ScreenCapture::Capture(Rect rect, std::string fileName, Action precall, Action callback) {
  HOTFIX_ROUTINE(this, rect, fileName, precall, callback);
  if (precall) precall();
  // Whatever precall has hidden is still in the picture until a frame has been drawn without it.
  co_await endOfFrame();
  const auto picture = captureScreen(rect);
  CallAndroid([=](bool granted) {
    // Nothing is written without permission. The callback runs whether or not saving worked; only
    // the toast depends on it.
    const bool saved = granted && picture->save(pathOf(fileName));
    if (callback) callback();
    if (!saved) return;
    const auto tip = TipJsonData::getItemData(Tip::saved);
    toast((tip ? std::string(tip->F_des) : "") + utils::StringCutByBytes(fileName, 8));
  });
}

Routine ScreenCapture::CaptureOnly(Rect rect, Ref<Image> shareIcon, Action precall, Action callback) {
  HOTFIX_ROUTINE(this, rect, shareIcon, precall, callback);
  if (precall) precall();
  co_await endOfFrame();
  const auto picture = captureScreen(rect);
  if (ShareManager::GetTexture) guarded([&] { ShareManager::GetTexture(picture); });
  auto shown = std::make_shared<SpriteData>();
  shown->texture = picture;
  shown->size = picture->size();
  shown->area = {0, 0, shown->size.x, shown->size.y};
  shown->pivot = {0, 0};
  if (shareIcon) shareIcon->sprite = Sprite(std::move(shown));
  if (callback) callback();
}

std::string ScreenCapture::Save(std::string fileName, Shared<Texture> texture, Action callback, bool toTip) {
  HOTFIX_VALUE(fileName, texture, callback, toTip);
  // Worked out before the permission is known, because the caller gets the path at once and the
  // same path is used for saving.
  const std::string path = pathOf(fileName);
  CallAndroid([=](bool granted) {
    const bool saved = granted && texture->save(path);
    if (callback) callback();
    if (saved && toTip) toast("已保存图片到 相册");
  });
  return path;
}

// The phone answers at once where it knows, else through onPermission().
void ScreenCapture::CallAndroid(std::function<void(bool)> callback) {
  HOTFIX(callback);
  awaiting.push_back(std::move(callback));
  try {
    const Value known = Phone::current().call("com.Orlith.Velmora.OrlAndroidFrame", "requestPermission",
                                              {"android.permission.WRITE_EXTERNAL_STORAGE"});
    // Any other answer leaves the callback in the queue, to be run by a later onPermission().
    if (known.truth()) onPermission(true);
  } catch (const std::exception& problem) {
    OrlDebug::LogException(problem);
    onPermission(false);
  }
}

void ScreenCapture::onPermission(bool granted) {
  HOTFIX(granted);
  // The queue is emptied before the callbacks run, so one that asks again joins a new queue
  // instead of changing the one being walked through.
  for (const auto& callback : std::exchange(awaiting, {})) guarded([&] { callback(granted); });
}
