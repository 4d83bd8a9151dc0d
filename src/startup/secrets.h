#pragma once

#include <string>
#include <string_view>

// Settings that only this device can read: passwords and tokens lie sealed among the others.
namespace Secrets {

std::string get(std::string_view key);  // empty when there is none, or it can't be opened any more
void set(std::string_view key, const std::string& secret);

}  // namespace Secrets
