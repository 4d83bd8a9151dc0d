#pragma once

#include <functional>
#include <string>

#include "engine/signal.h"

namespace Net {

bool lineStands();  // and the server knows who it is

// Whether a request would go out now. What the player begins is shown before the server has answered, but not
// without this; else he is told where he has tapped.
bool mayBegin();

}  // namespace Net

// What the rest of the game hears of the connection: the toasts show it, the login answers to it.
namespace Net::News {

using Action = std::function<void()>;

inline constinit Signal<> acknowledged;                 // the server waits for the login
inline constinit Signal<int, std::string> tip;          // of the server: its number and its text
inline constinit Signal<> unsent;                       // a request can't reach the server now
inline constinit Signal<std::string, Action> lost;      // a text, and what follows when it has faded
inline constinit Signal<std::string, Action> farewell;  // a text that the player confirms

}  // namespace Net::News
