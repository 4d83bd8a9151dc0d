// The makers' shop in WeChat, as far as the desktop's phone has it: a page that says its name. Who is led to
// its login has a shop there from then on, which the local account service is told.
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

}  // namespace
