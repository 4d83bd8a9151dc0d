// The distribution channel, WeChat and the package installer, as far as the desktop's phone has them. The
// local account service believes what they say about the player.
#include "engine/desktopPhone.h"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "core/CommonVariable.h"
#include "core/chance.h"
#include "engine/device.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "startup/EventManager.h"

using nlohmann::json;

namespace {

void tell(const std::string& method, const json& answer = json::object()) {
  Phone::answer("LoadGD", method, answer.dump());
}

// A choice on the phone that ends in an answer to the game.
DesktopPhone::Choice choice(const std::string& text, const std::string& method, const json& answer) {
  return {text, [=] { tell(method, answer); }};
}

constexpr const char *lastPlayer = "channel player", *wechatPlayer = "wechat player";  // settings

// Good for one login.
std::string ticketOf(const std::string& who) {
  return str(who, "/", std::hex, Clock::localMillis());
}

// Somebody whom no other device knows, also when two begin at the same moment.
std::string newPlayer(const std::string& name) {
  return str(name, std::hex, Clock::localMillis(), chance(0x100, 0xfff));
}

// As soon as the program starts: who has played on this device by then may have a town under the plain name.
void nameForWeChat() {
  const std::string plain = "微信好友";
  if (!Settings::has(wechatPlayer))
    Settings::setText(wechatPlayer, Settings::has("ownAccount") ? plain : newPlayer(plain));
}

void enter(const std::string& who) {
  Settings::setText(lastPlayer, who);
  tell("onLogin", {{"code", 0}, {"sid", ticketOf(who)}});
}

const DesktopPhone::Choice cancel = choice("取消", "onLogin", {{"code", 1}});

// Some on each page.
void offerTowns(const std::string& last, const std::vector<json>& towns, size_t from = 0) {
  constexpr size_t aPage = 3;
  std::vector<DesktopPhone::Choice> choices;
  if (!last.empty()) choices.push_back({"继续我的小镇", [=] { enter(last); }});
  const size_t to = std::min(from + aPage, towns.size());
  for (size_t i = from; i < to; ++i) {
    const std::string who = towns[i]["who"], name = towns[i]["name"];
    choices.push_back(
        {str("回到", name.empty() ? "还没有名字的小镇" : name, "（", towns[i]["level"].get<int>(), "级）"),
         [who] { enter(who); }});
  }
  if (to < towns.size()) choices.push_back({"更多小镇", [=] { offerTowns(last, towns, to); }});
  choices.push_back({"开始新的小镇", [] { enter(newPlayer("新居民")); }});
  choices.push_back(cancel);
  DesktopPhone::ask(last.empty() ? "欢迎！这里已经有小镇了。" : "欢迎回来！", std::move(choices));
}

// The first time it lets its player in without a question. Who is new on this device would take the town of
// another one, and throw him out of it.
void letIn() {
  static bool remembers = true;
  const std::string last = Settings::getText(lastPlayer);
  if (std::exchange(remembers, false) && !last.empty()) return enter(last);
  const HttpRequest towns(Tarn::CommonVariable::sdkHttpBase + "/channel/towns");
  DesktopPhone::askService("正在寻找这里的小镇……", towns, cancel, [last](std::vector<json> others) {
    std::erase_if(others, [&](const json& town) { return town["who"] == last; });
    if (last.empty() && others.empty()) return enter(newPlayer("新居民"));
    offerTowns(last, others);
  });
}

// Who came with an account of his own would take another town for his, with all of it lost.
void warnOfAnotherTown() {
  DesktopPhone::ask("上次你是用账号或微信登录的。从这里进去，是另一座小镇。",
                    {choice("换个方式登录，回我的小镇", "onLogin", {{"code", 1}}), {"去另一座小镇", &letIn}});
}

// The game starts the channel before it has anybody who could hear that it is ready.
bool starting = false;
const bool started = Loop::at(Phase::Frame, [] {
  if (EventManager::instance && std::exchange(starting, false)) tell("onInitBack");
});

bool on(const std::string& method, void (*run)()) {
  return DesktopPhone::on(method, [run](const Phone::Texts&) -> Value {
    run();
    return {};
  });
}

const bool channel[] = {
    on("initTolvan",
       [] {
         starting = true;
         nameForWeChat();
       }),
    on("TolvanLogin", [] { return Settings::getInt("ownAccount") ? warnOfAnotherTown() : letIn(); }),
    on("TolvanLogout", [] { Settings::remove(lastPlayer); }),
    on("exitTolvan",
       [] {
         static bool asked = false;  // and not answered yet
         if (std::exchange(asked, true)) return;
         const auto answer = [](int code) {
           return [code] {
             asked = false;
             tell("onExit", {{"code", code}});
           };
         };
         DesktopPhone::ask("要离开小镇吗？", {{"离开", answer(0)}, {"再玩一会儿", answer(1)}});
       }),
    on("initRewardVideo", [] {}),
    on("showNGAD",
       [] {
         DesktopPhone::ask("正在播放广告……", {choice("看完了", "OnRewardVideoComplete", {{"state", 0}}),
                                              choice("关闭", "OnRewardVideoComplete", {{"state", 1}})});
       }),
};

void tellOfBackground(bool paused) {
  if (paused) tell("moveTaskToBack");
}
const bool background = (Device::pauseChanged.add(Delegate<bool>(&tellOfBackground)), true);

const bool app[] = {
    DesktopPhone::on("requestPermission",
                     [](const Phone::Texts& permission) -> Value {
                       const std::string key = "permission " + permission.at(0);
                       if (Settings::getInt(key)) return {true};
                       DesktopPhone::ask(
                           "允许《雾岭传说》保存图片吗？",
                           {{"允许",
                             [key] {
                               Settings::setInt(key, 1);
                               Phone::answer("LoadGD", "onPermission", "true");
                             }},
                            {"拒绝", [] { Phone::answer("LoadGD", "onPermission", "false"); }}});
                       return {false};
                     }),
    DesktopPhone::on(
        "requestAuth",
        [](const Phone::Texts&) -> Value {
          DesktopPhone::ask(
              "允许《雾岭传说》使用你的微信吗？",
              {choice("允许", "onResp", {{"state", 0}, {"code", ticketOf(Settings::getText(wechatPlayer))}}),
               choice("拒绝", "onResp", {{"state", -2}})});
          return {true};
        }),
    DesktopPhone::on("installApk",
                     [](const Phone::Texts& arguments) -> Value {
                       if (!std::filesystem::exists(arguments.at(0))) return {false};
                       DesktopPhone::ask("新版本的安装包已经下载好了。", {{"好的", nullptr}});
                       return {true};
                     }),
};

}  // namespace
