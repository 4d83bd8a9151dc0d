#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "map/layers.h"

// Layer files hold object graphs in the published format [MS-NRBF], which the map designers' tools write.
// L is one of the holders in layers.h.

// Throws, and says why, where the bytes are no such layer.
template <class L>
L decodeLayer(std::string_view bytes);
template <class L>
std::string encodeLayer(const L& layer);

// A layer of the designed town, such as "road.bytes". None when there is no such file, or when it is none of
// its kind; the log says so.
template <class L>
std::shared_ptr<const L> loadLayer(const std::string& file);
// Writes it into the application's data folder.
template <class L>
void saveLayer(const std::string& file, const L& layer);
