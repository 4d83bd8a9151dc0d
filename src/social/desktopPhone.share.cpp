// Where the desktop's phone sends photos to. Nobody receives them there.
#include "engine/desktopPhone.h"

#include <filesystem>

namespace {

const bool shares = DesktopPhone::on("callToShare", [](const Phone::Texts& photo) -> Value {
  enum Scene { Friend = 0 };
  const std::filesystem::path file(photo.at(3));
  if (!std::filesystem::exists(file)) return {false};
  const bool toFriend = std::stoi(photo.at(4)) == Friend;
  DesktopPhone::ask(toFriend ? "把照片发送给好友" : "把照片分享到朋友圈", {{"完成", nullptr}});
  return {true};
});

}  // namespace
