#include <stdexcept>

#include "map/layerFile.h"

// Layer files come with the content; whatever is in them, reading ends with records or an exception.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string_view bytes(reinterpret_cast<const char*>(data), size);
  try {
    decodeLayer<MapRoadInfo>(bytes);
  } catch (const std::exception&) {
  }
  try {
    decodeLayer<MapBaseInfo>(bytes);
  } catch (const std::exception&) {
  }
  return 0;
}
