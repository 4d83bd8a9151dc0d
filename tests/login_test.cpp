// The login window as the player sees it: against the local server, by touch.
#include "startup/Login.h"

#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "engine/audio.h"
#include "engine/desktopPhone.h"
#include "engine/files.h"
#include "engine/keyboard.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "main/Setting.h"
#include "server/accounts.h"
#include "server/logs.h"
#include "startup/EventManager.h"
#include "startup/LoginSession.h"
#include "startup/desktop.h"
#include "startup/secrets.h"
#include "tests/support/play.h"

using testing::HasSubstr;

class LoginWindow : public Play {
 protected:
  Accounts& accounts = server.of<Accounts>();
  Account& xiaomai = accounts.addReady("xiaomai", "wheat-2046");

  bool shows(const std::string& nameOrText) {
    return until([&] { return bool(seen(nameOrText)); });
  }
  void press(const std::string& nameOrText) {
    ASSERT_TRUE(shows(nameOrText)) << nameOrText;
    frames(0.5f);
    click(nameOrText);
  }
  void fill(const std::vector<std::pair<std::string, std::string>>& fields) {
    for (const auto& [field, text] : fields) type(field, text);
  }

  // As if the program had just been started.
  void start() {
    Setting::StaticClear();
    Tarn::CommonVariable::resetOver();
    Scene::load("LaunchScene");
    ASSERT_TRUE(until([] { return Scene::current() == "LaunchScene"; }));
  }
  // As far as the player chooses how to log in.
  void startReady() {
    Settings::setInt("agreementVersion", 1);
    server.of<Route>().notices.clear();
    start();
    ASSERT_TRUE(shows("进入小镇"));
  }
  // All but the code and the tap on "注 册".
  void fillRegistration(const std::string& password = "mountain7") {
    startReady();
    press("账号登录");
    press("注册新账号");
    fill({{"registerIdText", "dashan"},
          {"registerPwdText", password},
          {"registerPhoneNumText", "13800000001"}});
  }
  void logIn(const std::string& account, const std::string& password) {
    press("账号登录");
    fill({{"idText", account}, {"psText", password}});
    click("登 录");
  }
  bool inTown() {
    return until([] { return Scene::current() == "MapScene" && seen("headImg") && !seen("fadeCover"); }, 60);
  }
  std::string lastCode() {
    frames(0.1f);  // until the request has arrived
    return server.of<Messages>().codes.back().code;
  }
  // What the window asks for next, asked once before: as if the answer to that had been lost.
  void losesAnswer(const std::string& api, const nlohmann::json& body) {
    fetch({Tarn::CommonVariable::sdkHttpBase + api, "POST", {}, body.dump()});
  }
};

// --- Before the login ---

TEST_F(LoginWindow, HasTheAgreementAcceptedOncePerVersion) {
  start();
  ASSERT_TRUE(shows("agreementNode"));
  picture("login_agreement");
  click("不同意");
  fill({{"idText", "xiaomai"}, {"psText", "wheat-2046"}});
  click("登 录");
  ASSERT_TRUE(shows("请先阅读并同意用户协议"));

  start();
  press("同意");
  ASSERT_TRUE(shows("秋收季开始啦"));
  picture("login_notice");
  click("知道了");
  ASSERT_TRUE(shows("进入小镇"));
  frames(1);
  picture("login_ready");
  click("账号登录");
  press("《用户协议》");  // to read it again
  ASSERT_TRUE(seen("agreementOk"));
  click("agreementOk");
  EXPECT_FALSE(seen("agreementNode"));

  start();
  ASSERT_TRUE(shows("秋收季开始啦"));  // straight away
  server.of<Route>().agreementVersion = 2;
  start();
  EXPECT_TRUE(shows("agreementNode"));
}

// Whoever has refused may still tick the box, and isn't asked again.
TEST_F(LoginWindow, TakesATickForTheAgreement) {
  start();
  press("不同意");
  press("loginToggle");
  logIn("xiaomai", "wheat-2046");
  ASSERT_TRUE(inTown());
  server.of<Route>().notices.clear();
  start();
  EXPECT_TRUE(shows("进入小镇"));
  EXPECT_FALSE(seen("agreementNode"));
}

