/*
 * Takes answers from any thread and hands them to the components they name, in the input phase of
 * the loop. Phone::answer only queues them; the input step empties the queue, and deliver() finds
 * the object and calls its matching methods. The current Phone is kept here as well, a
 * DesktopPhone unless use() has set another.
 */
#include "engine/bridge.h"

#include <mutex>

#include "engine/desktopPhone.h"
#include "engine/loop.h"
#include "engine/scene.h"

namespace {

struct Answer {
  std::string object, method, text;
};

struct Mail {
  std::mutex lock;  // of the answers
  std::vector<Answer> answers;
};
// Never freed, so a thread that answers while the program ends still finds the lock.
Mail& mail() {
  static Mail& only = *new Mail;
  return only;
}

void deliver(const Answer& answer) {
  SceneObject* object = Scene::find(answer.object);
  if (!object) return Log::warning("the phone answers ", answer.object, ", which isn't there");
  std::vector<Binding> takers;
  for (const auto& component : object->components())
    if (const Member* method = component->type().find(answer.method); method && !method->type)
      takers.push_back({*component, method, {}});
  if (takers.empty()) Log::warning("the phone's answer ", answer.method, " finds no taker");
  for (const Binding& taker : takers) guarded([&] { taker.call({toValue(answer.text)}); });
}

const bool delivering = Loop::at(Phase::Input, [] {
  std::vector<Answer> now;
  {
    // Held for the swap alone: a taker that calls Phone::answer would otherwise lock the same
    // mutex twice.
    std::lock_guard hold(mail().lock);
    now.swap(mail().answers);
  }
  for (const Answer& answer : now) deliver(answer);
});

std::unique_ptr<Phone>& phone() {
  static std::unique_ptr<Phone> one;
  return one;
}

}  // namespace

Phone& Phone::current() {
  if (!phone()) phone() = std::make_unique<DesktopPhone>();
  return *phone();
}

void Phone::use(std::unique_ptr<Phone> other) {
  phone() = std::move(other);
}

void Phone::answer(const std::string& object, const std::string& method, const std::string& text) {
  std::lock_guard hold(mail().lock);
  mail().answers.push_back({object, method, text});
}
