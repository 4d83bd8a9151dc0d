/*
 * Polls a local server for text messages to the number that waits for a code, and shows them on
 * the desktop's phone. Nothing is sent until an address is set. One request is under way at a
 * time, and its answer is shown before the next one goes out.
 */
#include "startup/desktop.h"

#include <nlohmann/json.hpp>

#include "engine/desktopPhone.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/time.h"
#include "startup/Login.h"

namespace {

constexpr double pause = 1;  // seconds between two looks

std::string address;  // empty without a local server
HttpCall looking;
bool asked = false;
double next = 0;

void show(const HttpAnswer& answer) {
  const auto texts = nlohmann::json::parse(answer.body, nullptr, false);
  if (!answer.ok() || !texts.is_array()) return;
  for (const auto& text : texts) DesktopPhone::ask(text.get<std::string>(), {{"知道了", nullptr}});
}

const bool receiving = Loop::at(Phase::Frame, [] {
  if (asked && !looking.over()) return;
  // The flag falls before the answer is shown, so each answer is shown once.
  if (std::exchange(asked, false)) show(looking.result());
  const std::string phone = Login::instance ? Login::instance->awaitsCodeAt() : "";
  if (address.empty() || phone.empty() || Time::now < next) return;
  next = Time::now + pause;
  looking = Http::send(HttpRequest(address + "/phone/messages?phone=" + phone));
  asked = true;
});

}  // namespace

void Desktop::receiveMessagesFrom(const std::string& server) {
  address = server;
}