TEST_F(LoginWindow, AsksForTheAgreementUntilItComes) {
  const std::string path = "/velmora/route/agreement", failed = "网络连接失败，请点击确定重试。";
  server.answerInstead(path, WebAnswer{R"({"version": "soon", "content": ""})"});
  start();
  ASSERT_TRUE(shows(failed));
  picture("login_offline");
  server.answerInstead(path, WebAnswer{"", 0});
  press("确定");
  frames(0.5f);
  ASSERT_TRUE(shows(failed));
  server.answerInstead(path, {});
  press("确定");
  EXPECT_TRUE(shows("agreementNode"));
}

// --- What may be typed ---

TEST(LoginRules, SayWhatIsWrong) {
  using Check = bool (*)(std::string, std::string&);
  const Check account = &Login::accountRegulationCheck, password = &Login::pwdRegulationCheck,
              phone = &Login::phoneRegulationCheck, code = &Login::vCodeRegulationCheck,
              card = &Login::ncCodeRegulationCheck;
  const char *badPassword = "密码格式错误，应由6-20位数字字母或半角符号组成", *badPhone = "手机号码格式错误";
  const struct {
    Check check;
    const char *text, *message;
  } cases[] = {
      {account, "", "账号不能为空"},
      {account, "小麦小麦小", "账号格式错误，应由6-20位数字或字母组成"},
      {account, "小麦小麦小麦", ""},  // characters count, not bytes
      {password, "", "密码不能为空"},
      {password, "12345", badPassword},
      {password, "123456", ""},
      {password, "12345678901234567890", ""},
      {password, "123456789012345678901", badPassword},
      {password, "12345６", badPassword},
      {phone, "12345", badPhone},
      {phone, "138 0000 0000", badPhone},
      {phone, "13800000000000000000", ""},
      {code, "", "验证码不能为空"},
      {card, "11010119900101123", "身份证号格式错误"},
      {card, "11010119900101123x", ""},
      {card, "110101900101123", ""},
  };
  for (const auto& one : cases) {
    std::string message;
    EXPECT_EQ(one.check(one.text, message), !*one.message) << one.text;
    EXPECT_EQ(message, one.message) << one.text;
  }
}

// --- The roads into the town ---

TEST_F(LoginWindow, RegistersANewPlayerAndChecksHisName) {
  fillRegistration();
  click("获取验证码");
  EXPECT_TRUE(shows("再次获取(59秒)"));
  type("code", "000000");
  click("注 册");
  ASSERT_TRUE(shows("验证码错误或已过期"));
  picture("login_register");
  frames(1);
  type("code", lastCode());
  click("注 册");

  ASSERT_TRUE(shows("NameCheckWnd"));
  fill({{"ncNameText", "李大山"}, {"ncCodeText", "证1101012024010112ab"}});
  EXPECT_TRUE(seen("1101012024010112")) << "no letter but X can be typed";
  click("提交认证");
  ASSERT_TRUE(shows("身份证号格式错误"));
  type("ncCodeText", "110101202401011231");
  click("提交认证");
  ASSERT_TRUE(shows("请先同意实名认证协议"));
  click("《实名认证协议》");
  frames(0.5f);
  picture("login_name_agreement");
  click("我知道了");
  click("ncAgreementToggle");
  click("提交认证");
  ASSERT_TRUE(shows("未满8周岁，暂时不能进入游戏"));
  picture("login_name");
  type("ncCodeText", "110101199001011234");
  click("提交认证");
  ASSERT_TRUE(shows("实名认证成功"));
  ASSERT_TRUE(inTown());
  EXPECT_EQ(Settings::getText("ID"), "dashan");
  EXPECT_EQ(Secrets::get("PW"), "");
}

TEST_F(LoginWindow, WhoHasNotHeardOfHisRegistrationTriesAgain) {
  fillRegistration();
  click("获取验证码");
  type("code", lastCode());
  losesAnswer("/login/1.0/phone/register",
              {{"account", "dashan"}, {"pw", "mountain7"}, {"phone", "13800000001"}, {"code", lastCode()}});
  click("注 册");
  EXPECT_TRUE(shows("NameCheckWnd"));

  fillRegistration("another-one");
  type("code", "000000");
  click("注 册");
  EXPECT_TRUE(shows("该账号已被注册"));
}

