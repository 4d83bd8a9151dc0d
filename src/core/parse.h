#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How texts in tables and settings are taken apart.

// "a;b;" has three pieces, the last one empty; the empty text is one empty piece.
std::vector<std::string> split(std::string_view text, char separator);
std::string trimmed(std::string_view text);  // without blanks at its ends
std::string lowered(std::string text);       // A to Z become a to z

// A number with or without sign, blanks around it, and nothing else; none for anything else, or too big.
std::optional<int> wholeNumber(std::string_view text);
std::optional<int> wholeNumber(double number);
std::optional<double> decimalNumber(std::string_view text);

// And back, with all digits: 1000000 or 2.5.
std::string digits(double number);

// The same for steps that cannot go on without the number.
int needWholeNumber(std::string_view text);
float needDecimalNumber(std::string_view text);
