#include "tests/support/play.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/app.h"
#include "engine/audio.h"
#include "engine/camera.h"
#include "engine/capture.h"
#include "engine/catalogue.h"
#include "engine/inputField.h"
#include "engine/keyboard.h"
#include "engine/loop.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/sleepers.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "engine/time.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "server/guide.h"
#include "startup/desktop.h"
#include "startup/servers.h"
#include "toast/ToastManager.h"

Play::Play()
    : server({.content = programFolder() / "content"}),
      usualDelay(std::getenv("DELAY") ? std::strtod(std::getenv("DELAY"), nullptr) : 0),
      subscription(Log::subscribe(Log::On::WritingThread, [this](const LogEntry& entry) {
        if (onMainThread()) return hearThreads(), log.push_back(entry.text);
        std::lock_guard hold(logging);
        fromThreads.push_back(entry.text);
      })) {
  server.of<Newcomers>().guided = false;  // the guide's own tests meet it
  Clock::drive(1'790'000'000'000);
  Screen::resize({1920, 1080});
  Catalogue::openPackage();
  Servers::use(server.address());
  Desktop::openShop();
  server.setDelay(usualDelay);
}

Play::~Play() {
  Scene::reset();
  subscription = nullptr;
}

void Play::hearThreads() {
  std::lock_guard hold(logging);
  std::ranges::move(std::exchange(fromThreads, {}), std::back_inserter(log));
}

void Play::frames(float seconds) {
  float patience = seconds > step ? 5 * float(usualDelay) : 0;
  for (; seconds > step / 2; pass(step)) (patience > 0 && waits() ? patience : seconds) -= step;
}

// A test that has made the line slow by itself means what it says.
bool Play::waits() const {
  return server.delay() == usualDelay && Clock::holds();
}

void Play::pass(float seconds) {
  for (float left = seconds; left > step / 2; left -= step) {
    Clock::advance(step);
    settle();
    Loop::frame(step);
    settle();
    hearThreads();
    readToasts();
  }
}

void Play::readToasts() {
  if (!ToastManager::Instance) return;
  for (const Text* line : ToastManager::Instance->object().inChildren<Text>()) told.insert(line->text());
}

// Not for ever: what has been cut off on its way never arrives.
void Play::settle() {
  using namespace std::chrono_literals;
  using std::chrono::steady_clock;
  {
    const std::lock_guard done(server.lock());
  }  // the test may read what the server has done
  const auto end = steady_clock::now() + 10s;
  while (steady_clock::now() < end) {
    const auto net = Net::NetManager::instance;
    const auto socket = Net::Connection::socket();
    const bool quiet =
        !socket || !socket->isConnected() || server.game().settled(socket->sentBytes, socket->handledBytes);
    if (quiet && !(net && net->dialling()) && Tarn::MsgManager::settled()) return;
    std::this_thread::sleep_for(50us);
  }
  Log::warning("the test has waited in vain for what is still on its way");
}

Ref<SceneObject> Play::seen(const std::string& nameOrText) {
  Ref<SceneObject> found;
  auto walk = [&](auto& self, SceneObject& object) -> void {
    // The ground has many thousand tiles, and nobody looks for one.
    if (!object.activeInScene() || object.name == "Terrain") return;
    const Text* text = object.get<Text>();
    if (object.name == nameOrText || (text && text->text() == nameOrText)) found = object;
    for (int i = 0; i < object.childCount(); ++i) self(self, object.child(i));
  };
  for (SceneObject* root : Scene::roots()) walk(walk, *root);
  return found;
}

std::vector<std::string> Play::sounds() {
  std::vector<std::string> clips;
  for (SceneObject* root : Scene::roots())
    for (const AudioSource* source : root->inChildren<AudioSource>())
      if (source->playing()) clips.push_back(source->clip->name);
  return clips;
}

void Play::click(const std::string& nameOrText) {
  const Ref<SceneObject> target = seen(nameOrText);
  ASSERT_TRUE(target) << nameOrText << " can't be seen";
  click(target);
}

void Play::click(const Ref<SceneObject>& target) {
  const auto place = [&] { return target ? middleOf(*target) : Vec2{}; };
  Vec2 at = place();
  for (float waited = 0; waited < 1; waited += step) {  // windows that are still opening
    frames();
    const Vec2 before = std::exchange(at, place());
    if (before == at) break;
  }
  ASSERT_TRUE(target) << "it has gone";
  if (tapAt(at)) return;
  frames(0.6f);  // it had just come; nothing happens, and players tap again
  tapAt(place());
}

void Play::tapOn(Vec2 place, int times, float rhythm) {
  for (; times; --times, pass(rhythm - 2 * step)) tapAt(place);
}

Vec2 Play::middleOf(const SceneObject& target) {
  const Canvas* canvas = target.inParents<Canvas>();
  EXPECT_TRUE(canvas) << target.name << " stands in no canvas";
  return canvas ? canvas->toScreen(target.worldRect().center()) : Vec2{};
}

// Whether somebody has taken it.
bool Play::tapAt(Vec2 at) {
  told.clear();
  Input::touch(0, TouchPhase::Began, at);
  frames();
  const bool taken = Input::touches().empty() || !Input::touches()[0].stray;
  Input::touch(0, TouchPhase::Ended, at);
  frames();
  return taken;
}

HttpAnswer Play::fetch(HttpRequest request) {
  const HttpCall call = Http::send(std::move(request));
  EXPECT_TRUE(until([&] { return call.over(); }));
  return call.result();
}

void Play::type(const std::string& nameOrText, const std::string& text) {
  click(nameOrText);
  const Ref<SceneObject> target = seen(nameOrText);
  InputField* field = target ? target->inParents<InputField>() : nullptr;
  ASSERT_TRUE(field) << nameOrText << " takes no text";
  field->setText("");
  Keyboard::type(text);
  frames();
}

void Play::picture(const std::string& name) {
  captureScreen()->save("build/shots/" + name + ".png");
}
