// Requests to the makers' services.
#include <nlohmann/json.hpp>

#include "core/CommonVariable.h"
#include "engine/scene.h"
#include "net/HttpUtil.h"
#include "tests/support/play.h"

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;

namespace {

WebRequest heard;
const bool echoes = Server::web("/echo", [](Server&, const WebRequest& request) -> WebAnswer {
  heard = request;
  return {"answer"};
});

}  // namespace

class Asking : public Component {
 public:
  static void members(Class&);
};
MEMBERS(Asking, Component)

class NetHttp : public Play {
 protected:
  Asking& asking = Scene::root().addChild("asking").add<Asking>();
  std::vector<std::optional<std::string>> answers;

  void ask(const std::string& address) {
    Net::HttpUtil::PostRequest(
        address, "", {}, [this](auto answer) { answers.push_back(answer); }, "account", "POST", &asking);
  }
};

TEST_F(NetHttp, SaysWhoIsAsking) {
  ask(server.address() + "/echo?code=secret");
  ASSERT_TRUE(until([&] { return !answers.empty(); }));
  EXPECT_THAT(answers, ElementsAre("answer"));
  std::lock_guard hold(server.lock());
  EXPECT_EQ(heard.body, "{}");
  EXPECT_EQ(heard.headers["authorization"], "account");
  EXPECT_EQ(heard.headers["orlappid"], Tarn::CommonVariable::orlAppId);
  EXPECT_EQ(nlohmann::json::parse(heard.headers["trace"])["viewSize"], "1920x1080");
  EXPECT_THAT(log, Not(Contains(testing::HasSubstr("secret"))));
}

TEST_F(NetHttp, EveryFailureIsAnsweredWithNoneAndSilenceIsOne) {
  server.answerInstead("/echo", WebAnswer{"broken", 500});
  ask(server.address() + "/echo");
  ask("http://127.0.0.1:1/");
  ASSERT_TRUE(until([&] { return answers.size() == 2; }));
  EXPECT_THAT(log, Contains(EndsWith("True")));
  EXPECT_THAT(log, Contains(EndsWith("False")));

  server.setDelay(60);
  ask(server.address() + "/echo");
  frames(10);
  EXPECT_EQ(answers.size(), 2);
  frames(10);
  EXPECT_THAT(answers, ElementsAre(std::nullopt, std::nullopt, std::nullopt));
}
