#include "spare/TextSpaceCtrl.h"

#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/object.h"
#include "engine/painter.h"
#include "engine/utf.h"

MEMBERS(TextSpaceCtrl, MeshModifier, fSpacing, toUpdate)

// Lines break at blanks that may break; here they are to be filled instead.
void TextSpaceCtrl::toUpdate() {
  HOTFIX(this);
  Text* label = get<Text>();
  if (!label || label->text() == cache) return;
  std::string text = cache = label->text();
  for (size_t blank = 0; (blank = text.find(' ', blank)) != text.npos;) text.replace(blank, 1, "\u00A0");
  if (text != cache) label->setText(text);
}

TextSpaceCtrl::HorizontalAligmentType TextSpaceCtrl::placement(const Text& label) {
  return HorizontalAligmentType(int(label.align) % 3);
}

void TextSpaceCtrl::ModifyMesh(std::span<Vertex> vertices) {
  const Text* label = get<Text>();
  if (!label || fSpacing == 0) return;
  // Widths are counted in halves of a Chinese character.
  const float width = object().rect().w, half = label->fontSize / 2;
  const int capacity = int(width / half);
  if (capacity < 2) return;
  const std::u16string text = Utf::to16(label->text());

  std::vector<int> steps;  // by which each character of the line moves; those of a number move together
  bool afterDigit = false;
  for (size_t start = 0, at = 0;; start = text[at] == '\n' ? at + 1 : at) {
    steps.clear();
    int step = 0, used = 0;
    for (at = start;; ++at) {
      if (at == text.size()) return;  // the last line stays as it is
      const bool digit = utils::isNumber(Utf::from16(text.substr(at, 1)));
      steps.push_back(step);
      if (!digit || (step > 0 && digit != afterDigit)) ++step;
      const int wide = text[at] < 0x800 ? 1 : 2;
      if (text[at] == '\n' || used + wide > capacity) break;
      used += wide;
      afterDigit = digit;
    }
    steps.pop_back();  // the character that ends the line
    const float left = width - float(used) * half;
    if (step < 3 || left >= label->fontSize || steps.empty()) continue;
    const float shift = placement(*label) == Left ? 0 : placement(*label) == Center ? left / 2 : left;
    for (size_t i = 0; i < steps.size(); ++i)
      for (size_t corner = 4 * (start + i); corner < std::min(4 * (start + i + 1), vertices.size()); ++corner)
        vertices[corner].at.x += left / float(step - 2) * float(steps[i]) - shift;
  }
}