TEST_F(LoginWindow, TheAgreementCanBeAcceptedWhereItIsAskedFor) {
  startReady();
  press("账号登录");
  click("loginToggle");
  press("注册新账号");
  fill({{"registerIdText", "dashan"}});
  click("注 册");
  ASSERT_TRUE(shows("请先阅读并同意用户协议"));
  frames(1);
  click("loginToggle");
  click("注 册");
  EXPECT_TRUE(shows("密码不能为空"));
  EXPECT_TRUE(shows("dashan"));
}

TEST_F(LoginWindow, LetsAnotherPlayerInAfterALogout) {
  accounts.addReady("fisher", "old-net-1");
  startReady();
  logIn("xiaomai", "wheat-2046");
  ASSERT_TRUE(inTown());
  picture("login_town");
  EXPECT_EQ(Tarn::UserData::UserId(), xiaomai.id);

  click("headImg");
  press("返回登录");
  ASSERT_TRUE(shows("是否返回登录界面"));
  click("btnConfirm");
  ASSERT_TRUE(shows("进入小镇"));
  EXPECT_EQ(Secrets::get("accountToken"), "");
  EXPECT_FALSE(seen("btnLogout"));
  logIn("fisher", "old-net-1");
  ASSERT_TRUE(inTown());
  EXPECT_EQ(Tarn::UserData::UserId(), xiaomai.id + 1);
}

TEST_F(LoginWindow, RemembersTheAccountOnlyWhenAskedTo) {
  startReady();
  press("账号登录");
  click("recordToggle");
  fill({{"idText", "xiaomai"}, {"psText", "wheat-2046"}});
  click("登 录");
  ASSERT_TRUE(inTown());
  start();
  press("账号登录");
  picture("login_account");
  EXPECT_FALSE(seen("wheat-2046"));
  press("登 录");  // filled in
  ASSERT_TRUE(inTown());

  start();
  press("账号登录");
  click("recordToggle");
  click("登 录");
  ASSERT_TRUE(inTown());
  start();
  press("账号登录");
  click("登 录");
  EXPECT_TRUE(shows("账号不能为空"));
}

TEST_F(LoginWindow, ShowsThePasswordOnlyToWhoeverTypesIt) {
  Settings::setText("ID", "xiaomai");
  Settings::setText("LoginToggle", "true");
  Secrets::set("PW", "wheat-2046");
  startReady();
  press("账号登录");
  click("psText");
  Keyboard::type("7");
  frames();
  click("eye");
  frames();
  EXPECT_FALSE(seen("wheat-2046") || seen("wheat-20467"));
  type("psText", "own-word-1");
  EXPECT_TRUE(seen("own-word-1"));
}

TEST_F(LoginWindow, KeepsNoPasswordThatNobodyAskedToKeep) {
  Secrets::set("PW", "of-the-last-player");
  startReady();
  press("账号登录");
  ASSERT_TRUE(seen("recordToggle"));  // off, as nobody has switched it on
  fill({{"idText", "xiaomai"}, {"psText", "wheat-2046"}});
  click("登 录");
  ASSERT_TRUE(inTown());
  EXPECT_EQ(Secrets::get("PW"), "");
  EXPECT_EQ(Settings::getText("token"), "");
}

// The second player gets no answer about himself.
TEST_F(LoginWindow, NothingOfTheLastAccountIsLeft) {
  startReady();
  logIn("xiaomai", "wheat-2046");
  ASSERT_TRUE(inTown());
  using Tarn::UserData;
  UserData::WxOpenId = UserData::WxUnionId = "xiaomai's";
  UserData::MiniShopTag = true;
  EventManager::backToLogin();
  frames(1);
  EXPECT_EQ(UserData::WxOpenId + UserData::WxUnionId + UserData::AccountToken, "");
  EXPECT_EQ(UserData::AccountId, 0);
  EXPECT_FALSE(UserData::MiniShopTag);
}

TEST_F(LoginWindow, HasMusicFromTheFirstOneOnAsLoudAsItWasLast) {
  Settings::setFloat("0bgmvolume", 0.25f);
  startReady();
  frames(1);
  const Ref<SceneObject> track = Scene::find("BkMusic");
  ASSERT_TRUE(track);
  EXPECT_TRUE(track->get<AudioSource>()->playing());
  EXPECT_EQ(track->get<AudioSource>()->volume, 0.25f);
}

