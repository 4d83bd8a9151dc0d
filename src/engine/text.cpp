/*
 * Sets a string into lines inside the object's box, answers questions about places in it, and
 * draws it as a mesh of glyphs. layout() is the centre: lines, gaps and bounds are read from it,
 * and remake() builds the mesh from it. Layout and mesh are both kept and compared with their
 * inputs at the next use, so the public fields can be assigned without telling anyone. What
 * modifiers do is not among those inputs, so a change there needs redraw().
 */
#include "engine/text.h"

#include <tuple>

#include "engine/camera.h"
#include "engine/font.h"
#include "engine/textMesh.h"

MEMBERS(Text, Graphic, text_, setText, font, fontSize, bold, italic, align, lineSpacing, wrap, cut, leastSize,
        markup, outline, outlineWidth, shadow, shadowAt, preferredWidth, preferredHeight, redraw)
MEMBERS(MeshModifier, Component)

void Text::setText(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  object().childrenChanged();  // for what fits the box to the text
}

// --- Layout ---

struct Text::Layout {
  // Holds copies in the order of the std::tie in layout(). A new field that affects the
  // typesetting has to join both, or changing it leaves the old lines standing.
  std::tuple<std::string, std::shared_ptr<const Font>, float, bool, bool, Align, float, bool, bool, float,
             bool>
      madeFor;
  Rect box;
  Typeset set;
  std::vector<Vec2> starts;  // of the base lines
  std::vector<Line> lines;
  Rect bounds;
};

Typeset Text::typeset(float size, float width) const {
  const TextStyle plain{size, bold, italic, false, {}};
  return {readMarkup(text_, plain, markup), {font.get(), width, lineSpacing}};
}

const Text::Layout& Text::layout() const {
  const Rect box = object().rect();
  // Colours, outline and shadow are left out because they move no letter; remake() compares those
  // as TextPaint.
  const auto inputs =
      std::tie(text_, font, fontSize, bold, italic, align, lineSpacing, wrap, cut, leastSize, markup);
  if (layout_ && layout_->box == box && layout_->madeFor == inputs) return *layout_;

  // A box side of zero or less sets no limit in that direction. The width gets 0.01 of slack for
  // rounding. Reads lines[0], so it relies on a set with at least one line.
  const auto fits = [&](const Typeset& set) {
    const float firstLine = set.lines[0].top - set.lines[0].bottom;
    const float height = set.size.y - firstLine * (1 - 1 / Font::lineHeight);  // without the room above it
    return (box.w <= 0 || set.size.x <= box.w + 0.01f) && (box.h <= 0 || height <= box.h);
  };
  const float width = wrap ? box.w : 0;
  Typeset set = typeset(fontSize, width);
  // Goes down in steps of one: from 30 with leastSize 20 it tries 29, 28 and so on to 20, and the
  // last try stands even if it doesn't fit. Cutting comes afterwards, so lines are dropped from
  // the smallest size tried, and one line always stays.
  for (float size = fontSize - 1; leastSize > 0 && size >= leastSize && !fits(set); --size)
    set = typeset(size, width);
  while (cut && set.lines.size() > 1 && !fits(set)) set.dropLine();

  const Vec2 fraction = fractions(align), free = box.size() - set.size;
  const Vec2 corner = Vec2{box.x, box.y} + fraction * free;
  std::vector<Vec2> starts;
  std::vector<Line> lines;
  for (const Typeset::Line& line : set.lines) {
    starts.push_back({box.x + fraction.x * (box.w - line.width), corner.y + set.size.y + line.baseline});
    lines.push_back({line.unit, line.width, starts.back().y});
  }
  const Rect bounds{corner.x, corner.y, set.size.x, set.size.y};
  // Made as a new object, not changed in place: Drawn holds on to the layout it was made from, and
  // remake() tells a change by comparing the pointers.
  layout_ = std::make_shared<Layout>(
      Layout{inputs, box, std::move(set), std::move(starts), std::move(lines), bounds});
  return *layout_;
}

const std::vector<Text::Line>& Text::lines() const {
  return layout().lines;
}

float Text::preferredWidth() const {
  return sizeWithin(0).x;
}

float Text::preferredHeight() const {
  return sizeWithin(wrap ? object().rect().w : 0).y;
}

// Measures at the full fontSize, without shrinking or cutting, and typesets anew on each call.
Vec2 Text::sizeWithin(float width) const {
  return typeset(fontSize, width).size;
}

