#include "engine/pack/emoji.h"

#include <SDL_ttf.h>

#include <mutex>
#include <stdexcept>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/rgbaSurface.h"

namespace {

// The only size that this font has.
constexpr int size = 109;
constexpr int widest = 150;

// What fontconfig says of a font: its file, and its place in it.
std::string match(const std::string& name, const char* what) {
  const std::string command = "fc-match -f '%{" + std::string(what) + "}' '" + name + "'";
  if (name.find('\'') != name.npos) throw std::invalid_argument(name + " is no font name");
  const std::unique_ptr<FILE, int (*)(FILE*)> pipe(popen(command.c_str(), "r"), &pclose);
  char answer[4096] = {};
  if (!pipe || !fgets(answer, sizeof answer, pipe.get()))
    throw std::runtime_error("no font is named " + name);
  return answer;
}

TTF_Font* openFont() {
  if (TTF_Init() != 0) throw std::runtime_error(TTF_GetError());
  TTF_Font* font = TTF_OpenFont(match("Noto Color Emoji", "file").c_str(), size);
  if (!font) throw std::runtime_error(str("the emoji font can't be opened: ", TTF_GetError()));
  return font;
}

}  // namespace

Pixels drawEmoji(const std::string& text) {
  static std::mutex lock;  // the font draws one at a time
  std::lock_guard hold(lock);
  static TTF_Font* const font = openFont();
  const RgbaSurface drawn(TTF_RenderUTF8_Blended(font, text.c_str(), {255, 255, 255, 255}));
  if (!drawn || drawn->w > widest) throw std::invalid_argument("the emoji font has no picture " + text);
  return drawn.pixels();
}

// --- Fonts ---

namespace {

uint32_t number(std::string_view bytes, size_t at) {
  const auto* b = reinterpret_cast<const uint8_t*>(bytes.data()) + at;
  if (at + 4 > bytes.size()) throw std::runtime_error("a font file is cut off");
  return uint32_t(b[0]) << 24 | uint32_t(b[1]) << 16 | uint32_t(b[2]) << 8 | b[3];
}
void putNumber(std::string& bytes, size_t at, uint32_t value) {
  for (int i = 0; i < 4; ++i) bytes[at + i] = char(value >> (24 - 8 * i));
}

// Takes one font out of a file that holds several. Its head lists tables of 16 bytes each: name, sum, place,
// size.
std::string oneOf(const std::string& several, uint32_t index) {
  if (!several.starts_with("ttcf")) return several;
  const uint32_t head = number(several, 12 + 4 * index);
  const size_t tables = number(several, head + 4) >> 16;
  std::string one = several.substr(head, 12 + 16 * tables);
  for (size_t entry = 12; entry < 12 + 16 * tables; entry += 16) {
    const uint32_t at = number(one, entry + 8), size = number(one, entry + 12);
    putNumber(one, entry + 8, uint32_t(one.size()));
    one.append(several, at, size);
    one.resize((one.size() + 3) / 4 * 4);
  }
  return one;
}

}  // namespace

std::string systemFont(const std::string& name) {
  const auto bytes = readFile(match(name, "file"));
  if (!bytes) throw std::runtime_error("the font " + name + " can't be read");
  return oneOf(*bytes, uint32_t(std::stoul(match(name, "index"))) & 0xffff);
}
