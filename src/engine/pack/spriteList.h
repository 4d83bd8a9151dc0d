#pragma once

#include "engine/files.h"
#include "engine/pack/spriteText.h"

// All sprites of an atlas: its lines, what they take over from others, and the pictures beside it. `art` is
// the folder that the addresses of atlases begin in. Throws with file and line.
std::vector<SpriteText> listSprites(const Path& file, const Path& art, int depth = 0);
