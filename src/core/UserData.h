#pragma once

#include <cstdint>
#include <string>

#include "engine/class.h"
#include "net/msgId.h"

namespace protocol {
class PlayerMsg;
}
using namespace protocol;

namespace Message {
class MessageEvent;
}

namespace Tarn {

// The player, as the server last told, and his sound settings. Outlives every scene; main thread only.
struct UserData {
  inline static int userId = 0;
  inline static std::string townName, headUrl;
  inline static int headId = 0;
  inline static int exp = 0, level = 0;
  inline static int itemBagNum = 0, itemBagNumTemp = 0;  // what the warehouse holds, and what is added to it
  inline static int Age = 0;
  inline static int ChgLevel = -1;                     // the level of the last level-up that was handled
  inline static bool isLevelUp = false;                // and has not been celebrated
  inline static bool IsVisitor = false;                // another player's town is shown
  inline static Shared<const PlayerMsg> TargetFriend;  // whose

  inline static int64_t AccountId = 0;
  inline static std::string AccountToken, WxOpenId, WxUnionId;
  inline static bool MiniShopTag = false;  // the account has a shop in the makers' mini program

  inline static float BGMVulome = 0, CLIPVulome = 0;
  inline static bool BGMSwitch = false, CLIPSwitch = false, SHAKESwitch = false;

  static UserData* getInstance();  // for scripts, which may ask for it first
  static int UserId() { return userId; }
  static const std::string& TownName() { return townName; }
  static int Level() { return level; }
  static int reachable(int level);  // the nearest level that there is: many count up to the player's
  static int PlayerLevel();         // of the player whose town is shown

  static void updateData(const PlayerMsg& player);
  static void updateHeadId(int id);
  static void initVolumeData();  // what plays takes them at once
  static void applyVolumes();
  static void saveSetting();
  static void clear();
  static void registerListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void members(Class&);
};

}  // namespace Tarn
