#pragma once

#include <nlohmann/json.hpp>
#include <vector>

// What clients have reported, for tests to read: server.of<Reports>(), under server.lock().
struct Reports {
  struct Report {
    std::string token;
    nlohmann::json body;
  };
  std::vector<Report> logs, events;
};
