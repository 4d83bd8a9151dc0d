#pragma once

#include <set>
#include <string>
#include <vector>

#include "game/Welfare.names.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class OnLineMnanger;
class SignManager;
class SourcePanel;
class WeekPanel;
class WelfareTab;

// Presents for those who come back: for signing in day by day, and for time spent online. The server says
// which of them there are, and each has a tab.
class WelfareManager : public BaseWindow {
 public:
  struct Present {
    enum : int { Week = 1, Cumulative, Daily, Online };
  };
  // How a day or a box stands.
  struct WELFARE_STATE {
    enum : int { hasSign = 1, canSign, canNotSign, timeOver };
  };
  using Group = Shared<const SignTypeInfo>;

  static Ref<WelfareManager> instance;
  static Shared<const SginTypeListRes> signTypeInfos;  // none before the server has told them
  inline static bool autoShow = false;  // the window has shown itself, or will once the town has appeared
  Bound<SceneObject> newWelfareToggleGroup;  // the tabs
  Ref<WelfareTab> currentBtn;
  Group weekBaseInfo, monthBaseInfo, accruedMonthBaseInfo;  // seven days, cumulative, daily
  std::vector<Ref<SceneObject>> Panels;                     // in the order of Present
  std::set<int> waiting;                                    // presents with something to take
  Bound<WeekPanel> weekPanel;
  Bound<SourcePanel> sourcePanel;
  Bound<SignManager> signManager;
  Bound<OnLineMnanger> onLineMnager;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void checkNeedAutoShow(const SginGroupListRes& reply);
  static void requestSignList(int group);
  // Claims a day and asks how a group stands then, since a claim has no reply of its own.
  enum class Repay { None, Video, Items };
  static void claimDay(int group, int day, Repay repay, int thenAsk);
  static void ask(const Group& group);  // if it is known
  static bool mayClaim(MSG claim);      // not within 300 ms of the last one
  static void Clear();

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void InitPanelStates();  // makes the tabs anew
  void UpdateMsg();        // asks how everything stands
  void askAgain() override { UpdateMsg(); }
  void UpdateSginGroup(const SginGroupListRes& reply);
  void mark(int present, bool waits);  // on its tab: something can be taken
  std::string GetNowTime();            // the server's date
  void onClickHelp(int type);
  void OnClickCloseWelfarePanel();

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void closed() override;

 private:
  Bound<SceneObject> newTab;
};