TEST_F(LoginWindow, LetsThePlayerOutOfTheRealNameWindow) {
  accounts.addReady("stranger", "no-name-yet").verified = false;
  startReady();
  logIn("stranger", "no-name-yet");
  ASSERT_TRUE(shows("NameCheckWnd"));
  picture("login_name_way_out");
  click("换个账号登录");
  EXPECT_FALSE(seen("NameCheckWnd"));
  frames(1);
  logIn("xiaomai", "wheat-2046");
  EXPECT_TRUE(inTown());
}

// Its scene is missing, what stands there is damaged, and the content server is away.
TEST_F(LoginWindow, TriesAgainToLoadTheTown) {
  const std::string failed = "小镇加载失败，请检查网络后重试";
  startReady();
  for (const auto& file : std::filesystem::directory_iterator(dataFolder() / "bundles")) {
    const std::string name = file.path().filename();
    const bool scene = name.starts_with("Scene-");
    if (!scene && !name.starts_with("Prefab_Map-")) continue;
    server.answerInstead("/ServerData/" + name, WebAnswer{"", 404});
    scene ? void(std::filesystem::remove(file)) : writeFile(file, std::string(file.file_size(), ' '));
  }
  logIn("xiaomai", "wheat-2046");
  for (const char* bundle : {"Scene-", "Prefab_Map-"}) {
    ASSERT_TRUE(shows(failed)) << bundle;
    for (const auto& file : std::filesystem::directory_iterator(programFolder() / "content"))
      if (const std::string name = file.path().filename(); name.starts_with(bundle))
        server.answerInstead("/ServerData/" + name, {});
    press("重试");
    ASSERT_TRUE(until([&] { return !seen(failed); }));
  }
  EXPECT_TRUE(inTown());
}

TEST_F(LoginWindow, ShowsNobodyElsesCode) {
  Desktop::receiveMessagesFrom(server.address());
  std::vector<std::string> told;
  DesktopPhone::chooseBy(
      [&](const std::string& text, const Phone::Texts&) { return told.push_back(text), 0; });
  fillRegistration();
  fetch({Tarn::CommonVariable::sdkHttpBase + "/login/1.0/check/code/send",
         "POST",
         {},
         R"({"phone": "13800000002", "module": "register"})"});
  click("获取验证码");
  frames(3);
  EXPECT_THAT(told, testing::ElementsAre(HasSubstr(lastCode())));
}

TEST_F(LoginWindow, NobodyWaitsForTheCodeOfAPhoneWithoutAnAccount) {
  startReady();
  press("账号登录");
  press("忘记密码？");
  type("resetPhoneNumText", "13800000009");
  click("获取验证码");
  frames(0.5f);
  EXPECT_THAT(fetch({server.address() + "/phone/messages?phone=13800000009"}).body,
              HasSubstr("这个手机号还没有注册账号"));
}

TEST_F(LoginWindow, WhoHasNotHeardOfHisNewPasswordTriesAgain) {
  xiaomai.phone = "13800000002";
  startReady();
  press("账号登录");
  press("忘记密码？");
  type("resetPhoneNumText", "13800000002");
  click("获取验证码");
  fill({{"code", lastCode()}, {"resetPwdText", "barley-88"}});
  losesAnswer("/login/1.0/phone/pw/updatePw",
              {{"pw", "barley-88"}, {"phone", "13800000002"}, {"code", lastCode()}});
  click("确认修改");
  EXPECT_TRUE(shows("密码重置成功"));
}

TEST_F(LoginWindow, ResetsAForgottenPassword) {
  xiaomai.phone = "13800000002";
  startReady();
  press("账号登录");
  press("忘记密码？");
  type("resetPhoneNumText", "13800000002");
  click("获取验证码");
  ASSERT_TRUE(shows("再次获取(59秒)"));
  picture("login_reset");
  fill({{"code", lastCode()}, {"resetPwdText", "barley-88"}});
  click("确认修改");
  ASSERT_TRUE(shows("密码重置成功"));
  fill({{"idText", "xiaomai"}, {"psText", "barley-88"}});
  click("登 录");
  EXPECT_TRUE(inTown());
}

