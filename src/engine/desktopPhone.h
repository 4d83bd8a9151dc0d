#pragma once

#include <functional>

#include "engine/bridge.h"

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

  // Lays a panel over the game, which loses the focus until the player has chosen. Then it has the focus
  // back, and `chosen` runs. Of several questions each waits for its turn.
  struct Choice {
    std::string text;
    std::function<void()> chosen;
  };
  static void ask(const std::string& question, std::vector<Choice> choices);

  // For tests: answers in the player's place with the number of the choice, one frame after the question.
  using Chooser = std::function<size_t(const std::string& question, const Texts& choices)>;
  static void chooseBy(Chooser chooser);
};
