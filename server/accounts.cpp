// The account service: who somebody is.
#include "accounts.h"

#include <sodium.h>

#include <nlohmann/json.hpp>

#include "guide.h"
#include "lasting.h"
#include "player.h"
#include "server.h"

using nlohmann::json;

// --- Accounts ---

LASTS(Account, id, name, passwordHash, phone, wechat, channel, verified, age, shop)
LASTS(Accounts, all, before)

Account& Accounts::add() {
  // The id is taken after the account has joined the list, so the first one gets before + 1. Ids
  // stay unique because they follow the length of the list; removing an account would make one
  // come up twice.
  Account& account = all.emplace_back();
  account.id = before + int(all.size());
  return account;
}

// Looks through the accounts for the first whose given field has this value. Many accounts leave
// phone, wechat, channel or token empty, so an empty value finds nobody instead of the first
// account without one. The result may be null.
Account* Accounts::with(std::string Account::* field, const std::string& value) {
  if (value.empty()) return nullptr;
  for (Account& account : all)
    if (account.*field == value) return &account;
  return nullptr;
}

// Makes an account that can log in and play at once, without a code or an identity card. Calling
// it again with the same name updates that account instead of adding a second.
Account& Accounts::addReady(const std::string& name, const std::string& password) {
  Account* known = with(&Account::name, name);
  Account& account = known ? *known : add();
  account.name = name;
  account.passwordHash = hash(password);
  account.verified = true;
  account.age = 28;
  return account;
}

// The text holds the salt and the cost settings beside the hash, so hashing one password twice
// gives two different texts. Compare with opens, not with ==.
std::string Accounts::hash(const std::string& password) {
  constexpr size_t rounds = 2, memory = 8 << 20;  // a few milliseconds
  char text[crypto_pwhash_STRBYTES];
  if (crypto_pwhash_str(text, password.data(), password.size(), rounds, memory) != 0)
    throw std::runtime_error("no memory for the hash of a password");
  return text;
}

std::string Accounts::newToken() {
  unsigned char bytes[24];
  randombytes_buf(bytes, sizeof bytes);
  // 24 random bytes become 48 hexadecimal digits, and one more place is for the closing zero.
  char text[2 * sizeof bytes + 1];
  return sodium_bin2hex(text, sizeof text, bytes, sizeof bytes);
}

bool Messages::accept(const std::string& phone, const std::string& purpose, const std::string& code,
                      int64_t now) {
  // A code is still good exactly 300,000 milliseconds after it was sent, and not one later.
  constexpr int64_t validMillis = 5 * 60 * 1000;
  // Searches from the newest, so just the last code sent to a phone counts, whatever it was for.
  // Somebody who asks for a register code and then for a changePw code can no longer use the
  // first.
  auto last = std::find_if(codes.rbegin(), codes.rend(), [&](const Code& one) { return one.phone == phone; });
  if (last == codes.rend() || last->purpose != purpose || last->code != code ||
      now - last->sent > validMillis)
    return false;
  // A code works once. The entry stays in the list with an empty code, and an empty code is
  // refused below even though it matches; that also covers the entries made for phones without an
  // account.
  last->code.clear();
  return !code.empty();
}

// --- Requests ---

