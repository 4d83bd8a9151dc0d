// Requests that no game sends, but that a script written in a hurry may: well-formed, with numbers from
// anywhere.
#include <climits>
#include <nlohmann/json.hpp>
#include <random>

#include "engine/time.h"
#include "server/gm.h"
#include "server/tables.h"
#include "tests/support/served.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

class OddRequests : public Served {
 protected:
  Visitor me{"xiaomai"};
  std::mt19937 chance{1};

  void SetUp() override {
    Clock::drive(1'790'000'000'000);
    start();
    server->serve([&] {
      server->of<Newcomers>() = {.guided = false, .settled = true};
      server->of<Commands>().allowed = false;
    });
    logIn(me);
  }
  int below(size_t end) { return int(chance() % end); }
  template <class T>
  T anyOf(const std::vector<T>& all) {
    return all[size_t(below(all.size()))];
  }

  // The numbers of all rows in tables whose names hold this word.
  static const std::vector<int>& rowsOf(const std::string& word) {
    static std::map<std::string, std::vector<int>> known;
    const auto [rows, fresh] = known.try_emplace(word);
    if (!fresh) return rows->second;
    const auto list = Tables::file("content/Data/GameData/json/t_filelist.json");
    for (const auto& table : list["t_tablelist"])
      if (const std::string name = table["t_name"]; name.find(word) != name.npos)
        for (const auto& row : Tables::rows(name))
          if (row.contains("id")) rows->second.push_back(row["id"]);
    return rows->second;
  }

  // Mostly one that fits the field's name: "synthesisId", "buildingId", "index".
  int anyNumber(const std::string& field) {
    switch (below(8)) {
      case 0:
        return anyOf<int>({INT_MIN, INT_MAX, -1, 1000, 1 << 24});
      case 1:
        return anyOf(rowsOf("t_"));
      case 2:
        return below(9);
    }
    const auto& town = player(me).of<Standing>().buildings;
    if (field == "id" || field.find("uild") != field.npos)
      return std::next(town.begin(), below(town.size()))->first;
    std::string word = field.substr(0, field.find('I'));
    std::ranges::transform(word, word.begin(), tolower);
    return word.size() < 3 || rowsOf(word).empty() ? below(9) : anyOf(rowsOf(word));
  }

  void fill(Message& message) {
    const auto& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
      const FieldDescriptor* field = type.field(i);
      for (int count = field->is_repeated() ? below(4) : below(8) > 0; count; --count) fill(message, field);
    }
  }
  void fill(Message& message, const FieldDescriptor* field) {
    const auto& fields = *message.GetReflection();
    const bool list = field->is_repeated();
    const int number = anyNumber(field->name());
    const auto text = anyOf<std::string>({"", "你好", "700", "雾岭传说", "{}", "x", "1=5;2=7", "-1", "\t"});
    switch (field->cpp_type()) {
      case FieldDescriptor::CPPTYPE_INT32:
        return list ? fields.AddInt32(&message, field, number) : fields.SetInt32(&message, field, number);
      case FieldDescriptor::CPPTYPE_INT64:
        return list ? fields.AddInt64(&message, field, number) : fields.SetInt64(&message, field, number);
      case FieldDescriptor::CPPTYPE_BOOL:
        return fields.SetBool(&message, field, below(2));
      case FieldDescriptor::CPPTYPE_STRING:
        return list ? fields.AddString(&message, field, text) : fields.SetString(&message, field, text);
      case FieldDescriptor::CPPTYPE_MESSAGE:
        return fill(list ? *fields.AddMessage(&message, field) : *fields.MutableMessage(&message, field));
      default:
        FAIL() << field->full_name();
    }
  }
};

TEST(Tables, ARowWithoutAKeyIsAnException) {
  EXPECT_THROW(Tables::row("t_synthesis", 10002)["F_building"].is_null(), std::exception);
}

TEST_F(OddRequests, EndNothingAndFailNowhere) {
  std::atomic<bool> known = true;
  std::mutex lock;
  std::vector<std::string> failures;
  const auto subscription = Log::subscribe(Log::On::WritingThread, [&](const LogEntry& entry) {
    if (entry.text.find("doesn't know request") != entry.text.npos) known = false;
    std::lock_guard hold(lock);
    if (entry.type == LogType::Exception) failures.push_back(entry.text);
  });
  const auto& ids = *google::protobuf::DescriptorPool::generated_pool()->FindEnumTypeByName("protocol.MSG");
  int handlers = 0;
  for (int i = 0; i < ids.value_count(); ++i) {
    const std::string name = ids.value(i)->name().substr(3);
    const auto request = OtherPlayer::made(name);
    if (!request || !name.ends_with("Req") || name == "LoginReq") continue;
    if (name == "GuideListReq") continue;  // another test answers it, slowly
    known = true;
    ask(me, name);
    for (int count = 0; known && count < 2000; ++count) {
      request->Clear();
      {
        std::lock_guard hold(server->lock());
        fill(*request);
      }
      me.client->post(*request);
      if (count % 100 == 0) me.client->news();
    }
    handlers += known;
    me.client->news();
    EXPECT_THAT(failures, testing::IsEmpty()) << name;
    failures.clear();
  }
  EXPECT_GT(handlers, 100);
  for (const auto& [item, count] : bag(me)) EXPECT_GE(count, 0) << item;
  start();
  logIn(me);
  EXPECT_THAT(ask(me, "LoginWorldReq"), testing::HasSubstr("BuildingInitRes"));
}
