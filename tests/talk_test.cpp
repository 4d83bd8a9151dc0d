// The chat: two players talk, neighbours answer, and what was said waits for whoever was away.
#include <thread>

#include "core/LoadExcelData.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/keyboard.h"
#include "engine/sleepers.h"
#include "engine/text.h"
#include "game/Chat.pb.h"
#include "game/Friend.pb.h"
#include "net/msg.h"
#include "social/GroupTalk.h"
#include "social/TalkManager.h"
#include "tests/support/line.h"
#include "tests/support/otherPlayer.h"
#include "tests/support/town.h"

using protocol::ChatInfo;

class Talk : public InTown {
 protected:
  static constexpr int peachFerry = neighbour + 1;
  static constexpr int first = int(TalkState::Private), second = int(TalkState::Words);

  static Ref<TalkManager> panel() { return TalkManager::instance; }
  void befriend(const std::string& code) {
    click("btnFriend");
    frames(1);
    click("btnAdd");
    type("idInput", code);
    click("btnSend");
    frames(0.5f);
  }
  void say(const std::string& text) {
    type("inputText", text);
    click("发送");
    frames(2.2f);
  }
  static bool lit(const Ref<SceneObject>& badge) { return badge->active(); }
  static std::vector<std::string> said(int partner) {
    std::vector<std::string> texts;
    if (const auto lines = TalkManager::TalkDic.get(partner))
      for (const TalkChatInfo& line : *lines) texts.push_back(line.chat);
    return texts;
  }
  static std::vector<Ref<SceneObject>> cells() { return seen("partners")->findDeep("content")->children(); }
  void tellWriters(std::initializer_list<int> players) {
    protocol::ChatPersonListRes list;
    for (const int id : players) {
      protocol::PlayerMsg& player = *list.add_player();
      player.set_playerid(id);
      player.set_name(str("玩家", id));
      player.set_head(id % 10);
    }
    push(list);
  }
  void tellLines(int writer, int count) {
    protocol::ChatPersonTalkRes talk;
    talk.set_playerid(writer);
    for (int i = 1; i <= count; ++i) {
      ChatInfo& line = *talk.add_chats();
      line.set_chat(str("第", i, "句"));
      line.set_sendtime(server.millis());
    }
    push(talk);
  }
};

TEST_F(Talk, ANeighbourAnswersHisFriend) {
  picture("talk_closed");
  befriend("9002");
  click("btnChat");
  frames(1);
  EXPECT_FALSE(seen("friendnum")) << "the friends' window makes room";
  ASSERT_TRUE(seen("friendNode"));
  say("你好，在种什么？");
  ASSERT_TRUE(seen("你好，在种什么？"));
  ASSERT_TRUE(until([] { return said(peachFerry).size() > 2; }, 20)) << "a greeting and an answer";
  EXPECT_FALSE(lit(panel()->BtnRedDot)) << "the player has seen it come";
  say("谢谢！我刚刚把田里的小麦全都收完了，正准备再种一些玉米和草莓，晚一点还要去渔场看一看有没有大鱼。");
  frames(10);
  picture("talk_neighbour");
  for (const std::string& entry : log) {
    EXPECT_EQ(entry.find("在种什么"), entry.npos) << entry;
    for (const std::string& text : said(peachFerry)) EXPECT_EQ(entry.find(text), entry.npos) << entry;
  }

  say("再见");
  click("btnHide");
  frames(1);
  ASSERT_TRUE(until([] { return lit(panel()->BtnRedDot); }, 20)) << "nobody looks, so the badge tells";
  const size_t known = said(peachFerry).size();
  picture("talk_badge");
  click("private");
  frames(1);
  EXPECT_EQ(said(peachFerry).size(), known + 1);
  EXPECT_FALSE(lit(panel()->BtnRedDot));
}

TEST_F(Talk, TheFriendWhoIsTappedGetsTheNextLine) {
  tellWriters({7});
  tellLines(7, 1);
  befriend("9002");
  click("btnChat");
  frames(1);
  EXPECT_EQ(panel()->CurryPlayerId, peachFerry);
  EXPECT_FALSE(seen("第1句")) << "what somebody else has said";
  say("你好，在种什么？");
  EXPECT_THAT(said(peachFerry), testing::Contains("你好，在种什么？"));
  EXPECT_EQ(said(7).size(), 1);
}

// Both are clients of the same server.
class TalkOfTwo : public Talk {
 protected:
  Account& otherAccount = server.of<Accounts>().addReady("laowang", "secret");
  std::unique_ptr<OtherPlayer> other;