TEST_F(LoginWindow, WaitsForTheChannel) {
  const std::string failed = "登录失败，请稍后重试";
  DesktopPhone::on("initTolvan", [](const Phone::Texts&) { return Value(); });  // takes its time
  startReady();
  EventManager::tolvanReady = false;
  click("进入小镇");
  EXPECT_FALSE(seen("toNextTip"));
  frames(4.5f);
  EXPECT_FALSE(seen(failed));
  ASSERT_TRUE(shows(failed));

  press("进入小镇");
  frames(4.5f);
  int logins = 0;
  DesktopPhone::on("TolvanLogin", [&](const Phone::Texts&) { return ++logins, Value(); });
  Phone::answer("LoadGD", "onInitBack");
  frames(5);
  EXPECT_FALSE(seen(failed)) << "the channel was ready in time";
  EXPECT_EQ(logins, 1);
  ASSERT_TRUE(shows("账号登录")) << "the channel may never answer";
  Phone::answer("LoadGD", "onLogin", R"({"code": 3})");
  ASSERT_TRUE(shows("登录失败：3"));
  Phone::answer("LoadGD", "onLogin", "nonsense");
  ASSERT_TRUE(shows(failed));
  ASSERT_TRUE(seen("进入小镇"));
  Phone::answer("LoadGD", "onLogin", R"({"code": 0, "sid": "阿禾/a+b&c=d e%20"})");
  ASSERT_TRUE(inTown());
  EXPECT_TRUE(accounts.with(&Account::channel, "阿禾"));
}

TEST_F(LoginWindow, TheChannelOffersEveryTownThatWasBegunHere) {
  const auto enterBy = [&](const std::string& choice) {
    DesktopPhone::chooseBy([choice](const std::string&, const Phone::Texts& choices) {
      return size_t(std::ranges::find(choices, choice) - choices.begin());
    });
    startReady();
    click("进入小镇");
    ASSERT_TRUE(inTown()) << choice;
  };
  enterBy("");  // the first time without a question
  const int first = Tarn::UserData::userId;
  server.player(first).name = "云上小镇";
  enterBy("开始新的小镇");
  EXPECT_NE(Tarn::UserData::userId, first);
  enterBy("回到云上小镇（12级）");
  EXPECT_EQ(Tarn::UserData::userId, first);

  for (int i = 0; i < 5; ++i) {
    Account& other = accounts.add();
    other.channel = i ? str("邻居", i) : "\xff";  // a code that is no text hides nobody's town
    server.player(other.id).name = str("第", i, "个小镇");
  }
  DesktopPhone::chooseBy(nullptr);  // by touch
  startReady();
  click("进入小镇");
  ASSERT_TRUE(shows("更多小镇"));
  picture("login_towns");
  click("更多小镇");
  ASSERT_TRUE(shows("回到第4个小镇（12级）"));
  EXPECT_FALSE(seen("更多小镇"));
}

TEST_F(LoginWindow, ASilentChannelStopsNobody) {
  const std::string slow = "正在寻找这里的小镇……";
  startReady();
  server.setDelay(3);
  click("进入小镇");
  frames(1);
  ASSERT_TRUE(seen(slow));
  picture("login_slow_channel");
  click("取消");
  frames(5);
  EXPECT_FALSE(seen(slow));
  ASSERT_TRUE(seen("进入小镇")) << "the late answer logs nobody in";

  server.setDelay(20);  // longer than anybody waits
  click("进入小镇");
  ASSERT_TRUE(shows("再试一次"));
  server.setDelay(0);
  click("再试一次");
  EXPECT_TRUE(inTown());
}

TEST_F(LoginWindow, TheChannelLeadsNobodyNewIntoTheTownOfAnother) {
  Account& other = accounts.add();
  other.channel = "小麦";
  server.player(other.id).name = "云上小镇";
  startReady();
  click("进入小镇");
  ASSERT_TRUE(shows("回到云上小镇（12级）"));
  EXPECT_FALSE(seen("继续我的小镇"));
  click("开始新的小镇");
  ASSERT_TRUE(inTown());
  EXPECT_NE(Tarn::UserData::userId, other.id);
}

TEST_F(LoginWindow, TheChannelForgetsWhoHasLoggedOut) {
  Account& last = accounts.add();
  last.channel = "小麦";
  server.player(last.id).name = "云上小镇";
  Settings::setText("channel player", last.channel);
  Secrets::set("accountToken", "token");
  startReady();
  press("登出");
  press("btnConfirm");
  press("进入小镇");
  EXPECT_TRUE(shows("回到云上小镇（12级）"));
  EXPECT_FALSE(seen("继续我的小镇"));
}

