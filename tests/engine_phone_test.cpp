// The bridge to the phone: calls by name, questions to the player, answers to a named object.
#include <gmock/gmock.h>

#include <thread>

#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/desktopPhone.h"
#include "engine/device.h"
#include "engine/loop.h"
#include "engine/phonePanel.h"
#include "engine/pointer.h"
#include "engine/scene.h"

using testing::ElementsAre;

static std::vector<std::string> heard;

class PhoneListener : public Component {
 public:
  void created() override {
    Device::focusChanged.add(mine([](bool focused) { heard.push_back(focused ? "back" : "away"); }));
  }
  void onPayBack(std::string text) { heard.push_back("paid " + text); }
  void onReady() { heard.push_back("ready"); }

  static void members(Class&);
};
MEMBERS(PhoneListener, Component, onPayBack, onReady)

static const bool paying = DesktopPhone::on("requestCoins", [](const Phone::Texts& order) -> Value {
  DesktopPhone::ask("支付 " + order.at(0) + " 元",
                    {{"支付", [] { Phone::answer("LoadGD", "onPayBack", "yes"); }},
                     {"取消", [] { Phone::answer("LoadGD", "onPayBack", "no"); }}});
  return {true};
});

class EnginePhone : public testing::Test {
 protected:
  void SetUp() override { Scene::root().addChild("LoadGD").add<PhoneListener>(); }
  static void frames(int count) {
    for (int i = 0; i < count; ++i) Loop::frame(0.01f);
  }
};

TEST_F(EnginePhone, TakesThePlayerAwayAndAnswersAfterwards) {
  std::vector<std::string> asked;
  DesktopPhone::chooseBy([&](const std::string& question, const Phone::Texts& choices) {
    asked.push_back(question + ": " + choices.at(0) + ", " + choices.at(1));
    return asked.size() - 1;
  });
  EXPECT_TRUE(Phone::current().call("com.shop.Pay", "requestCoins", {"6"}).truth());
  Phone::current().call("com.shop.Pay", "requestCoins", {"30"});
  EXPECT_THAT(heard, ElementsAre());
  frames(6);
  EXPECT_THAT(asked, ElementsAre("支付 6 元: 支付, 取消", "支付 30 元: 支付, 取消"));
  EXPECT_THAT(heard, ElementsAre("away", "paid yes", "back", "paid no"));
  EXPECT_THROW(Phone::current().call("com.shop.Pay", "requestMoney", {}), std::invalid_argument);
}

TEST_F(EnginePhone, PutsAPanelOverTheGameUntilThePlayerChooses) {
  Assets::provide("Prefab/Phone/Question.prefab", std::make_shared<const std::string>(R"(
    <panel script="PhonePanel" anchor="stretch">
      <text name="question" field="question" y="300"/>
      <column anchor="stretch" stretch="true">
        <image field="choice" active="false" size="0 200"><Button/><text/></image>
      </column>
    </panel>)"));
  Screen::resize({1920, 1080});
  Phone::current().call("com.shop.Pay", "requestCoins", {"6"});
  frames(2);
  for (const bool focused : {false, true}) Device::setFocused(focused);  // to another window, and back
  EXPECT_THAT(heard, ElementsAre("away"));
  EXPECT_EQ(Scene::findComponent<PhonePanel>()->question->text(), "支付 6 元");

  const Vec2 second{960, 1080 - 300};
  Input::touch(0, TouchPhase::Began, second);
  frames(1);
  Input::touch(0, TouchPhase::Ended, second);
  frames(2);
  EXPECT_THAT(heard, ElementsAre("away", "back", "paid no"));
  EXPECT_EQ(Scene::findComponent<PhonePanel>(), nullptr);
}

TEST_F(EnginePhone, AnswersFromAnyThreadReachTheMainOne) {
  std::thread([] {
    Phone::answer("LoadGD", "onReady", "not asked for");
    Phone::answer("LoadGD", "noSuchMethod", "");
    Phone::answer("Nobody", "onReady");
  }).join();
  EXPECT_THAT(heard, ElementsAre());
  frames(1);
  EXPECT_THAT(heard, ElementsAre("ready"));
}