  void SetUp() override {
    server.player(otherAccount.id).name = "老王<b>农场</b>";
    otherAccount.gameToken = "his token";
    call();
    Talk::SetUp();
    befriend(std::to_string(otherAccount.id));
    protocol::FriendRespondReq yes;
    yes.add_playerid(account.id);
    yes.set_agree(true);
    other->send(yes);
    ASSERT_TRUE(until([] { return bool(seen("btnChat")); }, 5));
  }
  void call() { other = std::make_unique<OtherPlayer>(server.game().port(), otherAccount.gameToken); }
  void write(int channel, const std::string& text) {
    protocol::ChatSendReq request;
    request.set_channel(channel);
    request.set_playerid(account.id);
    request.set_chat(text);
    if (!server.delay()) return other->send(request);
    // No answer comes while the time stands still, and none in time if that goes on before the server has it.
    other->post(request);
    while (!Clock::holds(other->port())) std::this_thread::yield();
  }
  std::vector<std::string> fetch() {
    protocol::ChatPersonTalkReq request;
    request.set_playerid(account.id);
    other->send(request);
    std::vector<std::string> texts;
    for (const auto& talk : other->heard<protocol::ChatPersonTalkRes>(MSG::ChatPersonTalkRes))
      for (const ChatInfo& line : talk.chats()) texts.push_back(line.chat());
    return texts;
  }
};

TEST_F(TalkOfTwo, EachHearsTheOther) {
  click("btnChat");
  frames(1);
  say("老王，今天来我家串门吗？");
  EXPECT_EQ(other->heard<protocol::ChatNewRes>(MSG::ChatNewRes).size(), 1);
  EXPECT_THAT(fetch(), testing::ElementsAre("老王，今天来我家串门吗？"));
  EXPECT_THAT(fetch(), testing::ElementsAre("老王，今天来我家串门吗？")) << "nothing comes twice";

  const std::string loud = "<size=90><color=#f00>马上就来</color></size>";
  write(first, loud);
  ASSERT_TRUE(until([&] { return bool(seen(loud)); }, 5));
  EXPECT_FALSE(seen(loud)->get<Text>()->markup);
  picture("talk_friend");

  click("group");
  frames(0.5f);
  say("大家好，谁有多余的木材？");
  EXPECT_TRUE(seen("大家好，谁有多余的木材？"));
  const auto all = other->heard<protocol::ChatSendOtherRes>(MSG::ChatSendOtherRes);
  ASSERT_EQ(all.size(), 1);
  EXPECT_EQ(all[0].player().playerid(), account.id);
  write(second, "我有，来拿吧！");
  ASSERT_TRUE(until([] { return bool(seen("我有，来拿吧！")); }, 5));
  EXPECT_FALSE(lit(panel()->BtnWordsRedDot));
  frames(10);
  picture("talk_group");
  click("btnHide");
  frames(1);
  write(second, "还有人在吗？");
  EXPECT_TRUE(until([] { return lit(panel()->BtnWordsRedDot); }, 5));
}

TEST_F(TalkOfTwo, WhatWasSaidWaitsForWhoWasAway) {
  other->leave();
  click("btnChat");
  frames(1);
  for (const char* text : {"老王，你在吗？", "那我明天再来。"}) say(text);
  call();
  EXPECT_EQ(other->heard<protocol::ChatNewRes>(MSG::ChatNewRes).size(), 1);
  EXPECT_THAT(fetch(), testing::ElementsAre("老王，你在吗？", "那我明天再来。"));
  other->leave();
}

TEST_F(TalkOfTwo, NothingThatWasSaidIsLostWithTheLine) {
  const std::string text = "明天一起去钓鱼吧！";
  write(first, text);
  ASSERT_TRUE(until([] { return lit(panel()->BtnRedDot); }, 5));
  server.setDelay(2);
  click("btnChat");
  frames(0.5f);
  server.game().drop();
  server.setDelay(0);
  ASSERT_TRUE(until([&] { return bool(seen(text)); }));
  frames(1);
  EXPECT_EQ(said(otherAccount.id).size(), 1);

  // The server can't know that they have come.
  protocol::ChatPersonTalkRes again;
  again.set_playerid(otherAccount.id);
  ChatInfo& line = *again.add_chats();
  line.set_chat(text);
  line.set_sendtime(TalkManager::TalkDic.get(otherAccount.id)->front().sendTime);
  push(again);
  EXPECT_EQ(said(otherAccount.id).size(), 1);
}

