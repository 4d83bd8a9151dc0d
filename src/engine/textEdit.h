#pragma once

#include <algorithm>
#include <string>
#include <string_view>

// The caret and the selection in a text that is being edited. Characters are counted in UTF-16 units.
class TextEdit {
 public:
  explicit TextEdit(std::string& text) : text(text) {}

  int caret() const { return caret_; }
  int from() const { return std::min(caret_, anchor_); }  // of the selection
  int to() const { return std::max(caret_, anchor_); }
  std::string selected() const;

  void place(int caret, bool select = false);  // the selection grows to there, or ends
  void step(int way, bool select = false);     // -1 or 1, over a whole character
  void selectAll();

  // In place of the selection; what would make the text longer than `limit` is left out. 0 for no limit.
  void insert(std::string_view added, int limit = 0);
  void erase(int way);  // the selection, else the character before or behind the caret

 private:
  std::string& text;
  int caret_ = 0, anchor_ = 0;
};
