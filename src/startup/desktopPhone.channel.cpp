// The distribution channel, WeChat and the package installer, as far as the desktop's phone has them. The
// local account service believes what they say about the player.
#include "engine/desktopPhone.h"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/log.h"
#include "engine/settings.h"
#include "engine/time.h"

using nlohmann::json;

namespace {

void tell(const std::string& method, const json& answer = json::object()) {
  Phone::answer("LoadGD", method, answer.dump());
}

// A choice on the phone that ends in an answer to the game.
DesktopPhone::Choice choice(const std::string& text, const std::string& method, const json& answer) {
  return {text, [=] { tell(method, answer); }};
}

// Good for one login.
std::string ticketOf(const std::string& who) {
  return str(who, "/", std::hex, Clock::localMillis());
}

bool on(const std::string& method, void (*run)()) {
  return DesktopPhone::on(method, [run](const Phone::Texts&) -> Value {
    run();
    return {};
  });
}

const bool channel[] = {
    on("initTolvan", [] { tell("onInitBack"); }),
    on("TolvanLogin",
       [] {
         // The first time it lets its last player in without a question.
         static bool remembers = true;
         const json xiaomai{{"code", 0}, {"sid", ticketOf("小麦")}};
         if (std::exchange(remembers, false)) return tell("onLogin", xiaomai);
         DesktopPhone::ask("以哪个渠道账号进入小镇？",
                           {choice("小麦", "onLogin", xiaomai),
                            choice("阿禾", "onLogin", {{"code", 0}, {"sid", ticketOf("阿禾")}}),
                            choice("取消", "onLogin", {{"code", 1}})});
       }),
    on("TolvanLogout", [] {}),
    on("exitTolvan",
       [] {
         DesktopPhone::ask("要离开小镇吗？", {choice("离开", "onExit", {{"code", 0}}),
                                              choice("再玩一会儿", "onExit", {{"code", 1}})});
       }),
    on("initRewardVideo", [] {}),
    on("showNGAD",
       [] {
         DesktopPhone::ask("正在播放广告……", {choice("看完了", "OnRewardVideoComplete", {{"state", 0}}),
                                              choice("关闭", "OnRewardVideoComplete", {{"state", 1}})});
       }),
};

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
    DesktopPhone::on("requestAuth",
                     [](const Phone::Texts&) -> Value {
                       DesktopPhone::ask(
                           "允许《雾岭传说》使用你的微信吗？",
                           {choice("允许", "onResp", {{"state", 0}, {"code", ticketOf("微信好友")}}),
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
