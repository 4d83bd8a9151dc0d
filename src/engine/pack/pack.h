#pragma once

#include "engine/files.h"

// Makes what the client loads out of the folder `content`: the signed catalogue in `out`, and beside the
// program content.key and the catalogue Package of what lies in content/Package/. False, with everything that
// is wrong on the standard error stream, when something is; then the catalogues stay as they were.
bool packContent(const Path& out, const Path& content = "content", const Path& program = programFolder());
