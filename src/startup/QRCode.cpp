#include "startup/QRCode.h"

#include <qrencode.h>

#include <stdexcept>
#include <vector>

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/texture.h"

MEMBERS(QRCode, void, DrawQRCode)

namespace {

constexpr int margin = 1;  // light modules around the code
constexpr uint32_t dark = 0xFF000000, light = 0xFFFFFFFF;

}  // namespace

std::shared_ptr<Texture> QRCode::ShowQRCode(const std::string& str, int width, int height) {
  const std::unique_ptr<QRcode, decltype(&QRcode_free)> code(
      QRcode_encodeString8bit(str.c_str(), 0, QR_ECLEVEL_L), &QRcode_free);
  if (!code) throw std::length_error("the text is too long for a code");
  const int modules = code->width + 2 * margin;
  const int scale = std::max(1, std::min(width, height) / modules);
  const int left = (width - code->width * scale) / 2, top = (height - code->width * scale) / 2;
  std::vector<uint32_t> pixels(size_t(width) * height, light);
  for (int y = 0; y < code->width * scale && top + y < height; ++y)
    for (int x = 0; x < code->width * scale && left + x < width; ++x)
      if (code->data[y / scale * code->width + x / scale] & 1)
        pixels[size_t(top + y) * width + left + x] = dark;
  return Texture::fromPixels(width, height, pixels.data());
}

Sprite QRCode::DrawQRCode(const std::string& formatStr) {
  HOTFIX_VALUE(formatStr);
  constexpr int side = 256;
  auto picture = std::make_shared<SpriteData>();
  picture->texture = ShowQRCode(formatStr, side, side);
  picture->area = {0, 0, side, side};
  picture->size = {side, side};
  return Sprite(std::move(picture));
}
