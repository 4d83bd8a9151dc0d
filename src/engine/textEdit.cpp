/*
 * Edits a string by bytes while caret and anchor count UTF-16 units, so each change converts to
 * bytes and back. The selection lies between the two, and is empty when they are equal.
 */
#include "engine/textEdit.h"

#include "engine/utf.h"

std::string TextEdit::selected() const {
  return std::string(Utf::part(text, from(), to()));
}

void TextEdit::place(int caret, bool select) {
  // The way through bytes puts a caret from inside a two-unit character onto its border; step()
  // relies on this when it goes back by one unit.
  caret_ = Utf::unitOf(text, Utf::byteOf(text, std::max(0, caret)));
  if (!select) anchor_ = caret_;
}

void TextEdit::step(int way, bool select) {
  if (!select && from() != to()) return place(way < 0 ? from() : to());
  size_t byte = Utf::byteOf(text, caret_);
  if (way > 0 && byte < text.size()) Utf::next(text, byte);
  place(way < 0 ? caret_ - 1 : Utf::unitOf(text, byte), select);
}

void TextEdit::selectAll() {
  anchor_ = 0;
  caret_ = Utf::length(text);
}

void TextEdit::insert(std::string_view added, int limit) {
  const size_t start = Utf::byteOf(text, from()), end = Utf::byteOf(text, to());
  text.erase(start, end - start);
  // The selection is gone by now, so its room counts: with limit 10 and 5 units left, 5 may be
  // added.
  if (limit > 0) added = Utf::part(added, 0, std::max(0, limit - Utf::length(text)));
  text.insert(start, added);
  caret_ = anchor_ = Utf::unitOf(text, start + added.size());
}

void TextEdit::erase(int way) {
  if (from() == to()) step(way, true);
  insert({});
}