TEST_F(LoginWindow, TheChannelLeadsNobodyAwayFromHisTownWithoutAWord) {
  const std::string back = "换个方式登录，回我的小镇";
  startReady();
  logIn("xiaomai", "wheat-2046");
  ASSERT_TRUE(inTown());
  startReady();
  click("进入小镇");
  ASSERT_TRUE(shows(back));
  picture("login_another_town");
  click(back);
  logIn("xiaomai", "wheat-2046");
  ASSERT_TRUE(inTown());
  EXPECT_EQ(Tarn::UserData::UserId(), xiaomai.id);

  startReady();
  click("进入小镇");
  press("去另一座小镇");
  ASSERT_TRUE(inTown());
  EXPECT_NE(Tarn::UserData::UserId(), xiaomai.id);
  startReady();
  click("进入小镇");
  EXPECT_TRUE(shows("继续我的小镇")) << "that is the one he was in last";
}

TEST_F(LoginWindow, WhoOnlyTriedAnotherAccountStillFindsHisTown) {
  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
  startReady();
  click("进入小镇");
  ASSERT_TRUE(inTown());
  const int town = Tarn::UserData::userId;
  startReady();
  click("微信登录");
  ASSERT_TRUE(shows("NameCheckWnd"));
  click("换个账号登录");
  click("进入小镇");
  ASSERT_TRUE(inTown());
  EXPECT_EQ(Tarn::UserData::userId, town);
}

TEST_F(LoginWindow, WeChatHasAFriendOfItsOwnOnEachDevice) {
  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
  for (int device = 1; device <= 2; ++device) {
    Settings::removeAll();
    startReady();
    click("进入小镇");  // he has come with the channel before
    ASSERT_TRUE(inTown());
    startReady();
    click("微信登录");
    ASSERT_TRUE(shows("NameCheckWnd"));
    EXPECT_EQ(std::ranges::count_if(accounts.all, [](const Account& one) { return !one.wechat.empty(); }),
              device);
  }
}

TEST_F(LoginWindow, WhoWasStoppedOnTheWayToHisTownIsNotLedToAnother) {
  const std::string route = "/velmora/route/login/orlith/token";
  startReady();
  server.answerInstead(route, WebAnswer{"", 0});
  logIn("xiaomai", "wheat-2046");
  ASSERT_TRUE(shows("网络异常，请稍后再试"));
  server.answerInstead(route, {});
  frames(1);
  Login::instance->closeLoginPanel();
  frames(0.5f);
  click("进入小镇");
  EXPECT_TRUE(shows("去另一座小镇"));
}

TEST_F(LoginWindow, TakesPlayersOfWeChat) {
  std::vector<size_t> choices{1, 0};  // first refuses, then allows
  DesktopPhone::chooseBy([&](const std::string&, const Phone::Texts&) {
    const size_t chosen = choices.front();
    choices.erase(choices.begin());
    return chosen;
  });
  startReady();
  click("微信登录");
  frames(1);
  ASSERT_TRUE(seen("进入小镇"));
  click("微信登录");
  EXPECT_TRUE(shows("NameCheckWnd"));  // WeChat hasn't verified them
}

TEST_F(LoginWindow, TellsWhyTheGameServerRefuses) {
  startReady();
  server.game().refusal = 2;
  logIn("xiaomai", "wheat-2046");
  ASSERT_TRUE(shows("登录已过期，请重新登录"));
  frames(30);
  EXPECT_FALSE(seen("登录已过期，请重新登录")) << "it is tried again and again";
  click("登 录");
  EXPECT_TRUE(inTown());
}

// --- What the services may answer ---

