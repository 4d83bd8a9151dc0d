#pragma once

#include <memory>
#include <string>

#include "engine/glyphPages.h"

// A font file, with the pictures of its characters in every size that has been asked for.
class Font {
 public:
  static constexpr float middle = 0.38f;  // of a Chinese character over the base line, in font sizes
  static constexpr float lineHeight = 1.25f;

  // The fonts that the content brings, else the system's.
  static const std::shared_ptr<const Font>& standard(bool bold);

  explicit Font(std::shared_ptr<const std::string> bytes);
  explicit Font(const std::string& file, int index = 0);  // of several in one file
  ~Font();

  float advance(char32_t sign) const;  // in font sizes
  const Glyph& glyph(char32_t sign, int pixels, int outline = 0) const;

 private:
  class File;
  std::unique_ptr<File> file;
};
