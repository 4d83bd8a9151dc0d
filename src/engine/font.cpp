/*
 * Measures and draws single characters with SDL_ttf. Each font keeps its file open twice: once at
 * a fixed large size for widths, and once at whatever size and outline a picture needs. Widths are
 * remembered for good, pictures only until GlyphPages empties its pages. The standard fonts come
 * from the content through Assets, else from the system's folder.
 */
#include "engine/font.h"

#include <SDL_ttf.h>

#include "engine/assets.h"
#include "engine/pixels.h"
#include "engine/rgbaSurface.h"

namespace {

// Control characters, zero-width signs, variation selectors and the byte order mark. They get
// neither width nor picture; a space isn't among them, as it has a width.
bool isUnseen(char32_t sign) {
  return sign < 0x20 || (sign >= 0x200b && sign <= 0x200f) || (sign >= 0xfe00 && sign <= 0xfe0f) ||
         sign == 0xfeff;
}

// Joins the places of all pixels whose alpha isn't 0; the result is empty for a clear picture.
PixelArea visiblePart(const RgbaSurface& picture) {
  PixelArea part;
  for (int y = 0; y < picture->h; ++y)
    for (int x = 0; x < picture->w; ++x)
      if (picture.at(x, y)[3]) part = part | PixelArea{x, y, 1, 1};
  return part;
}

}  // namespace

class Font::File {
 public:
  explicit File(std::shared_ptr<const std::string> given) : bytes(std::move(given)) {
    open([this] { return SDL_RWFromConstMem(bytes->data(), int(bytes->size())); }, 0);
  }
  File(const std::string& path, int index) {
    open([&] { return SDL_RWFromFile(path.c_str(), "rb"); }, index);
  }

  // An advance of 600 at the measured size of 1000 gives 0.6. The entry is made with 0 first,
  // which is what unseen signs keep.
  float advance(char32_t sign) {
    const auto [place, fresh] = advances.try_emplace(sign, 0.0f);
    if (!fresh || isUnseen(sign)) return place->second;
    int advance = 0;
    TTF_GlyphMetrics32(measuring.get(), sign, nullptr, nullptr, nullptr, nullptr, &advance);
    return place->second = float(advance) / measured;
  }

  const Glyph& glyph(char32_t sign, int pixels, int outline) {
    // The sign takes the upper 32 bits, the outline the lowest 8 and the size those between, so an
    // outline has to stay below 256.
    const uint64_t key = uint64_t(sign) << 32 | uint64_t(pixels) << 8 | uint64_t(outline);
    return glyphs.get(key, [&] { return isUnseen(sign) ? Glyph{} : draw(sign, pixels, outline); });
  }

 private:
  static constexpr int measured = 1000;  // large, so that widths don't depend on the size on the screen
  using Handle = std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>;

  template <class Stream>
  void open(Stream stream, int index) {
    if (!TTF_WasInit() && TTF_Init()) throw std::runtime_error(TTF_GetError());
    // Each font closes its own stream, as the 1 asks, so `stream` is called for each of them. The
    // 30 is only a start: draw() sets the size every time.
    measuring.reset(TTF_OpenFontIndexRW(stream(), 1, measured, index));
    drawing.reset(TTF_OpenFontIndexRW(stream(), 1, 30, index));
    if (!measuring || !drawing) throw std::runtime_error(TTF_GetError());
    TTF_SetFontHinting(drawing.get(), TTF_HINTING_LIGHT);
  }

  Glyph draw(char32_t sign, int pixels, int outline) {
    TTF_Font* font = drawing.get();
    // The pen is found without the outline, which is then added on both axes. With left at -2 and
    // an outline of 1, the pen stands 3 pixels into the picture.
    TTF_SetFontOutline(font, 0);
    TTF_SetFontSize(font, pixels);
    int left = 0;
    TTF_GlyphMetrics32(font, sign, &left, nullptr, nullptr, nullptr, nullptr);
    const int penX = std::max(0, -left) + outline, penY = TTF_FontAscent(font) + outline;
    TTF_SetFontOutline(font, outline);
    const RgbaSurface picture(TTF_RenderGlyph32_Blended(font, sign, {255, 255, 255, 255}));
    const PixelArea part = picture ? visiblePart(picture) : PixelArea{};
    // A blank or failed picture gives a glyph without a page, which is remembered as well.
    if (part.empty()) return {};
    Glyph glyph = GlyphPages::add(part.width, part.height, picture.at(part.x, part.y), picture->pitch);
    // The height counts upwards from the base line: with penY 21, a part from row 5 that is 16
    // high has its lower edge at 0.
    glyph.where = {float(part.x - penX), float(penY - part.y - part.height), float(part.width),
                   float(part.height)};
    return glyph;
  }

  // Declared before the handles, so that it is destroyed after them: SDL reads this memory without
  // copying it.
  std::shared_ptr<const std::string> bytes;  // the fonts read in it
  Handle measuring{nullptr, &TTF_CloseFont}, drawing{nullptr, &TTF_CloseFont};
  std::unordered_map<char32_t, float> advances;
  GlyphCache glyphs;
};

Font::Font(std::shared_ptr<const std::string> bytes) : file(std::make_unique<File>(std::move(bytes))) {}
Font::Font(const std::string& path, int index) : file(std::make_unique<File>(path, index)) {}
// Stands here because File is incomplete in the header.
Font::~Font() = default;

float Font::advance(char32_t sign) const {
  return file->advance(sign);
}

const Glyph& Font::glyph(char32_t sign, int pixels, int outline) const {
  return file->glyph(sign, pixels, outline);
}

// --- Where fonts come from ---

namespace {

std::shared_ptr<const Font> load(const std::string& address) {
  const auto bytes = Assets::bytes(address);
  return bytes ? std::make_shared<Font>(bytes) : nullptr;
}
// Initialised as the program starts, which hands the loader to Assets.
const bool filed = Assets::filed<Font>(&load);

std::shared_ptr<const Font> openStandard(bool bold) {
  const std::string address = bold ? "Font/bold.font" : "Font/regular.font";
  if (Assets::exists(address))
    if (auto font = Assets::load<Font>(address)) return font;
  constexpr int simplifiedChinese = 2;
  const std::string weight = bold ? "Bold" : "Regular";
  // The .ttc file holds several fonts, hence the index. If it can't be opened, the constructor
  // throws.
  return std::make_shared<Font>("/usr/share/fonts/opentype/noto/NotoSansCJK-" + weight + ".ttc",
                                simplifiedChinese);
}

}  // namespace

const std::shared_ptr<const Font>& Font::standard(bool bold) {
  static std::shared_ptr<const Font> fonts[2];  // opened when they are asked for
  std::shared_ptr<const Font>& font = fonts[bold];
  // If opening throws, the pointer stays empty and the next call tries again.
  if (!font) font = openStandard(bold);
  return font;
}
