#pragma once

namespace Net {

// The connection to the game server.
struct NetManager {
  static void tryCheckNetState();  // a keep-alive at once, when the player is in the game
};

}  // namespace Net
