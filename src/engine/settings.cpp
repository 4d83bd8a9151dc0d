/*
 * Holds the settings in one JSON object, read from the file at first use. Setters change only
 * memory and raise `changed`; the end of the frame, the program's end or a direct call of save()
 * writes it all out.
 */
#include "engine/settings.h"

#include <nlohmann/json.hpp>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/time.h"

namespace {

using nlohmann::json;

Path file() {
  return dataFolder() / "settings.json";
}

json read() {
  const auto text = readFile(file());
  if (!text) {
    if (std::filesystem::exists(file())) keepAside(file(), "it can't be read");
    return json::object();
  }
  // With false, a broken text gives a discarded value instead of an exception, and that is no
  // object either.
  json values = json::parse(*text, nullptr, false);
  if (values.is_object()) return values;
  keepAside(file(), "it is no list of settings");
  return json::object();
}

bool changed = false;

json& values() {
  // Never deleted, so it is still there when AtExit saves, whatever the order in which statics are
  // destroyed.
  static json& all = *new json(read());
  return all;
}

void set(std::string_view key, json value) {
  json& kept = values()[std::string(key)];
  // The type counts too, because 1 and 1.0 compare equal in JSON. A new key starts as null and so
  // differs from what is set.
  if (kept == value && kept.type() == value.type()) return;
  kept = std::move(value);
  changed = true;
}

const json* find(std::string_view key) {
  const auto found = values().find(std::string(key));
  return found == values().end() ? nullptr : &*found;
}

// A disk may be full for a while. It is told each time, but not in every frame.
void saveChanges() {
  constexpr double pause = 5;  // seconds
  static double next = 0;
  if (!changed || Clock::seconds() < next) return;
  // Set before saving: if save() throws, the next try waits 5 seconds. After a success the pause
  // is lifted, so later changes are written at once.
  next = Clock::seconds() + pause;
  Settings::save();
  next = 0;
}

const bool saving = Loop::at(Phase::EndOfFrame, &saveChanges);
const struct AtExit {
  ~AtExit() { guarded(Settings::save); }
} atExit;

}  // namespace

int64_t Settings::getInt(std::string_view key, int64_t otherwise) {
  const json* value = find(key);
  // A stored 2.0 is no integer and gives `otherwise`, while getFloat accepts whole numbers too.
  return value && value->is_number_integer() ? value->get<int64_t>() : otherwise;
}

float Settings::getFloat(std::string_view key, float otherwise) {
  const json* value = find(key);
  return value && value->is_number() ? value->get<float>() : otherwise;
}

std::string Settings::getText(std::string_view key, std::string_view otherwise) {
  const json* value = find(key);
  return value && value->is_string() ? value->get<std::string>() : std::string(otherwise);
}

bool Settings::has(std::string_view key) {
  return find(key);
}

void Settings::setInt(std::string_view key, int64_t value) {
  set(key, value);
}

void Settings::setFloat(std::string_view key, float value) {
  set(key, value);
}

void Settings::setText(std::string_view key, std::string_view value) {
  set(key, value);
}

void Settings::remove(std::string_view key) {
  if (values().erase(std::string(key))) changed = true;
}

void Settings::removeAll() {
  values() = json::object();
  changed = true;
}

void Settings::save() {
  if (!changed) return;
  // Invalid UTF-8 in a text is replaced rather than making dump throw. `changed` is cleared only
  // after the writing, so a throw leaves the changes due.
  writeFile(file(), values().dump(1, ' ', false, json::error_handler_t::replace));
  changed = false;
}
