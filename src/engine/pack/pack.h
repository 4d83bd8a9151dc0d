#pragma once

#include <map>
#include <vector>

#include "engine/files.h"

// Makes what the client loads out of the folder `content`: the signed catalogue in `out`, and beside the
// program content.key and the catalogue Package of what lies in content/Package/. Answers the program's exit
// code: 1, with everything that is wrong on the standard error stream, when something is. Then the catalogues
// stay as they were.
int pack(const Path& content, const Path& out, const Path& program = programFolder());

// What the game makes out of one file of content/, by name: they lie in its place.
using PackedFiles = std::map<std::string, std::string>;
// Files with this ending aren't packed as they are. From a static initialiser.
bool packsAs(const std::string& ending, PackedFiles (*make)(const std::string& text));
// Looks at what has been packed, which Assets has by now, and answers the mistakes with file and line. From a
// static initialiser.
bool packChecks(std::vector<std::string> (*check)());
