#include "engine/desktopPhone.h"

#include <deque>
#include <map>
#include <stdexcept>

#include "engine/device.h"
#include "engine/loop.h"
#include "engine/phonePanel.h"

namespace {

std::map<std::string, DesktopPhone::Method>& methods() {
  static std::map<std::string, DesktopPhone::Method> all;
  return all;
}

struct Question {
  std::string text;
  std::vector<DesktopPhone::Choice> choices;

  Phone::Texts names() const {
    Phone::Texts all;
    for (const auto& choice : choices) all.push_back(choice.text);
    return all;
  }
};

std::deque<Question> questions;  // the first one is put to the player
bool asked = false;
Ref<PhonePanel> panel;
DesktopPhone::Chooser chooser;  // in the player's place

void choose(size_t index) {
  const Question answered = std::move(questions.front());
  questions.pop_front();
  asked = false;
  if (panel) panel->close();
  Device::setFocused(true);
  if (const auto& choice = answered.choices.at(index); choice.chosen) choice.chosen();
}

const bool asking = Loop::at(Phase::Input, [] {
  if (questions.empty()) return;
  const Question& question = questions.front();
  if (asked && chooser) return choose(chooser(question.text, question.names()));
  if (std::exchange(asked, true)) return;
  Device::setFocused(false);
  if (!chooser) panel = PhonePanel::open(question.text, question.names(), &choose);
});

}  // namespace

bool DesktopPhone::on(const std::string& method, Method run) {
  methods()[method] = std::move(run);
  return true;
}

Value DesktopPhone::call(const std::string& className, const std::string& method, const Texts& arguments) {
  const auto found = methods().find(method);
  if (found == methods().end()) throw std::invalid_argument(str("the phone has no ", className, ".", method));
  return found->second(arguments);
}

void DesktopPhone::ask(const std::string& question, std::vector<Choice> choices) {
  questions.push_back({question, std::move(choices)});
}

void DesktopPhone::chooseBy(Chooser other) {
  chooser = std::move(other);
}
