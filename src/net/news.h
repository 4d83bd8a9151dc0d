#pragma once

#include <functional>
#include <string>

#include "engine/signal.h"

// What the rest of the game hears of the connection: the toasts show it, the login answers to it.
namespace Net::News {

using Action = std::function<void()>;

inline constinit Signal<> acknowledged;                 // the server waits for the login
inline constinit Signal<int, std::string> tip;          // of the server: its number and its text
inline constinit Signal<std::string, Action> lost;      // a text, and what follows when it has faded
inline constinit Signal<std::string, Action> farewell;  // a text that the player confirms

}  // namespace Net::News
