// What the content's scripts can do in the whole game.
#include "engine/scripts.h"

#include "core/JsonHelper.h"
#include "core/UserData.h"
#include "core/tables/item.h"
#include "engine/files.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Exchange.pb.h"
#include "game/Player.pb.h"
#include "main/MainMenuManager.h"
#include "net/messageValue.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/connected.h"
#include "tests/support/town.h"

// A method that scripts may replace stands in MEMBERS, and its HOTFIX has been given `this` and all
// arguments.
TEST(GameScripts, CallWhateverTheyReplace) {
  std::string missing;
  for (const HotfixSlot* slot : HotfixSlot::all())
    if (const Member* method = slot->method(); !method || !(method->isStatic || method->own))
      missing += slot->name() + "\n";
  EXPECT_EQ(missing, "") << "either missing in MEMBERS, or HOTFIX lacks an argument";
}

TEST(GameScripts, AreToldWhatIsMissing) {
  const auto run = [] { Scripts().run("HeroManager.requestHeroDismiss()", "test"); };
  EXPECT_THAT(run, testing::ThrowsMessage<std::exception>(testing::HasSubstr("there is no HeroInfo")));
}

class ScriptsOnline : public Connected {
 protected:
  Scripts scripts;

  void run(const std::string& text) { scripts.run(text, "test"); }
  std::string answer(const std::string& text) {
    return scripts.run("return tostring(" + text + ")", "test").at(0).text();
  }
};

TEST_F(ScriptsOnline, ListenToTheServerAndGoOnWithItsReplies) {
  run(R"(names, replies = {}, 0
         hotfix("Hanlder.GeneralHandler.onDataRes", function(msg, event)
           replies = replies + 1
           original(msg, event)  -- else nobody logs in
         end)
         function hear(msg, reply) table.insert(names, reply.name) end
         Tarn.MsgManager.AddListener(MSG.ChangeNameRes, hear))");
  enter();
  EXPECT_NE(answer("replies"), "0");
  EXPECT_EQ(answer("Net.NetManager.getInstance().serverTime == Net.Connection.serverTime"), "true");
  EXPECT_EQ(answer("Net.Connection.now()"), std::to_string(Net::Connection::now()));

  const char* rename = "Net.NetManager.getInstance():SendMsg(MSG.ChangeNameReq, {name = '云上小镇'})";
  run(rename);
  ASSERT_TRUE(until([&] { return answer("names[1]") == "云上小镇"; }));
  run("Tarn.MsgManager.RemoveListener(MSG.ChangeNameRes, hear)");
  run(rename);
  frames(2);
  EXPECT_EQ(answer("#names"), "1");
}

// Replies are shared by all listeners, so a script hands on a copy.
TEST_F(ScriptsOnline, HandOnAReplyThatTheyHaveChanged) {
  enter();
  Tarn::UserData::registerListener();
  run(R"(hotfix("Tarn.UserData.onDataRes", function(msg, event)
           local changed = event:Clone()
           changed.name = "雾岭"
           original(msg, changed)
         end)
         Net.NetManager.getInstance():SendMsg(MSG.ChangeNameReq, {name = "云上小镇"}))");
  EXPECT_TRUE(until([] { return Tarn::UserData::townName == "雾岭"; }));
}

// The game asks whether a reply is the one that it knows, and keeps it.
TEST(GameScripts, HandOnAReplyItselfAndACopyOfTheirOwn) {
  using Reply = std::shared_ptr<const protocol::ChangeNameRes>;
  Scripts scripts;
  const auto hand = [&](const char* body) {
    return scripts.run(str("return function(reply) ", body, " end"), "test")
        .at(0)
        .as<std::function<Reply(Reply)>>();
  };
  const Reply reply = std::make_shared<protocol::ChangeNameRes>();
  EXPECT_EQ(hand("return reply")(reply), reply);
  const Reply changed = hand("mine = reply:Clone() mine.name = '雾岭' return mine")(reply);
  scripts.run("mine.name = '云上小镇'", "test");
  EXPECT_EQ(changed->name(), "雾岭");
  EXPECT_EQ(reply->name(), "");
}

TEST(GameScripts, GoOnWithWhatTheyTakeOutOfTheirCopy) {
  auto reply = std::make_shared<protocol::ExpressListRes>();
  reply->add_infos()->set_extraparam(std::string(100, 'a'));
  Scripts scripts;
  const auto taken = scripts
                         .run(R"(return function(reply)
                                   local mine = reply:Clone()
                                   local first = mine.infos[1]
                                   mine.infos = {}
                                   return first.extraParam .. #mine.infos
                                 end)",
                              "test")
                         .at(0)
                         .as<std::function<std::string(std::shared_ptr<const protocol::ExpressListRes>)>>();
  EXPECT_EQ(taken(reply), std::string(100, 'a') + "0");
}

TEST(GameScripts, AnswerJson) {
  Scripts scripts;
  scripts.run(R"(hotfix('JsonHelper.ToJson(string)', function(text)
                   local answer = original()
                   answer.price = 5
                   return answer
                 end))",
              "test");
  EXPECT_EQ(JsonHelper::ToJson(R"({"ids":[1,2]})"), nlohmann::json::parse(R"({"ids":[1,2],"price":5})"));
}

