#pragma once

#include <string>

#include "engine/pixels.h"

// An emoji, or a sequence that makes one, in full colour. Throws when the font has no picture of it.
Pixels drawEmoji(const std::string& text);

// The file of an installed font, such as "Noto Sans CJK SC:bold", as a font of its own.
std::string systemFont(const std::string& name);
