#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/value.h"

// Scripts may step into the getters and setters of messages, on the main thread. "LoginRes.get_state" is
// called with the message and gives the value that the game reads; "LoginRes.set_state" is called with the
// message once the new value is in it, and may give another.
namespace MessageHooks {

std::vector<std::string> names();
// False when no message has such a member. An empty function empties the hook.
bool fill(std::string_view member, Value::Function script);

}  // namespace MessageHooks
