#pragma once

#include <string>

// What ./play adds to the game on a desktop, with a local server instead of the real ones.
namespace Desktop {

// While the login window waits for a code, the phone asks this server for text messages and shows them.
void receiveMessagesFrom(const std::string& server);

// The phone leads to the shop and the till that the local server plays.
void openShop();

}  // namespace Desktop
