// The route service: the agreement and the notices, and the way to the game connection.
#include <nlohmann/json.hpp>

#include "accounts.h"
#include "calendar.h"
#include "server.h"

using nlohmann::json;

namespace {

constexpr const char* agreementText = R"(欢迎来到《雾岭传说》！

在进入小镇之前，请您仔细阅读本协议。点击“同意”，即表示您已阅读并接受以下全部内容。

一、账号
您可以用手机号注册账号，也可以使用微信或渠道账号登录。请妥善保管您的密码和验证码，任何工作人员都不会向您索要。

二、实名认证与防沉迷
根据国家规定，所有用户都需要使用真实有效的身份信息完成实名认证。未成年人的游戏时间和充值金额将受到限制。

三、小镇里的物品
金币、宝石、建筑和货物只能在游戏内使用，不能兑换为现金，也不能私下交易。

四、文明相处
请使用友善的小镇名称和聊天用语，不使用外挂或其他破坏公平的工具。违反约定的账号可能被暂停使用。

五、个人信息
我们只收集提供服务所必需的信息，并采用加密方式保存。未经您的同意，我们不会把它们交给他人。

六、协议的更新
协议更新后，您会在下次登录时看到新的内容。如果您不同意，可以停止使用本游戏。

祝您在小镇生活愉快！)";

// "%s" is the season.
constexpr const char* noticeText = R"(亲爱的镇长：

%s开始啦！

· 农田和养殖场的收成，乡亲们都等着要
· 快递、港口和高铁站每天都有新的订单
· 小镇的公告里，有一份礼物等你来领

快回小镇看看，乡亲们都在等你！)";

std::string inSeason(std::string text, int64_t time) {
  constexpr const char* seasons[] = {"暖冬季", "春耕季", "盛夏季", "秋收季"};
  if (const size_t mark = text.find("%s"); mark != text.npos) text.replace(mark, 2, seasons[seasonOf(time)]);
  return text;
}

const char* explain(int refusal) {
  switch (refusal) {
    case 151:
      return "登录已过期，请重新登录";
    case 152:
      return "账号不存在，请重新登录";
    case 153:
      return "该账号已被暂停使用";
    case 154:
      return "该账号正在注销，暂时不能登录";
    default:
      return "当前时段不能进入游戏，请稍后再来";
  }
}

json refuse(int state) {
  return {{"state", std::to_string(state)}, {"tip", explain(state)}};
}

json enter(Server& server, const std::string& token) {
  const Route& route = server.of<Route>();
  if (route.refusal) return refuse(route.refusal);
  Account* account = server.of<Accounts>().with(&Account::token, token);
  if (!account) return refuse(151);
  if (account->age < 0) return {{"state", "1"}, {"tip", "请先完成实名认证"}, {"age", "-1"}};
  account->gameToken = Accounts::newToken();
  return {{"state", "0"},
          {"tip", ""},
          {"ip", "127.0.0.1"},
          {"port", std::to_string(route.gamePort)},
          {"token", account->gameToken},
          {"age", std::to_string(account->age)}};
}

const bool agreement =
    Server::web("/velmora/route/agreement", [](Server& server, const WebRequest&) -> WebAnswer {
      const Route& route = server.of<Route>();
      return {json{{"version", route.agreementVersion}, {"content", route.agreement}}.dump()};
    });

const bool notices =
    Server::web("/velmora/route/listNotice", [](Server& server, const WebRequest&) -> WebAnswer {
      json list = json::array();
      for (const Route::Notice& notice : server.of<Route>().notices)
        list.push_back(
            {{"t", inSeason(notice.title, server.millis())}, {"c", inSeason(notice.text, server.millis())}});
      return {list.dump()};
    });

const bool login = Server::web(
    "/velmora/route/login/orlith/token", [](Server& server, const WebRequest& request) -> WebAnswer {
      const json body = json::parse(request.body, nullptr, false);
      const auto token = body.find("token");
      return {
          enter(server, token != body.end() && token->is_string() ? token->get<std::string>() : "").dump()};
    });

}  // namespace

Route::Route() : agreement(agreementText), notices{{"%s开始啦", noticeText}} {}
