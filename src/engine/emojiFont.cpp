#include "engine/emojiFont.h"

#include <SDL_ttf.h>

#include <string>
#include <vector>

#include "engine/assets.h"
#include "engine/font.h"
#include "engine/rgbaSurface.h"
#include "engine/texture.h"
#include "engine/utf.h"

// --- Sequences ---

namespace {

constexpr Sign firstSequence = 0x110000;  // beyond all characters

std::vector<std::string> sequences;

Sign numberOf(std::string_view sequence) {
  static std::unordered_map<std::string, Sign> known;
  const auto [place, fresh] = known.try_emplace(std::string(sequence), firstSequence + sequences.size());
  if (fresh) sequences.emplace_back(sequence);
  return place->second;
}

constexpr char32_t joiner = 0x200d, colourful = 0xfe0f, keycap = 0x20e3;

bool isFlagLetter(char32_t c) {
  return c >= 0x1f1e6 && c <= 0x1f1ff;
}
bool isSkinTone(char32_t c) {
  return c >= 0x1f3fb && c <= 0x1f3ff;
}
bool continuesEmoji(char32_t c) {
  return c == joiner || c == colourful || c == keycap || isSkinTone(c) || (c >= 0xe0020 && c <= 0xe007f);
}
bool beginsEmoji(char32_t c) {
  return c >= 0x1f000 || (c >= 0x203c && c < 0x3300) || (c >= '0' && c <= '9') || c == '#' || c == '*';
}

}  // namespace

Sign nextSign(std::string_view text, size_t& byte) {
  const size_t start = byte;
  const char32_t first = Utf::next(text, byte);
  if (!beginsEmoji(first)) return first;
  const size_t alone = byte;
  for (char32_t last = first; byte < text.size();) {
    size_t after = byte;
    const char32_t next = Utf::next(text, after);
    const bool flag = byte == alone && isFlagLetter(first) && isFlagLetter(next);
    if (!flag && !continuesEmoji(next) && last != joiner) break;
    byte = after;
    last = next;
  }
  return byte == alone ? first : numberOf(text.substr(start, byte - start));
}

// --- Pictures ---

namespace {

// The font has pictures of a single size.
constexpr int drawnSize = 109;

TTF_Font* open() {
  if (!TTF_WasInit()) TTF_Init();
  const std::string address = "Font/emoji.font";
  static std::shared_ptr<const std::string> bytes;  // the font reads in it
  if (Assets::exists(address)) bytes = Assets::bytes(address);
  TTF_Font* font = bytes ? TTF_OpenFontRW(SDL_RWFromConstMem(bytes->data(), int(bytes->size())), 1, drawnSize)
                         : TTF_OpenFont("/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf", drawnSize);
  if (!font) Log::warning("texts have no emoji: ", TTF_GetError());
  return font;
}
TTF_Font* font() {
  static TTF_Font* const only = open();
  return only;
}

std::string textOf(Sign sign) {
  if (sign >= firstSequence) return sequences[sign - firstSequence];
  std::string text;
  Utf::append(text, sign);
  return text;
}

Glyph draw(Sign sign, int pixels) {
  const RgbaSurface drawn(TTF_RenderUTF8_Blended(font(), textOf(sign).c_str(), {255, 255, 255, 255}));
  if (!drawn) return {};
  const Pixels large = drawn.pixels();
  const int width = std::max(1, int(std::lround(float(pixels) * EmojiFont::width)));
  Pixels small(width, std::max(1, width * large.height / large.width));
  shrink(large, small, large.area());

  Glyph glyph = GlyphPages::add(small.width, small.height, small.rgba().data(), small.width * 4);
  const float size = float(small.height);
  glyph.where = {0, std::round(Font::middle * float(pixels) - size / 2), float(width), size};
  glyph.inColour = true;
  return glyph;
}

}  // namespace

bool EmojiFont::has(Sign sign) {
  return font() && (sign >= firstSequence || TTF_GlyphIsProvided32(font(), sign));
}

const Glyph& EmojiFont::glyph(Sign sign, int pixels) {
  static GlyphCache glyphs;
  return glyphs.get(uint64_t(sign) << 32 | uint64_t(pixels), [&] { return draw(sign, pixels); });
}
