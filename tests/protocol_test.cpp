#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>
#include <thread>

#include "engine/files.h"
#include "engine/hotfix.h"
#include "engine/log.h"
#include "game/ActivityMsg.pb.h"
#include "game/Friend.pb.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "game/RealShop.pb.h"
#include "net/events.h"
#include "net/logText.h"
#include "protocol/idOf.h"
#include "protocol_cases.h"

namespace {

using google::protobuf::DescriptorPool;
using google::protobuf::MessageFactory;
using google::protobuf::util::JsonStringToMessage;
using google::protobuf::util::MessageDifferencer;
using AnyMessage = std::unique_ptr<google::protobuf::Message>;

AnyMessage newMessage(const std::string& name) {
  auto type = DescriptorPool::generated_pool()->FindMessageTypeByName(name);
  return AnyMessage(type ? MessageFactory::generated_factory()->GetPrototype(type)->New() : nullptr);
}

std::string fromHex(std::string_view hex) {
  std::string digits, bytes;
  for (char c : hex)
    if (c != ' ') digits += c;
  for (size_t i = 0; i < digits.size(); i += 2) bytes += char(std::stoi(digits.substr(i, 2), nullptr, 16));
  return bytes;
}

// A message with something in every field.
void fill(google::protobuf::Message& message, int depth = 0) {
  const auto& type = *message.GetDescriptor();
  Value::Pairs fields;
  for (int i = 0; i < type.field_count(); ++i) {
    const auto& field = *type.field(i);
    Value value{std::to_string(i + 1)};
    if (field.message_type()) {
      if (depth == 3) continue;
      AnyMessage part(
          message.GetReflection()->GetMessageFactory()->GetPrototype(field.message_type())->New());
      fill(*part, depth + 1);
      value = messageValue(std::shared_ptr<google::protobuf::Message>(std::move(part)));
    } else if (field.cpp_type() != field.CPPTYPE_STRING) {
      value = {int64_t(i + 1)};
    }
    fields.emplace_back(toValue(field.name()), field.is_repeated() ? toValue(Values{value, value}) : value);
  }
  fillMessage(message, {std::make_shared<Value::Pairs>(fields)});
}

}  // namespace

TEST(Protocol, ReadsAndWritesTheBytes) {
  for (const ProtocolCase& one : ProtocolCases::all()) {
    SCOPED_TRACE(testing::Message() << one.message << " " << one.bytes);
    AnyMessage read = newMessage(std::string(one.message)), meant = newMessage(std::string(one.message));
    ASSERT_TRUE(read);
    const auto status = JsonStringToMessage(std::string(one.json), meant.get());
    ASSERT_TRUE(status.ok()) << status.ToString();

    decode(fromHex(one.bytes), *read);
    EXPECT_EQ(encode(*read), encode(*meant)) << read->ShortDebugString();
    if (!one.reproduced) continue;
    EXPECT_EQ(encode(*meant), fromHex(one.bytes));
  }
}

TEST(Protocol, EveryIdHasItsMessage) {
  const auto& ids = *DescriptorPool::generated_pool()->FindEnumTypeByName("protocol.MSG");
  for (int i = 0; i < ids.value_count(); ++i) {
    const MSG id(ids.value(i)->number());
    const std::set<int> without{MSG::Nul, MSG::KeepLive, MSG::FishingTaskBaseReq, MSG::FishingTaskBaseRes};
    const AnyMessage message = newMessage("protocol." + id.name());
    EXPECT_EQ(message == nullptr, without.contains(id)) << id.name();
    if (message) EXPECT_EQ(idOf(*message), id) << id.name();
  }
  EXPECT_EQ(idOf(protocol::KeepAlive()), MSG::KeepLive);
  EXPECT_THROW(idOf(protocol::ItemInfo()), std::logic_error) << "it would be sent as something else";
  EXPECT_EQ(MSG(905).name(), "905");
}

// How all messages travel: "LoginReq" is "101", and "LoginReq.token" is "1 string".
static std::map<std::string, std::string> allMessages() {
  std::map<std::string, std::string> all;
  const DescriptorPool& pool = *DescriptorPool::generated_pool();
  const auto& ids = *pool.FindEnumTypeByName("protocol.MSG");
  for (int i = 0; i < ids.value_count(); ++i)
    all[ids.value(i)->name().substr(3)] = std::to_string(ids.value(i)->number());
  for (const auto& entry : std::filesystem::directory_iterator("src/protocol/game")) {
    const auto* file = pool.FindFileByName("game/" + entry.path().filename().string());
    if (!file) continue;  // an editor's copy
    for (int i = 0; i < file->message_type_count(); ++i)
      for (int k = 0; k < file->message_type(i)->field_count(); ++k) {
        const auto& field = *file->message_type(i)->field(k);
        const auto* part = field.message_type();
        all[file->message_type(i)->name() + "." + field.name()] =
            str(field.number(), field.is_repeated() ? " repeated " : " ",
                part ? part->name() : field.type_name());
      }
  }
  return all;
}

