#include "engine/desktopPhone.h"

#include <deque>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/device.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/phonePanel.h"
#include "engine/time.h"

using nlohmann::json;

namespace {

std::map<std::string, DesktopPhone::Method>& methods() {
  static std::map<std::string, DesktopPhone::Method> all;
  return all;
}

struct Question {
  std::string text;
  std::vector<DesktopPhone::Choice> choices;
  HttpCall service = {};                // answers, unless the player leaves before
  std::function<void()> answered = {};  // none where only the player is asked
  double began = Time::now;

  Phone::Texts names() const {
    Phone::Texts all;
    for (const auto& choice : choices) all.push_back(choice.text);
    return all;
  }
  // What comes at once needs no word.
  bool shows() const {
    constexpr double atOnce = 0.3;  // seconds
    return !answered || Time::now - began >= atOnce;
  }
};

std::deque<Question> questions;  // the first one is put to the player
bool asked = false;
Ref<PhonePanel> panel;
DesktopPhone::Chooser chooser;  // in the player's place

void end(std::function<void()> next) {
  questions.pop_front();
  asked = false;
  if (panel) panel->close();
  if (next) guarded(next);
  if (questions.empty()) Device::setCovered(false);
}

void choose(size_t index) {
  end(questions.front().choices.at(index).chosen);
}

const bool asking = Loop::at(Phase::Input, [] {
  if (questions.empty()) return;
  const Question& question = questions.front();
  if (question.answered && question.service.over()) return end(question.answered);
  if (asked && chooser && !question.answered) return choose(chooser(question.text, question.names()));
  if (!panel && !chooser) panel = PhonePanel::open(question.text, question.names(), &choose);
  if (panel) panel->setShown(question.shows());
  if (question.shows() && !std::exchange(asked, true)) Device::setCovered(true);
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

void DesktopPhone::askService(const std::string& awaited, const HttpRequest& request, const Choice& leave,
                              const Answered& answered) {
  constexpr double patience = 15;  // seconds
  HttpRequest patient = request;
  patient.timeout = patience;
  const HttpCall service = Http::send(std::move(patient));
  const auto hear = [=] {
    const json answer = json::parse(service.result().body, nullptr, false);
    if (service.result().ok() && !answer.is_discarded()) return answered(answer);
    const auto again = [=] { askService(awaited, request, leave, answered); };
    ask("没有收到回应，请检查网络后再试。", {{"再试一次", again}, leave});
  };
  questions.push_back({awaited, {leave}, service, hear});
}

void DesktopPhone::chooseBy(Chooser other) {
  chooser = std::move(other);
}
