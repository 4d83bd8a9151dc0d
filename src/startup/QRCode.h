#pragma once

#include <string>
#include <vector>

#include "engine/class.h"
#include "engine/sprite.h"

class Texture;

// Texts as pictures that other phones can read.
struct QRCode {
  // RGBA, from the top.
  static std::vector<uint32_t> GeneateQrCode(const std::string& codeContent, int width, int height);
  static Shared<Texture> ShowQRCode(const std::string& str, int width, int height);
  static Sprite DrawQRCode(const std::string& formatStr);
  static void members(Class&);
};
