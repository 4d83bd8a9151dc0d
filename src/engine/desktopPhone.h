#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>

#include "engine/bridge.h"

struct HttpRequest;

// Stands in for the phone on a desktop. A feature files the methods that it calls, from a static initialiser:
//
//   const bool paying = DesktopPhone::on("requestPay", [](const Phone::Texts& order) -> Value {
//     DesktopPhone::ask("支付 " + order[0], {{"支付", [] { Phone::answer("LoadGD", "onPayBack", "{}"); }},
//                                            {"取消", nullptr}});
//     return {true};
//   });
class DesktopPhone : public Phone {
 public:
  using Method = std::function<Value(const Texts& arguments)>;
  static bool on(const std::string& method, Method run);
  Value call(const std::string& className, const std::string& method, const Texts& arguments) override;

  // Lays a panel over the game until the player has chosen. Of several questions each waits for its turn,
  // also what `chosen` asks; after the last one the game has the focus back.
  struct Choice {
    std::string text;
    std::function<void()> chosen;
  };
  static void ask(const std::string& question, std::vector<Choice> choices);

  // Asks a service for its JSON text while the game goes on under the panel, which says what is awaited. Who
  // gets no answer can try again; who leaves isn't told of any.
  using Answered = std::function<void(const nlohmann::json& answer)>;
  static void askService(const std::string& awaited, const HttpRequest& request, const Choice& leave,
                         const Answered& answered);

  // For tests: answers in the player's place with the number of the choice, one frame after the question.
  // Waits for services.
  using Chooser = std::function<size_t(const std::string& question, const Texts& choices)>;
  static void chooseBy(Chooser chooser);
};
