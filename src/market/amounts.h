#pragma once

#include <string>

// How the market writes its numbers.

std::string plainNumber(double number);      // "12.5", without zeros at its end
std::string hundredthsText(double number);   // "12.34", cut off, not rounded
std::string usedText(double use, int most);  // "2.50/10", "0/10"
