#pragma once

#include <string>
#include <vector>

#include "engine/catalogue.h"

// Reads every template and scene among the files as the client will, and notes in each what pictures it
// shows, so that they can be loaded before it. Answers the mistakes, with file and line.
std::vector<std::string> checkTemplates(std::vector<PackedFile>& files);
