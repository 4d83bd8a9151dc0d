#pragma once

#include <nlohmann/json.hpp>

// What the services are told of this device: system, model, a number that is this installation's, and the
// screen.
nlohmann::ordered_json deviceInfo();