// Cut at each moment between the tap and the echo. Whatever comes back to the field is sent once more.
TEST_F(TalkOfTwo, EachReadsEachLineOnceWhateverBreaks) {
  Line line(server.game().port());
  ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", line.port));
  click("btnChat");
  frames(1);
  std::vector<std::string> mine, his;
  for (int moment = 0; moment < 8; ++moment) {
    SCOPED_TRACE(moment);
    server.setDelay(0.25);
    type("inputText", mine.emplace_back(str("第", moment, "句")));
    write(first, his.emplace_back(str("回答", moment)));
    click("发送");
    frames(0.1f * float(moment));
    line.cut();
    server.setDelay(0);
    frames(8);
    if (seen("inputText")->get<InputField>()->text() == mine.back()) click("发送");
    frames(3);
    EXPECT_EQ(seen("inputText")->get<InputField>()->text(), "");
  }
  EXPECT_EQ(fetch(), mine);
  frames(1);
  std::vector<std::string> both = said(otherAccount.id), ofHis = both;
  std::erase_if(both, [&](const std::string& text) { return !std::ranges::count(mine, text); });
  std::erase_if(ofHis, [&](const std::string& text) { return !std::ranges::count(his, text); });
  EXPECT_EQ(both, mine);
  EXPECT_EQ(ofHis, his);

  click("btnHide");
  frames(1);
  logInAgain(account);
  EXPECT_FALSE(lit(panel()->BtnRedDot)) << "all of it was read";
  click("private");
  frames(1);
  EXPECT_TRUE(seen("还没有聊天的对象"));
}

TEST_F(TalkOfTwo, WhatIsSaidToAllMeanwhileIsHeardBehindABrokenLine) {
  Line line(server.game().port());
  ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", line.port));
  click("btnChat");
  frames(1);
  click("group");
  write(second, "早上好！");
  ASSERT_TRUE(until([] { return bool(seen("早上好！")); }, 5));
  click("btnHide");
  frames(1);
  line.cut();
  write(second, "谁要木材？");
  ASSERT_TRUE(until([] { return lit(panel()->BtnWordsRedDot); }));
  std::vector<std::string> heard;
  for (const GroupTalk::Line& one : GroupTalk::lines) heard.push_back(one.info.chat);
  EXPECT_THAT(heard, testing::ElementsAre("早上好！", "谁要木材？"));
}

TEST_F(TalkOfTwo, WhatTheServerRefusesCanBeSaidBetter) {
  click("btnChat");
  frames(1);
  protocol::FriendDeleteReq parts;
  parts.set_playerid(account.id);
  other->send(parts);
  say("你还在吗？");
  EXPECT_EQ(seen("inputText")->get<InputField>()->text(), "你还在吗？");
}

// As long as nobody has heard it, it waits for the one whom it was meant for, and for an empty field.
TEST_F(TalkOfTwo, WhatIsRefusedIsToldToNobodyElse) {
  const std::string secret = "只告诉你一个人", loud = "大家好！";
  const auto written = [this](const char* tab) {
    click(tab);
    frames(0.5f);
    return seen("inputText")->get<InputField>()->text();
  };
  click("btnChat");
  frames(1);
  protocol::FriendDeleteReq parts;
  parts.set_playerid(account.id);
  other->send(parts);
  type("inputText", secret);
  click("发送");
  EXPECT_EQ(written("group"), "");
  frames(2);
  type("inputText", loud);
  EXPECT_EQ(written("private"), loud);
  EXPECT_EQ(written("group"), loud);
  click("发送");
  frames(2.2f);
  EXPECT_EQ(written("private"), secret);
  EXPECT_EQ(written("group"), "");
  EXPECT_EQ(written("private"), secret);

  click("inputText");
  Keyboard::press({"A", false, true});
  Keyboard::press({"Delete"});
  EXPECT_EQ(written("group"), "");
  EXPECT_EQ(written("private"), "") << "he has thought better of it";
}

TEST_F(TalkOfTwo, WhatComesAfterTheChatWasClosedLightsTheBadge) {
  click("btnChat");
  frames(1);
  server.setDelay(1.5);
  const auto asked = [&] { return std::ranges::count(log, "发送消息：ChatPersonTalkReq"); };
  const auto before = asked();
  write(first, "你还在吗？");
  ASSERT_TRUE(until([&] { return asked() > before; }, 10));
  click("btnHide");
  EXPECT_TRUE(until([] { return lit(panel()->BtnRedDot); }, 5));
  click("private");
  frames(4);
  EXPECT_TRUE(seen("你还在吗？"));
  EXPECT_FALSE(lit(panel()->BtnRedDot));
}

TEST_F(TalkOfTwo, OnlyFriendsWriteToEachOther) {
  protocol::FriendDeleteReq parts;
  parts.set_playerid(account.id);
  other->send(parts);
  write(first, "让我再说一句");
  frames(1);
  EXPECT_FALSE(lit(panel()->BtnRedDot));
  EXPECT_TRUE(other->heard<protocol::ChatSendMyRes>(MSG::ChatSendMyRes).empty());
  write(second, std::string(70, '8'));
  EXPECT_TRUE(other->heard<protocol::ChatSendMyRes>(MSG::ChatSendMyRes).empty()) << "far too long";
}

