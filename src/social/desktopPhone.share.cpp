// Where the desktop's phone sends photos to. Nobody receives them there, but they lie where it says.
#include "engine/desktopPhone.h"

#include "engine/log.h"

namespace {

const bool shares = DesktopPhone::on("callToShare", [](const Phone::Texts& photo) -> Value {
  enum Scene { Friend = 0 };
  const char* whom = std::stoi(photo.at(4)) == Friend ? "发送给好友" : "分享到朋友圈";
  DesktopPhone::ask(str(whom, "\n", photo.at(3)), {{"完成", nullptr}});
  return {true};
});

}  // namespace
