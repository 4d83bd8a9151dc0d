#include "core/PlayerPrefsOverride.h"

#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/settings.h"

MEMBERS(PlayerPrefsOverride, void, DeleteKey, HasKey, GetFloat, GetInt, GetString, SetFloat, SetInt,
        SetString)

namespace {

std::string own(const std::string& key) {
  return std::to_string(Tarn::UserData::userId) + key;
}

}  // namespace

void PlayerPrefsOverride::DeleteKey(const std::string& key) {
  HOTFIX(key);
  Settings::remove(own(key));
}

bool PlayerPrefsOverride::HasKey(const std::string& key) {
  HOTFIX_VALUE(key);
  return Settings::has(own(key));
}

float PlayerPrefsOverride::GetFloat(const std::string& key, float defaultValue) {
  HOTFIX_VALUE(key, defaultValue);
  return Settings::getFloat(own(key), defaultValue);
}

int PlayerPrefsOverride::GetInt(const std::string& key, int defaultValue) {
  HOTFIX_VALUE(key, defaultValue);
  return int(Settings::getInt(own(key), defaultValue));
}

std::string PlayerPrefsOverride::GetString(const std::string& key, const std::string& defaultValue) {
  HOTFIX_VALUE(key, defaultValue);
  return Settings::getText(own(key), defaultValue);
}

void PlayerPrefsOverride::SetFloat(const std::string& key, float value) {
  HOTFIX(key, value);
  Settings::setFloat(own(key), value);
}

void PlayerPrefsOverride::SetInt(const std::string& key, int value) {
  HOTFIX(key, value);
  Settings::setInt(own(key), value);
}

void PlayerPrefsOverride::SetString(const std::string& key, const std::string& value) {
  HOTFIX(key, value);
  Settings::setText(own(key), value);
}
