// The makers' shop in WeChat, as far as the desktop's phone has it: a page that says its name. Who is led to
// its login has a shop there from then on, which the local account service is told.
#include <nlohmann/json.hpp>

#include "core/CommonVariable.h"
#include "engine/desktopPhone.h"
#include "engine/http.h"

namespace {

const bool shop = DesktopPhone::on("requestCallMini", [](const Phone::Texts& call) -> Value {
  const std::string& page = call.at(3);
  const std::string account = "orlAccountId=";
  const size_t login = page.find(account);
  if (login != page.npos)
    Http::send(HttpRequest(str(Tarn::CommonVariable::sdkHttpBase,
                               "/shop/login?account=", page.substr(login + account.size()))))
        .wait();
  DesktopPhone::ask(login == page.npos ? "这里是栖禾云商。" : "你已经登录栖禾云商。",
                    {{"返回游戏", nullptr}});
  return {std::string("success")};
});

// The channel's till. It tells the game's payment service what it has received.
const bool till = DesktopPhone::on("requestPay", [](const Phone::Texts& call) -> Value {
  const auto order = nlohmann::json::parse(call.at(0));
  const auto back = [] { Phone::answer("LoadGD", "onPayBack", "{}"); };
  const auto pay = [order, back] {
    const nlohmann::json notice{
        {"orderId", order["orderId"]}, {"amount", order["amount"]}, {"extra", order["extra"]}};
    Http::send(HttpRequest(order["backUrl"], "POST", {}, notice.dump())).wait();
    back();
  };
  DesktopPhone::ask(
      str("支付 ", order["amount"].get<double>(), " 元购买“", order["name"].get<std::string>(), "”？"),
      {{"支付", pay}, {"取消", back}});
  return {true};
});

}  // namespace