// What has gone, and whose number nobody can use again.
static bool isReserved(const std::string& name, int number) {
  const DescriptorPool& pool = *DescriptorPool::generated_pool();
  const size_t dot = name.find('.');
  if (dot == name.npos) return pool.FindEnumTypeByName("protocol.MSG")->IsReservedNumber(number);
  const auto* message = pool.FindMessageTypeByName("protocol." + name.substr(0, dot));
  return !message || message->IsReservedNumber(number);
}

// tests/kept/messages.txt is how the clients that players have, and their towns, know the messages. New ones
// needn't stand there.
TEST(Protocol, KeptMessagesStayAsTheyAre) {
  const Path kept = "tests/kept/messages.txt";
  const auto all = allMessages();
  std::istringstream lines(readFile(kept).value());
  for (std::string name, how; lines >> name && std::getline(lines >> std::ws, how);)
    if (const auto now = all.find(name);
        now == all.end() ? !isReserved(name, std::stoi(how)) : now->second != how)
      ADD_FAILURE()
          << name << " is " << how
          << " to the clients and towns that players have. It stays so, and what is to be something "
          << "else gets a new number. The number of what nobody needs any more is reserved in its "
          << ".proto: \"reserved " << std::stoi(how) << ";\". If it only has another name now, change "
          << kept;
  if (!std::getenv("KEEP") || HasFailure()) return;
  std::string text;
  for (const auto& [name, how] : all) text += name + " " + how + "\n";
  writeFile(kept, text, 0644);
}

TEST(Protocol, EveryEventParsesItsOwnReply) {
  std::set<int> ids;
  for (Message::MakeEvent make : Message::eventKinds()) {
    auto event = make();
    SCOPED_TRACE(event->MsgType().name());
    EXPECT_TRUE(ids.insert(event->MsgType()).second);
    EXPECT_TRUE(event->look().none());

    AnyMessage reply = newMessage("protocol." + event->MsgType().name());
    fill(*reply);
    event->ParseFrom(encode(*reply));
    AnyMessage read(reply->New());
    fillMessage(*read, event->look());
    EXPECT_TRUE(MessageDifferencer::Equals(*read, *reply));
  }
  const auto& all = *DescriptorPool::generated_pool()->FindEnumTypeByName("protocol.MSG");
  for (int i = 0; i < all.value_count(); ++i)
    if (const MSG id(all.value(i)->number());
        id.name().ends_with("Res") && newMessage("protocol." + id.name()))
      EXPECT_TRUE(ids.contains(id)) << id.name() << " has no event";
}

TEST(Protocol, GivesTheReplyOnlyAsWhatItIs) {
  Message::LoginResEvent event;
  event.ParseFrom("\x10\x05");
  EXPECT_EQ(event.as<LoginRes>()->state(), 5);
  EXPECT_THROW(event.as<AckRes>(), std::bad_cast);
  EXPECT_THROW(event.ParseFrom("\x10"), std::invalid_argument);
  EXPECT_FALSE(event.getRes());
}

TEST(Protocol, KeepsAListInWhichANameIsCut) {
  FriendsListRes sent;
  for (const char* name : {"云上小镇", "12345678", "abc"}) sent.add_friends()->set_name(name);
  sent.add_friends()->set_playerid(4);
  std::string bytes = sent.SerializeAsString();
  bytes.replace(bytes.find("12345678"), 8, "云上\xE5\xB0");
  bytes.replace(bytes.find("abc"), 3, "\xFF\xC0\x80");
  FriendsListRes read;
  decode(bytes, read);
  ASSERT_EQ(read.friends_size(), 4);
  EXPECT_EQ(read.friends(0).name(), "云上小镇");
  EXPECT_EQ(read.friends(1).name(), "云上??");
  EXPECT_EQ(read.friends(2).name(), "???");
  EXPECT_EQ(read.friends(3).playerid(), 4);
}

TEST(Protocol, RefusesWhatNestsWithoutEnd) {
  const auto nested = [](int depth, std::string bytes) {
    ActivityNodeInfo node;
    for (int i = 0; i < depth; ++i) {
      ActivityNodeInfo outer;
      *outer.add_childactivitys() = std::move(node);
      node = std::move(outer);
    }
    return node.SerializeAsString() + bytes;
  };
  ActivityNodeInfo read;
  EXPECT_NO_THROW(decode(nested(100, ""), read));
  EXPECT_THROW(decode(nested(101, ""), read), std::invalid_argument);
  EXPECT_THROW(decode(nested(5000, "\x12\x01\xFF"), read), std::invalid_argument);
}

