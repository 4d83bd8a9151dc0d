#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/component.h"

// Where the phone talks back to the game: answers of the channel, WeChat, payment and advertisements, and
// the player who comes back from somewhere else. It sits on "LoadGD" for the whole run.
class EventManager : public Component {
 public:
  static Ref<EventManager> instance;

  // Called once each, the last one first: when the player comes back, and after a payment.
  inline static std::vector<std::function<void()>> onFocusCallbacks, onPayCallbacks;
  inline static std::function<void()> shareBack;
  inline static bool ToShareCheck = false;  // the player has left the game since the last frame with focus
  inline static bool tolvanReady = false;   // the channel can be asked
  inline static std::function<void()> tolvanBack;  // called once when it can

  static void addFocusCallback(std::function<void()> callback);
  static void addPayCallback(std::function<void()> callback);
  static void SetShareBack(std::function<void()> callback);
  static void ShareOver();
  static void callExit();  // the channel asks the player and answers with onExit
  static void backToLogin();

  // --- The phone's answers, JSON texts ---
  void onInitBack(std::string resp);
  void onLogin(std::string resp);
  void onResp(std::string resp);
  void onPayBack(std::string resp);
  void onExit(std::string resp);
  void onStartNGAd();
  void OnRewardVideoComplete(std::string resp);
  void moveTaskToBack();
  void onPermission(std::string resp);

  void created() override;
  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void focusChanged(bool focused);
  void comeBack();

  bool needtocheckPayState = false;
  bool needCheckFocus = false;
};
