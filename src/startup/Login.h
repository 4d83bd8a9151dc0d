#pragma once

#include <nlohmann/json_fwd.hpp>

#include "engine/http.h"
#include "engine/lap.h"
#include "engine/object.h"
#include "engine/routine.h"
#include "startup/LoginWidgets.h"

class Image;
class InputField;
class ServiceReply;

// The window that leads the player from the agreement to his town: agreement and notices, the account, the
// real name, the game server. What its last step has brought is kept in LoginSession.
class Login : public LoginWidgets {
 public:
  inline static Ref<Login> instance;

  // --- The window, in Login.cpp ---
  void init();
  void showToNext();  // ready: the player may choose how to log in
  std::string GetID() const { return recordID; }
  void updateProgress(int progress);

  void onClickLogin();
  void onClickRegister();
  void onClickResetPwd();
  void closePanel();
  void closeResetPanel();
  void closeLoginPanel();
  void loginLogic(int type);  // 1: with the account box, 0: with the register box
  void getLoginRecord();
  void setPwdVisible(int type);  // 0: account box, 1: register box, 2: reset box
  void clearIDMsg();
  void clearPWDMsg();
  void clearRegisterIDMsg();
  void clearRegisterPwdMsg();
  void clearRegisterPhoneMsg();
  void clearResetPwdMsg();
  void clearResetPhoneMsg();
  void onClickCopyQQ();
  void onClickCopyPhone();

  // What may be typed: false, and why not.
  static bool accountRegulationCheck(std::string account, std::string& msg);
  static bool pwdRegulationCheck(std::string pwd, std::string& msg);
  static bool phoneRegulationCheck(std::string phone, std::string& msg);
  static bool vCodeRegulationCheck(std::string code, std::string& msg);
  bool inputRegulation(std::string& msg);
  // The phone to which a code is on its way; none when it would have come by now.
  std::string awaitsCodeAt() const { return vcodecdtime > 0 ? codePhone : ""; }

  // --- Accounts of the channel and of WeChat, in Login.channels.cpp ---
  static void initTolvan();
  static void initTolvanAD();
  static void initTaptap();  // for a script
  void autoLoginCheck();
  void onClickLoginTolvan();
  void onClickWXLogin();
  void onClickTaptapLogin();  // likewise
  void onLogin(std::string resp);
  void onWXResp(std::string resp);
  void onClickLogout();

  // --- The account service, in Login.account.cpp ---
  void onSdkHttpCallback(std::string ret);
  void onClickRequestVCode(int type);  // 0: register box, 1: reset box
  void onClickRequestResetPwd();

  // --- Agreement and notices, in Login.agreement.cpp ---
  void checkAgreementState(std::function<void()> callback);
  void showNetError(std::function<void()> callback);
  void showAgreement(std::string content, float time);
  void showAgreement();
  void onClickAgree();
  void onClickAgreeCancel();
  void onClickAgreeOK();
  void onClickAgreeNo();
  void onAgreementValueChanged();  // for a script
  void checkUpdateNotice(bool needNext);
  void onClickNotice();
  void onClickNoticeConfirm();

  // --- The real name, in Login.realName.cpp ---
  void OnInputFieldValueChang();
  static bool ncNameRegulationCheck(std::string name, std::string& msg);
  static bool ncCodeRegulationCheck(std::string code, std::string& msg);
  void onClickRequestRealnameCheck();
  void autoRealnameNext();
  void onCloseNameCheckWnd();
  void leaveNameCheck();  // to log in as somebody else
  void showNcAgreementWnd();
  void setNcAgreementWnd();

  // --- The way into the game, in Login.game.cpp ---
  void onGameHttpLoginCallback(std::string ret);
  void toGameScene();
  static void clearToken();

  void started() override;
  void frame(float seconds) override;

  static void members(Class&);

 private:
  // Every request is answered, with no text when no reply came in time.
  using Answered = void (Login::*)(std::string);
  void request(const std::string& url, const nlohmann::ordered_json& body, Answered answered,
               const HttpHeaders& header = {}, const char* method = "POST");
  void askAccountService(const char* api, const nlohmann::ordered_json& body, Answered answered,
                         const HttpHeaders& header = {});
  void askRouteService(const char* api, const nlohmann::ordered_json& body, Answered answered);
  void exchangeCode(const char* api, const std::string& code, Answered answered);

  bool switching() const { return waitforback || btncdtime > 0; }
  bool agreed();
  void playMusic();
  Routine playMusicWhenKnown();
  void setReadable(InputField& input, Image& eye, bool readable);
  void clear(InputField& input);
  Routine waitForTolvan();

  void remember(const std::string& account, const std::string& password);
  void sendLogin(const std::string& account, const std::string& password);
  void sendRegistration(const std::string& account, const std::string& password);
  void onRegisterCallback(std::string ret);
  void onChannelCallback(std::string ret);
  bool enterAccount(const ServiceReply& reply);
  void onVCodeCallback(std::string ret);
  void onResetPwdCallback(std::string ret);
  void countDownCode(float seconds);

  void onAgreementCallback(std::string ret);
  void openAgreement(const std::string& content, bool mustChoose);
  void countDownAgreement(float seconds);
  void onNoticeCallback(std::string ret);
  bool showNotice(const std::string& list);

  void openNameCheck();
  void onRealnameCallback(std::string ret);
  void starSpine(std::string animation);

  void enterRoute();
  bool followRoute(const ServiceReply& reply);
  bool connect(const ServiceReply& reply);
  Routine awaitServer();

  bool waitforback = false;        // a reply is awaited that decides what comes next
  float btncdtime = 0;             // seconds until a button works again
  float vcodecdtime = 0;           // until the next code may be asked for
  std::string codePhone;           // to which the last one was sent
  Lap lap;                         // these go on in a pause
  float agreementConfirmTime = 0;  // until the agreement may be answered
  float timeout = 0;               // until the reply about agreement or notices comes too late
  int agreeVersion = -1;
  bool passwordKept = false;  // the account box shows dots for one that the player hasn't typed now
  bool isregister = false;    // the reply at hand is to a registration
  bool isChannel = false;     // or to the channel's ticket
  bool ownAccount = false;    // the town isn't found through the channel
  std::string tempacc;        // what was typed for it
  std::string recordID;       // the remembered account
  std::string tempSdkToken;   // of the account whose real name is checked
  Routine waitTryLogin;
  bool toGameFlag = false;
  std::function<void()> afterAgreement;
  bool noticeLeadsOn = false;
};
