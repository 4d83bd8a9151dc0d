/*
 * Turns a text into a QR code, first as pixels, then as a texture, and finally as a square sprite
 * of 256 pixels.
 */
#include "startup/QRCode.h"

#include <qrencode.h>

#include <stdexcept>
#include <vector>

#include "engine/hotfix.h"
#include "engine/texture.h"

MEMBERS(QRCode, void, GeneateQrCode, ShowQRCode, DrawQRCode)

namespace {

constexpr int margin = 1;  // light modules around the code
constexpr uint32_t dark = 0xFF000000, light = 0xFFFFFFFF;

}  // namespace

std::vector<uint32_t> QRCode::GeneateQrCode(const std::string& codeContent, int width, int height) {
  HOTFIX_VALUE(codeContent, width, height);
  const std::unique_ptr<QRcode, decltype(&QRcode_free)> code(
      QRcode_encodeString8bit(codeContent.c_str(), 0, QR_ECLEVEL_L), &QRcode_free);
  // Modules get a whole number of pixels. A code 21 modules wide in 256 pixels gives 256 / 23 =
  // 11, so side is 231 and left is 12. A failed encoding gives 0 and throws as well.
  const int scale = code ? std::min(width, height) / (code->width + 2 * margin) : 0;
  if (scale < 1) throw std::length_error("the text is too long for a code of this size");
  const int side = code->width * scale, left = (width - side) / 2, top = (height - side) / 2;
  // Everything starts light, so the loops write only dark modules and the margin needs no drawing.
  std::vector<uint32_t> pixels(size_t(width) * height, light);
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x)
      if (code->data[y / scale * code->width + x / scale] & 1)
        pixels[size_t(top + y) * width + left + x] = dark;
  return pixels;
}

Shared<Texture> QRCode::ShowQRCode(const std::string& str, int width, int height) {
  HOTFIX_VALUE(str, width, height);
  return Texture::fromPixels(width, height, GeneateQrCode(str, width, height).data());
}

Sprite QRCode::DrawQRCode(const std::string& formatStr) {
  HOTFIX_VALUE(formatStr);
  constexpr int side = 256;
  return Sprite(ShowQRCode(formatStr, side, side));
}