namespace {

// Thrown by a service to refuse a request; serve turns it into the state and tip of the answer. It
// is no std::exception, so it needs its own catch.
struct Refused {
  int state;
  const char* tip;
};

// What the services answer: 0, or why not.
using Work = json (*)(Server& server, const WebRequest& request, const json& body);

// Registers a service under the account path. It returns a bool so that the constants below can
// call it while the program starts.
bool serve(const std::string& path, Work work) {
  return Server::web("/orlith/account" + path,
                     [work](Server& server, const WebRequest& request) -> WebAnswer {
                       // A service returns just its own fields, which are added to the state 0 of
                       // success.
                       json answer{{"state", "0"}, {"tip", ""}};
                       try {
                         // Some services read only the query or the headers, so an empty body
                         // counts as an empty object. A body that is no JSON ends in the catch for
                         // json::exception, as does a missing or mistyped field that a service
                         // asks for. That catch has to stand before the one for std::exception,
                         // from which it derives.
                         const json body = json::parse(request.body.empty() ? "{}" : request.body);
                         server.serve([&] { answer.update(work(server, request, body)); });
                       } catch (const Refused& why) {
                         answer = {{"state", std::to_string(why.state)}, {"tip", why.tip}};
                       } catch (const json::exception&) {
                         answer = {{"state", "1"}, {"tip", "请求格式错误"}};
                       } catch (const std::exception& problem) {  // such as a full disk
                         Log::exception(problem);
                         answer = {{"state", "1"}, {"tip", "服务器无法保存，请稍后再试"}};
                       }
                       return {answer.dump()};
                     });
}

// Every login gives a new token in place of the old one, so a second device logging in ends the
// session of the first.
json welcome(Account& account) {
  account.token = Accounts::newToken();
  return {{"orlAccountId", std::to_string(account.id)},
          {"token", account.token},
          {"realname", account.verified ? "true" : "false"}};
}

// There is no WeChat and no channel behind the local server: their codes say who it is, "小麦/7f3a".
json welcomeFrom(std::string Account::* service, bool verified, Server& server, const WebRequest& request) {
  const auto code = request.query.find("code");
  // Takes what stands before the slash; without a slash the whole code is the name. A missing
  // code, or one that begins with the slash, leaves it empty and is refused.
  const std::string who = code == request.query.end() ? "" : code->second.substr(0, code->second.find('/'));
  if (who.empty()) throw Refused{21, "授权已失效，请重新登录"};
  Accounts& accounts = server.of<Accounts>();
  if (Account* known = accounts.with(service, who)) return welcome(*known);
  Account& account = accounts.add();
  account.*service = who;
  // Applies to the first visit alone: a known account has returned above and keeps its own state.
  account.verified = verified;
  if (verified) account.age = 28;
  return welcome(account);
}

std::string text(const json& body, const char* key) {
  return body.at(key).get<std::string>();
}

bool opens(const std::string& password, const Account& account) {
  return crypto_pwhash_str_verify(account.passwordHash.c_str(), password.data(), password.size()) == 0;
}

void checkPassword(const std::string& password) {
  // The size counts bytes, and 6 and 20 are both allowed. A Chinese character takes three bytes in
  // UTF-8, so two of them are enough.
  if (password.size() < 6 || password.size() > 20) throw Refused{13, "密码应为6-20位"};
}

const bool login = serve("/login/1.0/phone/uname", [](Server& server, const WebRequest&, const json& body) {
  Account* account = server.of<Accounts>().with(&Account::name, text(body, "account"));
  // An unknown name and a wrong password get the same answer. The test for null has to come first,
  // as opens needs an account.
  if (!account || !opens(text(body, "pw"), *account)) throw Refused{11, "账号或密码错误"};
  return welcome(*account);
});

const bool enrol =
    serve("/login/1.0/phone/register", [](Server& server, const WebRequest&, const json& body) {
      Accounts& accounts = server.of<Accounts>();
      const std::string name = text(body, "account"), phone = text(body, "phone");
      checkPassword(text(body, "pw"));
      if (Account* known = accounts.with(&Account::name, name)) {
        // Who hasn't heard that he was registered tries again.
        if (known->phone == phone && opens(text(body, "pw"), *known)) return welcome(*known);
        throw Refused{12, "该账号已被注册"};
      }
      if (accounts.with(&Account::phone, phone)) throw Refused{14, "该手机号已注册过账号"};
      // The code is checked last because accepting it uses it up. A name or phone that is already
      // taken is refused before that, and the player can try again with the same code.
      if (!server.of<Messages>().accept(phone, "register", text(body, "code"), server.millis()))
        throw Refused{15, "验证码错误或已过期"};
      Account& account = accounts.add();
      account.name = name;
      account.phone = phone;
      account.passwordHash = Accounts::hash(text(body, "pw"));
      return welcome(account);
    });

const bool sendCode =
    serve("/login/1.0/check/code/send", [](Server& server, const WebRequest&, const json& body) {
      const std::string phone = text(body, "phone"), purpose = text(body, "module");
      // Only a change of password needs an account. Without one an empty code is stored, which
      // accept refuses and which the inbox shows as a different message; the answer to this
      // request is the same in both cases.
      const bool known = purpose != "changePw" || server.of<Accounts>().with(&Account::phone, phone);
      // The random number is from 0 to 899,999, so the code has six digits and never starts with a
      // zero.
      const std::string code = known ? std::to_string(100000 + randombytes_uniform(900000)) : "";
      server.of<Messages>().codes.push_back({phone, purpose, code, server.millis()});
      return json::object();
    });

const bool reset =
    serve("/login/1.0/phone/pw/updatePw", [](Server& server, const WebRequest&, const json& body) {
      Account* account = server.of<Accounts>().with(&Account::phone, text(body, "phone"));
      checkPassword(text(body, "pw"));
      // Who hasn't heard that it was changed tries again.
      if (account && opens(text(body, "pw"), *account)) return json::object();
      if (!account ||
          !server.of<Messages>().accept(account->phone, "changePw", text(body, "code"), server.millis()))
        throw Refused{15, "验证码错误或已过期"};
      // Reached only after the code was accepted. The token is left alone, so a session that is
      // already open goes on.
      account->passwordHash = Accounts::hash(text(body, "pw"));
      return json::object();
    });

const bool wechat = serve("/login/1.0/wx/base", [](Server& server, const WebRequest& request, const json&) {
  return welcomeFrom(&Account::wechat, false, server, request);
});
// The channel has verified its players already.
const bool channel =
    serve("/login/1.0/tolvan/base", [](Server& server, const WebRequest& request, const json&) {
      return welcomeFrom(&Account::channel, true, server, request);
    });

// The towns among which its login page lets the player choose.
const bool towns =
    Server::web("/orlith/account/channel/towns", [](Server& server, const WebRequest&) -> WebAnswer {
      json all = json::array();
      for (const Account& account : server.of<Accounts>().all) {
        // Accounts that came by phone or WeChat have no channel name and are passed over.
        if (account.channel.empty()) continue;
        Player& player = server.player(account.id);
        if (hasBegun(player))
          all.push_back(
              {{"who", account.channel}, {"name", player.name}, {"level", player.of<Profile>().level}});
      }
      return {all.dump(-1, ' ', false, json::error_handler_t::replace)};  // a code may be no text
    });

// Finds the account by the token that welcome gave out. The header's name differs between
// services, so they pass it in. Call it inside a service started by serve, which catches the
// refusal.
Account& sender(Server& server, const WebRequest& request, const char* header) {
  const auto token = request.headers.find(header);
  Account* account =
      token == request.headers.end() ? nullptr : server.of<Accounts>().with(&Account::token, token->second);
  if (!account) throw Refused{151, "登录已过期，请重新登录"};
  return *account;
}

// By the year of birth in the number of an identity card: 18 digits, or 15 without the century.
int ageOf(const std::string& card, int64_t now) {
  if (card.size() != 15 && card.size() != 18) throw Refused{31, "身份证号码有误"};
  const bool old = card.size() == 15;
  // The year starts at the seventh digit: "1990" in a card of 18, "90" in one of 15, which becomes
  // 1900 + 90.
  const int born = old ? 1900 + std::atoi(card.substr(6, 2).c_str()) : std::atoi(card.substr(6, 4).c_str());
  // Divides by the milliseconds of an average year of 365.2425 days: 1,790,000,000,000 gives 56,
  // so 2026. Somebody born in 1990 is then 36, whatever the month.
  const int year = 1970 + int(now / 31556952000);
  if (born < 1900 || born > year) throw Refused{31, "身份证号码有误"};
  return year - born;
}

const bool realName =
    serve("/auth/1.0/auth/realname", [](Server& server, const WebRequest& request, const json& body) {
      Account& account = sender(server, request, "token");
      if (text(body, "name").empty()) throw Refused{32, "姓名不能为空"};
      const int age = ageOf(text(body, "card"), server.millis());
      // All refusals come before the first change, so a refused card leaves the account as it was.
      if (age < 8) throw Refused{33, "未满8周岁，暂时不能进入游戏"};
      account.age = age;
      account.verified = true;
      return json::object();
    });

const bool info =
    serve("/front/user/wx/info/base", [](Server& server, const WebRequest& request, const json&) {
      const Account& account = sender(server, request, "authorization");
      // The ids are made from the account's own number, such as "open-10001", and stay empty until
      // the account has come through WeChat or entered the shop.
      const bool known = account.shop || !account.wechat.empty();
      return json{{"wxOpenId", known ? "open-" + std::to_string(account.id) : ""},
                  {"wxUnionId", known ? "union-" + std::to_string(account.id) : ""},
                  {"hasShop", account.shop ? "true" : "false"}};
    });

// The makers' shop, which the player enters through WeChat.
const bool shop =
    Server::web("/orlith/account/shop/login", [](Server& server, const WebRequest& request) -> WebAnswer {
      const auto id = request.query.find("account");
      // The ids are compared as text, so a query that is no number simply matches nobody. The
      // answer is the same whether an account was found or not.
      for (Account& account : server.of<Accounts>().all)
        if (id != request.query.end() && id->second == std::to_string(account.id)) account.shop = true;
      return {"{}"};
    });

// What a desktop's phone has not shown yet.
const bool inbox = Server::web("/phone/messages", [](Server& server, const WebRequest& request) -> WebAnswer {
  json texts = json::array();
  const auto phone = request.query.find("phone");
  // The exchange marks a message as delivered while testing it, so a second request does not show
  // it again. It has to stand last in the condition: earlier, it would mark the messages of other
  // phones too.
  for (Messages::Code& one : server.of<Messages>().codes)
    if (phone != request.query.end() && one.phone == phone->second && !std::exchange(one.delivered, true))
      texts.push_back(one.code.empty() ? "【雾岭传说】这个手机号还没有注册账号。"
                                       : "【雾岭传说】验证码 " + one.code + "，5分钟内有效，请勿告诉他人。");
  return {texts.dump()};
});

}  // namespace
