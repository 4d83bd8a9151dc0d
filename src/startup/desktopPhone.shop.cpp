// The makers' shop in WeChat, whose pages the local server has, and the channel's till. Who is led to the
// shop's login has an account there from then on.
#include "engine/desktopPhone.h"

#include <nlohmann/json.hpp>

#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "engine/http.h"
#include "startup/desktop.h"

using nlohmann::json;
using Tarn::CommonVariable;

namespace {

const DesktopPhone::Choice toGame{"返回游戏", nullptr};

// A page is what the shop says and what can be done there, which leads to the next one.
void show(const std::string& page) {
  const size_t services = CommonVariable::shopHttpBase.find("/orlith/");
  const HttpRequest request(CommonVariable::shopHttpBase.substr(0, services) + "/mall/page", "POST",
                            {{"Authorization", Tarn::UserData::AccountToken}}, page);
  DesktopPhone::askService("栖禾云商正在加载……", request, toGame, [](const json& answer) {
    std::vector<DesktopPhone::Choice> choices;
    for (const json& choice : answer.value("choices", json::array()))
      choices.push_back({choice["text"], [next = choice["page"].get<std::string>()] { show(next); }});
    choices.push_back(toGame);
    DesktopPhone::ask(answer.value("text", "这里是栖禾云商。"), choices);
  });
}

void logIn(const std::string& account) {
  const HttpRequest request(str(CommonVariable::sdkHttpBase, "/shop/login?account=", account));
  DesktopPhone::askService("正在登录栖禾云商……", request, toGame,
                           [](const json&) { DesktopPhone::ask("你已经登录栖禾云商。", {toGame}); });
}

Value callMini(const Phone::Texts& call) {
  const std::string& page = call.at(3);
  const std::string login = "pages/login/", account = "orlAccountId=";
  if (page.starts_with(login))
    logIn(page.substr(page.find(account) + account.size()));
  else
    show(page);
  return {std::string("success")};
}

// Tells the game's payment service what the player pays, and takes nothing that it refuses.
Value pay(const Phone::Texts& call) {
  const auto order = json::parse(call.at(0));
  const auto back = [] { Phone::answer("LoadGD", "onPayBack", "{}"); };
  const auto paid = [order, back] {
    const json notice{{"orderId", order["orderId"]}, {"amount", order["amount"]}, {"extra", order["extra"]}};
    DesktopPhone::askService("正在支付……", HttpRequest(order["backUrl"], "POST", {}, notice.dump()),
                             {"返回游戏", back}, [back](const json& answer) {
                               if (!answer.contains("refused")) return back();
                               DesktopPhone::ask(answer["refused"], {{"返回游戏", back}});
                             });
  };
  DesktopPhone::ask(
      str("支付 ", order["amount"].get<double>(), " 元购买“", order["name"].get<std::string>(), "”？"),
      {{"支付", paid}, {"取消", back}});
  return {true};
}

}  // namespace

void Desktop::openShop() {
  DesktopPhone::on("requestCallMini", &callMini);
  DesktopPhone::on("requestPay", &pay);
}
