#pragma once

#include <string>

// Tells every part of the game where its services are, and who its makers are elsewhere.
namespace Servers {

// All of them on one, such as "http://127.0.0.1:8080"; else those that the package's servers.json names.
// Throws for an address without encryption, unless it is on this device.
void use(const std::string& one);

// The address, or one with https:// where it names no way. Passwords and programs travel there, so only this
// device's own server is asked without encryption; throws for others.
std::string checked(const std::string& address);

}  // namespace Servers
