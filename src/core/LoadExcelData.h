#pragma once

#include "engine/component.h"

// Starts the load of the tables, once per run, and refuses requests that come too soon after each other.
class LoadExcelData : public Component {
 public:
  inline static bool finished = false;

  static void LoadGameData();

  // Whether the key was last allowed long enough ago: rate times 300 ms. In cooldown.cpp; mayAsk() is the
  // short form.
  static bool AddLockMessageDic(int key, int64_t time, float rate, bool updateTime);
  static bool AddLockMessageDic(const std::string& key, int64_t time, float rate, bool updateTime);
  static void RemoveLockMessageDic(int key);
  static void clearLockMessages();  // those by number, at a logout
  static int64_t now();             // milliseconds for the first two

  void started() override;
  static void members(Class&);
};
