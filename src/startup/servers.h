#pragma once

#include <string>

// Tells every part of the game where its services are, and who its makers are elsewhere.
namespace Servers {

// All of them on one, such as "http://127.0.0.1:8080"; else those that the package's servers.json names.
// Throws for an address without encryption, unless it is on this device.
void use(const std::string& one);

}  // namespace Servers