// Takes the last line that begins at or before the character, then the right edge of the last
// letter before it. A unit that has no letter of its own thus gets the gap behind the letter
// before it.
Rect Text::gapBefore(int character) const {
  const Layout& own = layout();
  size_t row = own.lines.size() - 1;
  while (row > 0 && own.lines[row].first > character) --row;
  const Typeset::Line& line = own.set.lines[row];
  float x = 0;
  for (size_t i = line.begin; i < line.end && own.set.text.letters[i].unit < character; ++i)
    x = own.set.right(i);
  return {own.starts[row].x + x, own.starts[row].y - line.baseline + line.bottom, 0, line.top - line.bottom};
}

// A place above the first line counts as in the first, one below the last as in the last. Within a
// line the middle of a letter decides: for one from 10 to 20, x = 14 gives the gap before it and
// 16 goes on to the next. A line end stops the search, so the caret stays in front of it.
int Text::gapAt(Vec2 place) const {
  const Layout& own = layout();
  size_t row = 0;
  while (row + 1 < own.lines.size() && place.y < gapBefore(own.lines[row].first).y) ++row;
  const Typeset::Line& line = own.set.lines[row];
  const auto& letters = own.set.text.letters;
  const float x = place.x - own.starts[row].x;
  for (size_t i = line.begin; i < line.end; ++i)
    if (letters[i].sign == '\n' || x < (own.set.x[i] + own.set.right(i)) / 2) return letters[i].unit;
  return line.end < letters.size() ? letters[line.end].unit : own.set.text.units;
}

// --- Drawing ---

struct Text::Drawn {
  std::shared_ptr<Layout> layout;
  TextPaint paint;
  float scale;      // pixels in a unit
  float lastScale;  // that was wanted
  TextMesh mesh;
};

void Text::redraw() {
  drawn_ = nullptr;
}

// While a text grows or shrinks it is drawn as it was made; its letters are made anew once it rests.
void Text::remake(float scale) {
  // Comes before the comparison below, since it may replace layout_.
  const Layout& own = layout();
  const TextPaint paint{color, outline, outlineWidth, shadow, shadowAt};
  if (drawn_) {
    // Resting means that the same scale was wanted twice running. For a mesh made at 1, wishes of
    // 1.1, 1.2 and 1.2 draw the first two with the old letters, and the third makes new ones at
    // 1.2.
    const bool rests = std::exchange(drawn_->lastScale, scale) == scale;
    if (!rests) scale = drawn_->scale;
    if (drawn_->layout == layout_ && drawn_->paint == paint && drawn_->scale == scale &&
        !drawn_->mesh.outdated())
      return;
  }
  const auto modify = [this](std::span<Vertex> vertices) {
    for (const auto& component : object().components())
      if (auto* modifier = dynamic_cast<MeshModifier*>(component.get()); modifier && modifier->active())
        modifier->ModifyMesh(vertices);
  };
  drawn_ = std::make_shared<Drawn>(
      Drawn{layout_, paint, scale, scale, TextMesh(own.set, own.starts, paint, scale, modify)});
}

void Text::draw(Painter& painter) {
  const Affine& place = object().toWorld();
  const float scale = painter.pixelsPerUnit(place);
  if (text_.empty() || scale * fontSize < 1) return;  // a panel that waits is that small
  // The first mesh is made at least at the canvas scale, so a text that grows from tiny has sharp
  // letters to be drawn from.
  remake(drawn_ ? scale : std::max(scale, Canvas::scale()));
  if (drawn_->mesh.outdated()) remake(scale);  // its own letters have filled the last page
  drawn_->mesh.draw(painter, painter.onPixels(place));
}

// The margin is the same on each side: at size 30 with a visible outline of 3 and a shadow at (0,
// -3) it is 7.5 + 3 + 3 = 13.5.
Rect Text::bounds() const {
  const float around =
      fontSize / 4 + (outline.a > 0 ? outlineWidth : 0) + (shadow.a > 0 ? shadowAt.length() : 0);
  const Rect& text = layout().bounds;
  return {text.x - around, text.y - around, text.w + 2 * around, text.h + 2 * around};
}

bool Text::hits(Vec2 place) const {
  return touchable && object().has(hPointer) && (bounds().contains(place) || object().rect().contains(place));
}