TEST(Protocol, LogsNothingPrivate) {
  const std::pair<const char*, const char*> cases[] = {
      {"LoginReq", R"({"token": "secret"})"},
      {"ChangeNameReq", R"({"name": "secret"})"},
      {"UseCodeReq", R"({"code": "secret"})"},
      {"LoginRes", R"({"player": {"name": "secret", "level": 3}})"},
      {"FriendsListRes", R"({"friends": [{"playerId": 3}, {"name": "secret"}]})"},
      {"AddressListRes",
       R"({"address": [{"addressId": 3, "name": "secret", "phone": "secret", "address": "secret"}]})"},
      {"MailListRes", R"({"mail": [{"annexType": 3, "annexInfo": "{\"exchangeCode\": \"secret\"}"}]})"},
      {"PayOrderHuaweiTokenReq", R"({"purchaseToken": "secret"})"},
  };
  for (const auto& [name, json] : cases) {
    AnyMessage message = newMessage(std::string("protocol.") + name);
    ASSERT_TRUE(JsonStringToMessage(json, message.get()).ok()) << name;
    const std::string text = logText(*message);
    EXPECT_EQ(text.find("secret"), text.npos) << text;
    EXPECT_EQ(text.find('3') != text.npos, std::string(json).find('3') != std::string::npos) << text;
  }
}

TEST(Protocol, LetsScriptsReadRepliesAndBuildRequests) {
  Message::LoginResEvent event;
  event.ParseFrom(fromHex("0A 0A 08 07 12 06 E4 BA 91 E4 B8 8A 10 05"));
  auto look = std::get<std::shared_ptr<Look>>(toValue<MessageEvent>(event).held);
  auto player = std::get<std::shared_ptr<Look>>(look->get("player").held);
  EXPECT_EQ(player->get("name").text(), "云上");
  EXPECT_THROW(player->set("level", {int64_t(9)}), std::logic_error);
  EXPECT_THROW(look->get("nothing"), std::invalid_argument);

  const Value item = toValue(std::map<std::string, int>{{"itemId", 4}, {"num", 2}});
  const Value table{
      std::make_shared<Value::Pairs>(Value::Pairs{{toValue("items"), toValue(Values{item, item})}})};
  const auto request = table.as<BuyItemsReq>();
  ASSERT_EQ(request.items_size(), 2);
  EXPECT_EQ(request.items(1).itemid(), 4);
}

TEST(Protocol, LetsScriptsStepIntoTheMembersOfMessages) {
  LoginRes reply;
  reply.set_state(5);
  reply.mutable_player()->set_name("云上小镇");
  const auto seen = [](const Values& given) { return std::get<std::shared_ptr<Look>>(given[0].held); };
  const auto another = [&](const Values& given) -> Values {
    return {{seen(given)->get("state").whole() + reply.state()}};
  };
  const auto nameless = [](const Values&) -> Values {
    return {toValue(std::map<std::string, int>{{"level", 3}})};
  };

  ASSERT_TRUE(Hotfix::fill("LoginRes.get_state", another));
  ASSERT_TRUE(Hotfix::fill("LoginRes.get_player", nameless));
  EXPECT_EQ(reply.state(), 10);  // the script itself reads 5
  const PlayerMsg& player = reply.player();
  EXPECT_EQ(&player, &reply.player());
  EXPECT_EQ(player.level(), 3);
  EXPECT_EQ(player.name(), "");
  std::thread([&] { EXPECT_EQ(reply.state(), 5); }).join();
  for (const Values& wrong : {Values{}, Values{toValue("many")}}) {
    ASSERT_TRUE(Hotfix::fill("LoginRes.get_state", [&](const Values&) { return wrong; }));
    EXPECT_EQ(reply.state(), 5) << "as if there were no script";
  }

  ASSERT_TRUE(Hotfix::fill("LoginRes.set_state", [](const Values&) -> Values { return {{int64_t(7)}}; }));
  reply.set_state(1);
  for (const char* member : {"LoginRes.get_state", "LoginRes.get_player", "LoginRes.set_state"})
    EXPECT_TRUE(Hotfix::fill(member, nullptr));
  EXPECT_EQ(reply.state(), 7);
  EXPECT_EQ(reply.player().name(), "云上小镇");

  EXPECT_FALSE(Hotfix::fill("LoginRes.get_nothing", another));
  EXPECT_TRUE(std::ranges::count(Hotfix::names(), "ItemChangeRes.get_items"));
}
