#pragma once

#include <span>

#include "engine/align.h"
#include "engine/graphic.h"

class Font;
class Typeset;

// Written text. In a box without a width it has one line for each paragraph.
class Text : public Graphic {
 public:
  const std::string& text() const { return text_; }
  void setText(std::string text);

  std::shared_ptr<const Font> font;  // without one, the font that the content brings
  float fontSize = 30;
  bool bold = true;
  bool italic = false;
  Align align = Align::Center;
  float lineSpacing = 1;
  bool wrap = true;     // at the width of the box
  bool cut = false;     // leaves out the lines that don't fit the height
  float leastSize = 0;  // a text that doesn't fit gets smaller, down to this size; 0 for never
  // Understands <color=#ff0000>, <size=40>, <b> and <i>, each with its end. Off for the texts of players.
  bool markup = true;

  Color outline{1, 1, 1, 0};
  float outlineWidth = 3;
  Color shadow{0, 0, 0, 0};
  Vec2 shadowAt{0, -3};

  Text() { color = {0.478f, 0.29f, 0.129f, 1}; }

  // Characters are counted in UTF-16 units of text(), markup included.
  struct Line {
    int first;  // character
    float width;
    float baseline;  // in the object's own units
  };
  const std::vector<Line>& lines() const;
  float preferredWidth() const;         // without wrapping
  float preferredHeight() const;        // at the present width
  Vec2 sizeWithin(float width) const;   // as it comes out when it may be that wide; 0 for any width
  Rect gapBefore(int character) const;  // as high as the line, without a width
  int gapAt(Vec2 place) const;          // the character behind the nearest gap

  void redraw();  // what moves its characters has changed

  void draw(Painter& painter) override;
  Rect bounds() const override;
  // A text alone takes no touch from what lies below, unless it is a button itself.
  bool hits(Vec2 place) const override;

  static void members(Class&);

 private:
  struct Layout;
  struct Drawn;
  Typeset typeset(float size, float width) const;
  const Layout& layout() const;
  void remake(float pixelsPerUnit);

  std::string text_;
  // Kept while nothing changes.
  mutable std::shared_ptr<Layout> layout_;
  std::shared_ptr<Drawn> drawn_;
};

// Moves the characters of the text on the same object.
class MeshModifier : public Component {
 public:
  // Four vertices for each character of text(), line ends and markup included; what can't be seen has no
  // area.
  virtual void ModifyMesh(std::span<Vertex> vertices) = 0;

  static void members(Class&);
};
