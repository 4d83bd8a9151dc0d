#pragma once

#include "core/UserData.h"
#include "engine/scene.h"
#include "net/NetManager.h"
#include "server/accounts.h"
#include "startup/LoginSession.h"
#include "tests/support/play.h"

// A player who is logged in, without any scene.
class Connected : public Play {
 protected:
  Net::NetManager& net = Scene::keptRoot().addChild("LoadGD").add<Net::NetManager>();
  int logouts = 0;

  void SetUp() override {
    LoginSession::token = "token of the test";
    server.serve(
        [&] { server.of<Accounts>().addReady("xiaomai", "secret").gameToken = LoginSession::token; });
    LoginSession::initListener();
    net.onLogout([this] { ++logouts; });
  }
  void enter() {
    Tarn::UserData::userId = 0;
    ASSERT_TRUE(net.connect("127.0.0.1", server.game().port()));
    ASSERT_TRUE(until([] { return Tarn::UserData::userId != 0; }));
  }
};
