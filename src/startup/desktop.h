#pragma once

#include <string>

// What ./play adds to the game on a desktop, with a local server instead of the real ones.
namespace Desktop {

// While the login window waits for a code, the phone asks this server for text messages and shows them.
void receiveMessagesFrom(const std::string& server);

// Fills in the account of somebody who has agreed to everything already, unless the player has his own:
// "account password", and the version of the agreement.
void offerAccount(const std::string& ready);

}  // namespace Desktop
