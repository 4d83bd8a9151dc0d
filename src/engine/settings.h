#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The player's settings: values by name, kept in one file of the data folder. Main thread only.
// Changes are written at the end of the frame and of the program.
class Settings {
 public:
  // What is missing, or of another type, gives the second value.
  static int64_t getInt(std::string_view key, int64_t otherwise = 0);
  static float getFloat(std::string_view key, float otherwise = 0);
  static std::string getText(std::string_view key, std::string_view otherwise = {});
  static bool has(std::string_view key);

  static void setInt(std::string_view key, int64_t value);
  static void setFloat(std::string_view key, float value);
  static void setText(std::string_view key, std::string_view value);
  static void remove(std::string_view key);
  static void removeAll();

  static void save();  // now, when something has changed
};
