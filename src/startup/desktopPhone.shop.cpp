// The makers' shop in WeChat, whose pages the local server has, and the channel's till. Who is led to the
// shop's login has an account there from then on.
#include "engine/desktopPhone.h"

#include <nlohmann/json.hpp>

#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "engine/http.h"
#include "net/HttpUtil.h"
#include "startup/desktop.h"

using nlohmann::json;
using Tarn::CommonVariable;

namespace {

// A page is what the shop says and what can be done there, which leads to the next one.
void show(const std::string& page) {
  const size_t services = CommonVariable::shopHttpBase.find("/orlith/");
  HttpCall call = Http::send(HttpRequest(CommonVariable::shopHttpBase.substr(0, services) + "/mall/page",
                                         "POST", {{"Authorization", Tarn::UserData::AccountToken}}, page));
  call.wait();
  const json answer = call.result().ok() ? json::parse(call.result().body) : json::object();
  std::vector<DesktopPhone::Choice> choices;
  for (const json& choice : answer.value("choices", json::array()))
    choices.push_back({choice["text"], [next = choice["page"].get<std::string>()] { show(next); }});
  choices.push_back({"返回游戏", nullptr});
  DesktopPhone::ask(answer.value("text", "这里是栖禾云商。"), choices);
}

Value callMini(const Phone::Texts& call) {
  const std::string& page = call.at(3);
  const std::string login = "pages/login/", account = "orlAccountId=";
  if (page.starts_with(login)) {
    Http::send(HttpRequest(str(CommonVariable::sdkHttpBase,
                               "/shop/login?account=", page.substr(page.find(account) + account.size()))))
        .wait();
    DesktopPhone::ask("你已经登录栖禾云商。", {{"返回游戏", nullptr}});
  } else {
    show(page);
  }
  return {std::string("success")};
}

// Tells the game's payment service what it has received.
Value pay(const Phone::Texts& call) {
  const auto order = json::parse(call.at(0));
  const auto back = [] { Phone::answer("LoadGD", "onPayBack", "{}"); };
  const auto paid = [order, back] {
    const json notice{{"orderId", order["orderId"]}, {"amount", order["amount"]}, {"extra", order["extra"]}};
    Net::HttpUtil::PostRequest(
        order["backUrl"], notice.dump(), {}, [back](const auto&) { back(); }, "");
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
