#pragma once

#include <span>

#include "engine/align.h"
#include "engine/graphic.h"

class Font;
struct Typeset;

// Written text. A box without a width makes it one line per paragraph.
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

  // Characters are counted in UTF-16 units of text(), markup included.
  struct Line {
    int first;  // character
    float width;
    float baseline;  // in the object's own units
  };
  const std::vector<Line>& lines() const;
  float preferredWidth() const;        // without wrapping
  float preferredHeight() const;       // at the present width
  Vec2 sizeWithin(float width) const;  // as large as it comes out when it may be that wide
  Vec2 placeOf(int character) const;   // the lower left corner of the line's box there
  int characterAt(Vec2 place) const;   // the nearest gap between two characters

  void redraw();  // what moves its characters has changed

  Text();
  void draw(Painter& painter) override;
  Rect bounds() const override;
  void copied(const Component&) override { redraw(); }

  static void members(Class&);

 private:
  struct Kept;  // the text as it was laid out and drawn last
  const Typeset& typeset() const;

  std::string text_;
  mutable std::shared_ptr<Kept> kept_;
};

// Moves the characters of the text on the same object.
class MeshModifier : public Component {
 public:
  // Four vertices for each character of text(), line ends and markup included; what can't be seen has no
  // area.
  virtual void ModifyMesh(std::span<Vertex> vertices) = 0;

  static void members(Class&);
};
