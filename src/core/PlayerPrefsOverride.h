#pragma once

#include <string>

#include "engine/class.h"

// Settings that each account on this device has for itself: every key stands behind the player's id.
struct PlayerPrefsOverride {
  static void DeleteKey(const std::string& key);
  static bool HasKey(const std::string& key);
  static float GetFloat(const std::string& key, float defaultValue = 0);
  static int GetInt(const std::string& key, int defaultValue = 0);
  static std::string GetString(const std::string& key, const std::string& defaultValue = "");
  static void SetFloat(const std::string& key, float value);
  static void SetInt(const std::string& key, int value);
  static void SetString(const std::string& key, const std::string& value);
  static void members(Class&);
};