TEST_F(ScriptsOnline, AskServicesAndReadTheirJson) {
  run("Net.HttpUtil.PostRequest('" + server.address() +
      R"(/velmora/route/agreement', JsonHelper.ToJsonStr({channel = "tolvan"}),
        nil, function(text) answered = JsonHelper.ToJson(text) end, "", "POST"))");
  ASSERT_TRUE(until([&] { return answer("answered") != "nil"; }));
  EXPECT_EQ(answer("type(answered)"), "table");
  EXPECT_EQ(answer("JsonHelper.ToJsonStr({list = {1, 2.5, '云'}, on = true})"),
            R"({"list":[1,2.5,"云"],"on":true})");
}

TEST_F(ScriptsOnline, WriteDatesAndAskWithoutACallback) {
  run("local day = TimeUtils.TimeStampToDateTime(os.time{year = 2024, month = 3, day = 5, hour = 7}) "
      "written = JsonHelper.ToJsonStr({day}) .. JsonHelper.ToJson({on = day}, 'yyyy/M/d')");
  EXPECT_EQ(answer("written"), R"(["2024-03-05 07:00:00"]{"on":"2024/3/5"})");

  run("call = Net.HttpUtil.HttpGetAsync('" + server.address() + "', '/nowhere', {name = '云'})");
  ASSERT_TRUE(until([&] { return answer("call:IsCompleted()") == "true"; }));
  EXPECT_EQ(answer("JsonHelper.ToJson(call:Result()).state"), "404");
}

TEST_F(ScriptsOnline, KnowTheGamesConstants) {
  const std::pair<const char*, const char*> cases[] = {
      {"Tarn.CommonVariable.versionName == CommonVariable.versionName", "true"},
      {"CommonVariable.fontcolor_red", "#e5532c"},
      {"CommonVariable.NetAPI.agreement", "/agreement"},
      {"Tarn.GlobalConfig.cameraHeight", "20.0"},
      {"MSG.LoginRes", "102"},
      {"Tarn.CommonVariable.MODEL_ID.login == MODEL_ID.login", "true"},
      {"AssetsManager.getInstance() == nil", "false"},
      {"AssetsConf.resPath", "Assets/Velmora/Res/"},
      {"type(SoundEffectJsonData.soundDic)", "table"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(answer(text), expected) << text;
  EXPECT_ANY_THROW(run("CommonVariable.fontcolor_red = ''"));
}

TEST_F(InTown, AScriptThatFailsAfterASaleDoesNotSellTwice) {
  Scripts scripts;
  scripts.run(R"(hotfix("SellBoard.onClickSell", function(self)
                   Net.NetManager.getInstance():SendMsg(MSG.ItemSellReq, {itemId = self.Id, num = 2})
                   self.titel.text = "卖出"
                 end))",
              "test");
  click("仓库");
  frames(1.5f);
  click("小麦");
  frames(0.5f);
  click("act");
  frames(1);
  EXPECT_EQ(player.of<Bag>().count(1001), 10);
  EXPECT_THAT(log, testing::Contains(testing::StartsWith("SellBoard.onClickSell: test:3: ")));
}

TEST_F(InTown, AScriptOpensAPlotWithoutKnowingItsSides) {
  Scripts scripts;
  scripts.run("hotfix('UBuilding.checkCanUnlock', function() return true end)", "test");
  EXPECT_TRUE(UBuildingManager::weijiesuoList.front()->updateCanUnlockState());
}

// The examples of content/README.md, as they stand there.
class ScriptExamples : public InTown {
 protected:
  Scripts scripts;

  ScriptExamples() {
    std::string text = readFile("content/README.md").value();
    const std::string begin = "```lua\n";
    for (size_t at; (at = text.find(begin)) != text.npos;) {
      text.erase(0, at + begin.size());
      scripts.run(text.substr(0, text.find("```")), "example");
      ++examples;
    }
  }
  int examples = 0;
};

TEST_F(ScriptExamples, DoWhatTheySay) {
  EXPECT_EQ(examples, 4);
  EXPECT_EQ(ItemJsonData::getItemData(1001)->F_describe, "磨成面粉，就能烤面包。");

  MainButtonUi::_instance->showNameEdit(false);
  ASSERT_TRUE(until([] { return bool(seen("确定")); }));
  for (const char* name : {"云", "雾岭"}) {
    type("nameText", name);
    click("确定");
    frames(0.5f);
    EXPECT_EQ(Tarn::UserData::townName, name == std::string("云") ? townName : name);
  }
  EXPECT_TRUE(wasTold("名字太短了"));

  EXPECT_TRUE(until([] { return MainMenuManager::instance->uid->text().size() == strlen("12:30"); }));

  LevelRes level;
  level.set_level(player.of<Profile>().level);
  server.game().push(player, level);
  EXPECT_TRUE(until([&] { return bool(seen(str("小镇升到", level.level(), "级啦"))); }));
}
