#pragma once

#include <string>

// Calls the distribution channel's own code on the phone. What it can't do is written into the log.
void callChannel(const std::string& method);
