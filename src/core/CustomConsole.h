#pragma once

#include <string>
#include <vector>

#include "engine/component.h"

// Keeps the newest entries of the log and prepares the lines of those that the panel shows.
class CustomConsole : public Component {
 public:
  static Ref<CustomConsole> instance;

  void updateFindType(int type);  // the choice in the panel's list; 0 for all
  void updateFindString(std::string text);
  void onFind();
  void clear();
  // The lines prepared since the last call.
  static std::vector<std::string> takeLines();

  void created() override;
  static void members(Class&);

 private:
  static void onReceiveLogMessage(const LogEntry& entry);

  Log::Subscription subscription;
};
