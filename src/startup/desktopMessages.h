#pragma once

#include <string>

// Text messages on the desktop: while the login window waits for a code, the phone asks the local server for
// them and shows them over the game.
namespace DesktopMessages {

void receiveFrom(const std::string& server);

}  // namespace DesktopMessages
