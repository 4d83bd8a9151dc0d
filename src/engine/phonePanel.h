#pragma once

#include <functional>

#include "engine/button.h"
#include "engine/press.h"
#include "engine/text.h"

// The phone's own window over the game: a question, which may be about money, and its choices, from the first
// to the last.
class PhonePanel : public Priced {
 public:
  Bound<Text> question;
  Bound<Button> choice;  // copied for each of them

  static PhonePanel& open(const std::string& question, const std::vector<std::string>& choices,
                          std::function<void(size_t)> chosen);
  void setShown(bool shown);  // takes the touches either way
  void close();

  static void members(Class&);
};