// Each answer is told, none is quoted, and the player can go on from every one.
TEST_F(LoginWindow, GoesOnAfterEveryAnswer) {
  const std::string account = "/orlith/account/login/1.0/phone/uname",
                    route = "/velmora/route/login/orlith/token";
  const std::string good = R"({"state":"0","orlAccountId":"7","token":"token-5e7c","realname":"True"})";
  const std::string broken = "服务器返回的数据异常，请稍后再试", none = "网络异常，请稍后再试";
  const struct {
    std::string path;
    WebAnswer answer;
    std::string shown;
    bool keepsAccount;
  } cases[] = {
      {account, {"", 0}, none, false},
      {account, {good, 500}, none, false},
      {account, {"token-5e7c"}, broken, false},
      {account, {"[]"}, broken, false},
      {account, {R"({"state":"0","token":"token-5e7c","realname":"true"})"}, broken, false},
      {account, {R"({"state":"0","orlAccountId":"seven","token":"token-5e7c"})"}, broken, false},
      {account,
       {R"({"state":"0","orlAccountId":"7","token":"token-5e7c","realname":"maybe"})"},
       broken,
       false},
      {account, {R"({"state":11,"tip":"账号已锁定"})"}, "账号已锁定", false},
      {account, {R"({"state":"12"})"}, "操作失败，错误码：12", false},
      {account, {R"({"state":"0","orlAccountId":"7","token":"token-5e7c"})"}, "NameCheckWnd", true},
      {route, {"", 0}, none, true},
      {route, {R"({"token":"token-5e7c")"}, broken, true},
      {route, {R"({"state":"0","ip":"example.com","port":"80","token":"token-5e7c"})"}, broken, true},
      {route, {R"({"state":"0","ip":"127.0.0.1","port":"many","token":"token-5e7c"})"}, broken, true},
      {route, {R"({"state":"0","ip":"127.0.0.1","port":"1","token":"token-5e7c"})"}, none, true},
      {route, {R"({"state":"7"})"}, "操作失败，错误码：7", true},
      {route, {R"({"state":"153","tip":"该账号已被暂停使用"})"}, "该账号已被暂停使用", false},
      {route, {R"({"state":"-1"})"}, "操作失败，错误码：-1", false},
      {route, {R"({"state":"1","tip":"请先认证","age":-1})"}, "NameCheckWnd", true},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.path + " " + one.answer.body);
    server.answerInstead(one.path, one.answer);
    Login::clearToken();
    startReady();
    logIn("xiaomai", "wheat-2046");
    ASSERT_TRUE(shows(one.shown));
    EXPECT_EQ(!Secrets::get("accountToken").empty(), one.keepsAccount);
    EXPECT_TRUE(one.shown == "NameCheckWnd" || seen("toNextTip"));
    server.answerInstead(one.path, {});
  }
}

// Whatever the player types and the services answer: none of it is written down, reported or shown.
TEST_F(LoginWindow, KeepsEverySecret) {
  fillRegistration();
  click("获取验证码");
  const std::string code = lastCode();
  type("code", code);
  click("注 册");
  ASSERT_TRUE(shows("NameCheckWnd"));
  const std::string first = Secrets::get("accountToken");
  click("ncAgreementToggle");
  fill({{"ncNameText", "李大山"}, {"ncCodeText", "110101199001011234"}});
  server.answerInstead("/velmora/route/login/orlith/token", WebAnswer{"no JSON, but token-5e7c"});
  click("提交认证");
  ASSERT_TRUE(shows("服务器返回的数据异常，请稍后再试"));
  server.answerInstead("/velmora/route/login/orlith/token", {});
  Phone::answer("LoadGD", "onLogin", R"({"code": 0, "sid": "小麦/ticket-81"})");
  ASSERT_TRUE(inTown());
  frames(10);  // until the reports have gone
  Settings::save();

  std::string told;
  for (const std::string& line : log) told += line + "\n";  // toasts are logged, too
  {
    std::lock_guard hold(server.lock());
    const Reports& reports = server.of<Reports>();
    ASSERT_FALSE(reports.events.empty());
    ASSERT_FALSE(reports.logs.empty());
    for (const auto* list : {&reports.events, &reports.logs})
      for (const Reports::Report& report : *list) told += report.body.dump() + "\n";
  }
  for (const auto& file : std::filesystem::recursive_directory_iterator(dataFolder()))
    if (file.is_regular_file() && file.path().filename() != "catalogue.json")  // hashes may hold any number
      told += readFile(file.path()).value_or("");
  ASSERT_THAT(told, HasSubstr("dashan"));
  for (const std::string& secret :
       {std::string("mountain7"), code, first, Secrets::get("accountToken"), LoginSession::token,
        std::string("110101199001011234"), std::string("token-5e7c"), std::string("ticket-81")}) {
    ASSERT_GT(secret.size(), 5u);
    EXPECT_EQ(told.find(secret), told.npos) << secret;
  }
}
