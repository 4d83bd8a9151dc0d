#pragma once

#include "engine/pack/picture.h"

// An atlas as it is packed: a text that says where each sprite lies, and the pages as PNG.
struct PackedAtlas {
  std::string text;
  std::vector<std::string> pages;
};

// Draws the sprites that the file lists, and those that lie as pictures in the folder of the same name; a
// picture takes the place of a description. Throws what is wrong, with file and line.
PackedAtlas packAtlas(const Path& file, const Path& parts, const PackCache& cache);