TEST_F(Talk, OnlyWhatCanBeReadIsTyped) {
  click("private");
  frames(1);
  EXPECT_TRUE(seen("还没有聊天的对象"));
  picture("talk_nobody");
  const std::pair<const char*, const char*> cases[] = {
      {"ab12", "12"}, {"你 好", "你好"}, {" ", ""}, {"好！（真的）", "好！（真的）"}, {"😀好", "好"}};
  for (const auto& [typed, kept] : cases) {
    type("inputText", typed);
    EXPECT_EQ(seen("inputText")->get<InputField>()->text(), kept) << typed;
  }
}

TEST_F(Talk, WithoutAPartnerNothingIsSent) {
  click("private");
  frames(1);
  type("inputText", "有人吗");
  click("发送");
  EXPECT_TRUE(seen("请先选择聊天的对象"));
  EXPECT_EQ(seen("inputText")->get<InputField>()->text(), "有人吗");
  const auto usable = [] { return seen("btnSend")->get<Button>()->interactable; };
  EXPECT_FALSE(usable());
  pass(1.7f);
  EXPECT_FALSE(usable());
  pass(0.5f);
  EXPECT_TRUE(usable());
  tellWriters({7});
  type("inputText", "");
  click("发送");
  EXPECT_TRUE(seen("请输入内容"));
}

TEST_F(Talk, KeepsTheLastLinesWithEach) {
  tellWriters({7});
  tellLines(7, 29);
  EXPECT_EQ(said(7).size(), 29);
  tellLines(7, 1);
  EXPECT_EQ(said(7).size(), 29);
  EXPECT_EQ(said(7).front(), "第2句");
  TalkManager::Clear();
  EXPECT_TRUE(TalkManager::TalkDic.empty());
}

TEST_F(Talk, WhoHasTurnedToAnotherFriendReadsNothingOfTheFirst) {
  const std::string text = "只告诉你一个人";
  tellWriters({7, 8});
  click("private");
  frames(1);
  click("玩家8");
  protocol::ChatSendMyRes late;
  late.set_channel(first);
  late.set_playerid(7);
  late.set_chat(text);
  push(late);
  EXPECT_FALSE(seen(text)) << "the next line goes to another one";
  click("玩家7");
  EXPECT_TRUE(seen(text));
}

TEST_F(Talk, AnAnswerThatComesRightAfterAnotherIsFetchedToo) {
  tellWriters({7});
  click("private");
  frames(1);
  tellWriters({7});
  tellWriters({7});
  frames(1);
  EXPECT_FALSE(lit(panel()->BtnRedDot));
}

TEST_F(Talk, ListsWritersAndMarksWhoGetsTheNextLine) {
  const auto order = [] {
    std::vector<std::string> names;
    for (const auto& cell : cells()) names.push_back(cell->findDeep("nameText")->get<Text>()->text());
    return names;
  };
  const auto marked = [] {
    std::vector<std::string> names;
    for (const auto& cell : cells())
      if (cell->findDeep("Mask")->get<Image>()->enabled())
        names.push_back(cell->findDeep("nameText")->get<Text>()->text());
    return names;
  };
  tellWriters({7, 8});
  tellWriters({9, 8});
  EXPECT_THAT(order(), testing::ElementsAre("玩家9", "玩家8", "玩家7")) << "who wrote last comes first";
  EXPECT_TRUE(lit(panel()->BtnRedDot));
  EXPECT_THAT(marked(), testing::ElementsAre("玩家7"));
  click("private");
  frames(1);
  tellWriters({8});
  EXPECT_THAT(order(), testing::ElementsAre("玩家9", "玩家8", "玩家7")) << "while the player looks, all stay";
  tellWriters({7, 9});
  EXPECT_TRUE(lit(panel()->BtnRedDot)) << "the others have still something to say";

  tellLines(9, 2);
  picture("talk_partners");
  const auto removeMarked = [&] {
    frames(0.5f);
    for (const auto& cell : cells())
      if (cell->findDeep("Mask")->get<Image>()->enabled()) return click(cell->findDeep("btnDelete"));
  };
  removeMarked();
  EXPECT_THAT(marked(), testing::ElementsAre("玩家9"));
  EXPECT_EQ(panel()->CurryPlayerId, 9);
  EXPECT_TRUE(seen("第2句")) << "and what was said with him is shown";
  removeMarked();
  removeMarked();
  EXPECT_TRUE(seen("还没有聊天的对象"));
  EXPECT_FALSE(lit(panel()->BtnRedDot));
}
