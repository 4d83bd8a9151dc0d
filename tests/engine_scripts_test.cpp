// Scripts that replace what the game's methods do.
#include <gmock/gmock.h>

#include <ctime>

#include "core/orderedMap.h"
#include "engine/hotfix.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/scripts.h"
#include "engine/signature.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;
using testing::StartsWith;
using testing::ThrowsMessage;

ENUM(AppleBox, Small, Large = 3)

// Sells apples; scripts like to change its prices.
class AppleStall : public Component {
 public:
  CLASS_ENUM(Quality, Poor, Fine = 7)
  using Box = AppleBox;

  static Ref<AppleStall> instance;
  int apples = 10;
  std::vector<std::string> names;
  Ref<AppleStall> neighbour;
  Bound<SceneObject> awning;

  int price(int count) {
    HOTFIX_VALUE(this, count);
    return count * 2;
  }
  int price(const std::string& name) {
    HOTFIX_VALUE(this, name);
    return int(name.size());
  }
  bool sell(int count, int& left) {
    HOTFIX_VALUE(this, count, left);
    left = apples -= count;
    return true;
  }
  void halve(int& left) {
    HOTFIX(this, left);
    left /= 2;
  }
  virtual void close() {
    HOTFIX(this);
    apples = 0;
  }
  void visit(std::function<int(int)> guest) { apples = guest(apples); }
  void spoil() {
    HOTFIX(this);
    throw std::out_of_range("worms");
  }
  void order() { Hotfix::acted(); }  // apples from elsewhere
  void polish() {                    // takes a while
    for (const auto over = std::clock() + CLOCKS_PER_SEC / 50; std::clock() < over;) continue;
  }
  int worth(Quality quality) const { return int(quality); }
  static int stalls(int factor) {
    HOTFIX_VALUE(factor);
    return 3 * factor;
  }
  // Ripens one apple after the other.
  Routine ripen(int count) {
    HOTFIX_ROUTINE(this, count);
    for (; count > 0; --count) {
      co_await nextFrame();
      ++apples;
    }
  }
  Routine harvest() {
    co_await ripen(3);
    apples *= 100;
  }
  static constexpr const char* fruit = "apple";
  static inline Signal<int> bell;
  static void listen(Delegate<int> guest) { bell.add(guest); }
  static void ignore(Delegate<int> guest) { bell.remove(guest); }

  static void members(Class&);
};
Ref<AppleStall> AppleStall::instance;
MEMBERS(AppleStall, Component, instance, apples, names, neighbour, awning,
        (price, int(int), int(const std::string&)), sell, halve, close, visit, spoil, order, polish, worth,
        stalls, ripen, fruit, bell, listen, ignore, (Box))

// The stall's work is sometimes done by others.
inline int weigh(Ref<AppleStall> stall, int more) {
  HOTFIX_VALUE(stall, more);
  return stall->apples + more;
}
KNOWN_AS(AppleStall, weight, weigh)

// Gives every guest a pear.
class PearStall : public AppleStall {
 public:
  int pears = 0;
  void close() override {
    HOTFIX(this);
    ++pears;
    AppleStall::close();
  }
  static void members(Class&);
};
MEMBERS(PearStall, AppleStall, pears, close)

// A manager that is no part of any scene.
class AppleLedger {
 public:
  int total = 0;

  static AppleLedger* book() {
    static AppleLedger only;
    return &only;
  }
  void add(int count) {
    HOTFIX(this, count);
    total += count;
  }
  static void members(Class&);
};
MEMBERS(AppleLedger, void, total, book, add)

namespace {

// Stands for a message.
struct Letter : Look {
  std::map<std::string, Value, std::less<>> fields;
  Value get(std::string_view name) override { return fields.at(std::string(name)); }
  void set(std::string_view name, const Value& value) override { fields[std::string(name)] = value; }
  std::string text() const override { return "a letter"; }
};

class ScriptsTest : public testing::Test {
 protected:
  void SetUp() override {
    stall = Scene::root().addChild("stall").add<AppleStall>();
    AppleStall::instance = stall;
    stall->awning = stall->object().addChild("awning");
  }
  void TearDown() override { Scene::reset(); }

  Values run(const std::string& text) { return scripts->run(text, "test"); }
  std::string answer(const std::string& text) { return run("return tostring(" + text + ")").at(0).text(); }

  Ref<AppleStall> stall;
  std::unique_ptr<Scripts> scripts = std::make_unique<Scripts>();
  std::string logged;
  const Log::Subscription reading =
      Log::subscribe(Log::On::WritingThread, [this](const LogEntry& entry) { logged = entry.text; });
};

TEST_F(ScriptsTest, ReplacesAMethodAndGoesOnWithIt) {
  run(R"(hotfix('AppleStall.price(int)', function(self, count) return original(self, count + 1) + original() end))");
  EXPECT_EQ(stall->price(3), 14);
  EXPECT_EQ(stall->price("abc"), 3) << "the other form keeps its own body";
  run(R"(hotfix('AppleStall.price(int)', function(self, count) return self:price(count) + self.apples end))");
  EXPECT_EQ(stall->price(3), 16) << "called from there, the method is itself";
  run(R"(hotfix('AppleStall.price(int)', nil)
         hotfix('AppleStall.stalls', function(factor) return original(factor + 1) end))");
  EXPECT_EQ(stall->price(3), 6);
  EXPECT_EQ(AppleStall::stalls(1), 6);
  EXPECT_THAT([&] { run("original()"); }, ThrowsMessage<std::exception>(HasSubstr("test:1: original")));
}

TEST_F(ScriptsTest, GoesOnWithTheVeryBodyThatWasReplaced) {
  Ref<PearStall> pears = Scene::root().addChild("pears").add<PearStall>();
  run(R"(closed = 0
         hotfix('AppleStall.close', function(self) closed = closed + 1 original() end))");
  pears->close();
  EXPECT_EQ(pears->pears, 1) << "the derived method must not run again";
  EXPECT_EQ(pears->apples, 0);
  EXPECT_EQ(answer("closed"), "1");
}

TEST_F(ScriptsTest, ReplacesWhatAClassInheritsForItAlone) {
  Ref<PearStall> pears = Scene::root().addChild("pears").add<PearStall>();
  run(R"(hotfix('PearStall.price(int)', function(self, count) return original() + 100 end))");
  EXPECT_EQ(pears->price(1), 102);
  EXPECT_EQ(stall->price(1), 2);
  run(R"(hotfix('AppleStall.price(int)', function(self, count) return original() + 1000 end))");
  EXPECT_EQ(pears->price(1), 1102) << "the nearer one goes on with the more general one";
  EXPECT_EQ(stall->price(1), 1002);
  run(R"(hotfix('AppleStall.price(int)', nil))");
  EXPECT_EQ(pears->price(1), 102);
  EXPECT_ANY_THROW(run("hotfix('PearStall.stalls', function() end)")) << "it has no object to tell the class";
}

TEST_F(ScriptsTest, MendsOtherObjectsToo) {
  stall->neighbour = Scene::root().addChild("next").add<AppleStall>();
  run(R"(hotfix('AppleStall.price(int)', function(self, count)
           return original() + 1 + (self.neighbour and self.neighbour:price(count) or 0)
         end))");
  EXPECT_EQ(stall->price(1), 6);
}

TEST_F(ScriptsTest, ListsWhatCanBeReplaced) {
  EXPECT_THAT(Hotfix::names(), testing::IsSupersetOf({"AppleStall:price(int)", "AppleStall.stalls(int)"}));
}

TEST_F(ScriptsTest, FindsAFunctionUnderTheMethodsName) {
  EXPECT_EQ(answer("AppleStall.instance:weight(5)"), "15");
  run("hotfix('AppleStall.weight', function(stall, more) return original(stall, 2 * more) end)");
  EXPECT_EQ(weigh(stall, 5), 20);
}

TEST_F(ScriptsTest, ListensWithAFunctionUntilTakenBack) {
  run(R"(heard = 0
         function hear(apples) heard = heard + apples end
         AppleStall.listen(hear))");
  AppleStall::bell(3);
  run("AppleStall.ignore(function() end) AppleStall.ignore(hear)");
  AppleStall::bell(4);
  EXPECT_EQ(answer("heard"), "3");
}

TEST_F(ScriptsTest, HandsOutArgumentsBackAsFurtherResults) {
  run(R"(hotfix("AppleStall.sell", function(self, count, left) return false, left + count end))");
  int left = 5;
  EXPECT_FALSE(stall->sell(2, left));
  EXPECT_EQ(left, 7);
  EXPECT_EQ(stall->apples, 10) << "its own body was skipped";
}

TEST_F(ScriptsTest, GivesTheMethodsBackWhenItCloses) {
  run(R"(hotfix("AppleStall.close", function(self) end)
         every(1, function() AppleStall.instance.apples = 99 end))");
  scripts.reset();
  stall->close();
  Loop::frame(2);
  EXPECT_EQ(stall->apples, 0);
}

TEST_F(ScriptsTest, AMistakeIsLoggedWithScriptLineAndMethod) {
  run("hotfix('AppleStall.close', function(self)\n  local nothing\n  nothing.field = 1\nend)");
  stall->close();
  EXPECT_THAT(logged, StartsWith("AppleStall.close: test:3: attempt to index a nil"));
  EXPECT_THAT([&] { run("local a =\n= 2"); }, ThrowsMessage<std::exception>(HasSubstr("test:2:")));
}

// It may be called for each tile of the ground.
TEST_F(ScriptsTest, AMistakeMadeAThousandTimesIsToldOnceAFrame) {
  int told = 0;
  const auto counting = Log::subscribe(
      Log::On::WritingThread, [&](const LogEntry& entry) { told += entry.type == LogType::Exception; });
  run("hotfix('AppleStall.close', function() error('always') end)");
  for (int frame = 1; frame <= 3; ++frame) {
    for (int i = 0; i < 1000; ++i) stall->close();
    EXPECT_EQ(told, frame);
    Loop::frame(0.1f);
  }
  run("calls = 0 hotfix('AppleStall.close', function() calls = calls + 1 error(calls) end)");
  const auto begin = std::clock();
  for (int i = 0; i < 200; ++i) stall->close();
  EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC) << "others are told at once, each with its stack";
}

// Whatever the script has done, the method does its work, and never twice.
TEST_F(ScriptsTest, AfterAMistakeTheMethodGoesOn) {
  Ref<PearStall> pears = Scene::root().addChild("pears").add<PearStall>();
  const std::string endless = "this runs without end";
  const std::pair<const char*, std::string> cases[] = {
      {"error('early')", "early"},
      {"original() error('late')", "late"},
      {"pcall(original) error('caught')", "caught"},
      {"self:close() error('by itself')", "by itself"},
      {"hotfix('PearStall.close', nil) original() error('once')", "once"},
      {"original('pears')", "original() needs the object first"},
      {"require 'nothing'", "there is no module nothing"},
      {"local function deep() return 1 + deep() end deep()", "stack overflow"},
      {"local function deep() AppleStall.instance:visit(deep) end deep()", "C stack overflow"},
      {"local all = {} while true do all[#all + 1] = ('x'):rep(1e7) .. #all end", "not enough memory"},
      {"while true do end", endless},
      {"for i = 1, 500 do self:polish() end", endless},
      {"for i = 1, 500 do pcall(self.polish, self) end", endless},
      {"while true do pcall(function() while true do end end) end", endless},
      {"while true do pcall(coroutine.wrap(function() while true do end end)) end", endless},
  };
  for (const auto& [body, mistake] : cases) {
    run(str("hotfix('PearStall.close', function(self) ", body, " end)"));
    ScriptTurn::longest = mistake == endless ? 0.1 : 60;  // the others get there on a slow machine, too
    pears->pears = 0;
    pears->close();
    EXPECT_EQ(pears->pears, 1) << body;
    EXPECT_THAT(logged, StartsWith("PearStall.close: test:1: ")) << body;
    EXPECT_THAT(logged, HasSubstr(mistake)) << body;
    Loop::frame(0.1f);
  }
  logged.clear();
  pears->close();
  EXPECT_EQ(logged, "") << "what ran without end isn't called again";
  EXPECT_EQ(pears->pears, 2);
}

TEST_F(ScriptsTest, OneThatTakesAllMemoryStopsNoOther) {
  run("hotfix('AppleStall.price(int)', function() return 17 end)");
  // In large pieces first, since many small ones take a slow machine minutes.
  const std::string eat =
      "local function eat(size) all = setmetatable({all, ('x'):rep(size)}, {__gc = function() end}) end "
      "for i = 1, 240 do eat(1e6) end while true do eat(0) end";
  for (const std::string& eater :
       {"hotfix('AppleStall.close', function() pcall(function() local all " + eat + " end) end)",
        "local all later(0, function() " + eat + " end)"}) {
    run(eater);
    stall->close();
    Loop::frame(0.1f);
    logged.clear();
    EXPECT_EQ(stall->price(1), 17) << logged;
  }
}

// Each further call would search all that is kept, in vain, and the game would stand still meanwhile.
TEST_F(ScriptsTest, OneThatKeepsAllMemoryIsCalledTwice) {
  run(R"(hotfix('AppleStall.price(int)', function() return 17 end)
         kept, calls = {}, 0
         every(0, function()
           calls = calls + 1
           while true do kept[#kept + 1] = ('x'):rep(1000000) end
         end))");
  for (int i = 0; i < 5; ++i) Loop::frame(0.1f);
  EXPECT_EQ(answer("calls"), "2");
  EXPECT_TRUE(scripts->hasFailed()) << "the next login begins anew";
  EXPECT_EQ(stall->price(1), 17);
}

// Each function is another one, so that none of them is called again.
TEST_F(ScriptsTest, WhatIsMadeAnewHoldsUpTheGameOnce) {
  ScriptTurn::longest = 0.2;
  run(R"(rounds, quick = {}, 0
         local function careful(work) return function() work() end end
         local function endless()
           table.insert(rounds, 0)
           while true do rounds[#rounds] = rounds[#rounds] + 1 end
         end
         every(0, function()
           later(0, careful(endless))
           later(0, careful(function() quick = quick + 1 end))
         end))");
  for (int i = 0; i < 6; ++i) Loop::frame(0.1f);
  EXPECT_EQ(answer("rounds[1] > 5 * rounds[#rounds]"), "true") << answer("table.concat(rounds, ' ')");
  EXPECT_EQ(answer("quick"), "5") << "from the same place";
}

// The player has tapped once, and pays once.
TEST_F(ScriptsTest, AfterAMistakeNothingIsDoneTwice) {
  Ref<PearStall> pears = Scene::root().addChild("pears").add<PearStall>();
  run("hotfix('AppleStall.spoil', function(self) self:order() error('inside') end)");
  const std::pair<const char*, int> cases[] = {
      {"self:order() error('late')", 0},
      {"self:spoil() error('late')", 0},
      {"pcall(self.order, self) self.aples = 1", 0},
      {"later(0, function() self:order() end) error('early')", 1},
      {"local go = original later(0, function() go() end) error('early')", 1},
      {"local go = original later(0, function() go() end) self:order() error('late')", 1},
  };
  for (const auto& [body, times] : cases) {
    run(str("hotfix('PearStall.close', function(self) ", body, " end)"));
    pears->pears = 0;
    pears->close();
    Loop::frame(0.1f);
    EXPECT_EQ(pears->pears, times) << body;
  }
  run("hotfix('AppleStall.price(int)', function(self) self:order() end)");
  EXPECT_EQ(stall->price(3), 6) << "its caller needs an answer";
}

// Others wait until a routine has ended, and stop it.
TEST_F(ScriptsTest, ARoutineLastsAsLongAsItsOriginal) {
  for (const char* body : {"original(self, count + 1)", "error('early')", ""}) {
    run(str("hotfix('AppleStall.ripen', function(self, count) ", body, " end)"));
    stall->apples = 1;
    stall->harvest();
    for (int i = 0; i < 9; ++i) Loop::frame(0.1f);
    EXPECT_EQ(stall->apples, body[0] == 'o' ? 500 : body[0] ? 400 : 100) << body;
  }
  run("hotfix('AppleStall.ripen', function() original() end)");
  stall->apples = 1;
  Routine ripening = stall->ripen(9);
  Loop::frame(0.1f);
  ripening.stop();
  Loop::frame(0.1f);
  EXPECT_EQ(stall->apples, 2);
}

// What looks right and does nothing.
TEST_F(ScriptsTest, SaysWhatWouldPassUnnoticed) {
  const std::pair<const char*, const char*> cases[] = {
      {"hotfix('AppleStall.close', function() end)\nhotfix('AppleStall:close()', function() end)",
       "AppleStall.close(): the script of test:2 takes the place of that of test:1"},
      {"hotfix('AppleStall.close', nil) hotfix('AppleStall.close', nil)",
       "AppleStall.close(): there is no script to take out"},
      {"AppleStall.ignore(haer)", "test:1: nothing has the name haer"},
      {"coroutine.resume(coroutine.create(function() error('asleep') end))", "test:1: asleep"},
  };
  for (const auto& [text, told] : cases) {
    run(text);
    EXPECT_THAT(logged, StartsWith(told));
  }
}

// The caller of a method that answers can't go on without an answer.
TEST_F(ScriptsTest, AfterAMistakeTheOriginalAnswers) {
  struct {
    const char *body, *mistake;
    int price;
  } const cases[] = {
      {"error('no price')", "no price", 6},
      {"original(self, 10) error('too late')", "too late", 20},
      {"local price = original()", "the function returns nothing", 6},
      {"return nil", "an answer is needed, not nil", 6},
      {"return 'much'", "a number is needed, not \"much\"", 6},
      {"return original(self, 'many')", "a number is needed, not \"many\"", 6},
      {"return original(3)", "original() needs the object first", 6},
      {"local t = {} t.t = t return t", "a table that holds itself can't be handed over", 6},
  };
  for (const auto& [body, mistake, price] : cases) {
    run(str("hotfix('AppleStall.price(int)', function(self, count) ", body, " end)"));
    EXPECT_EQ(stall->price(3), price) << body;
    EXPECT_THAT(logged, StartsWith(str("AppleStall.price: test:1: ", mistake)));
  }
}

// Results that go into arguments come from where the answer comes from.
TEST_F(ScriptsTest, WhatIsAnsweredBelongsTogether) {
  const std::pair<const char*, int> cases[] = {
      {"return true, 3", 3},   {"return true", 5},  {"return 1 .. nil", 8},     {"return nil, 3", 8},
      {"return 'sold', 3", 8}, {"return {}, 3", 8}, {"return true, 'many'", 8},
  };
  for (const auto& [body, expected] : cases) {
    run(str("hotfix('AppleStall.sell', function(self, count, left) ", body, " end)"));
    stall->apples = 10;
    int left = 5;
    EXPECT_TRUE(stall->sell(2, left)) << body;
    EXPECT_EQ(left, expected) << body;
  }
  int left = 8;
  run("hotfix('AppleStall.halve', function() original() end)");
  stall->halve(left);
  EXPECT_EQ(left, 4);
}

TEST_F(ScriptsTest, RefusesWhatIsNoValueOfTheRightKind) {
  run("stall = AppleStall.instance");
  const std::pair<const char*, const char*> cases[] = {
      {"stall.apples = 'abc'", "apples: a number is needed, not \"abc\""},
      {"stall.apples = nil", "apples: a value is needed, not nil"},
      {"stall.apples = {}", "apples: a number is needed, not a table"},
      {"stall.names = 'Gala'", "names: a list is needed, not \"Gala\""},
      {"stall.names = {'Gala', stall}", "names: a text is needed, not AppleStall"},
      {"stall.neighbour = stall:object()", "neighbour: AppleStall is needed, not an object"},
      {"stall.awning:destroy()", "AppleStall needs awning"},
      {"stall:price({})", "price: a number is needed, not a table"},
      {"AppleStall:stalls(1)", "AppleStall is no value"},
      {"AppleStall.bell = function() end", "bell: a script can't listen here"},
      {"AppleStall.listen('bell')", "listen: a function is needed, not \"bell\""},
      {"stall:visit(function(apples) return 'none' end)", "visit: a number is needed, not \"none\""},
  };
  for (const auto& one : cases)
    EXPECT_THAT([&] { run(one.first); },
                ThrowsMessage<std::exception>(HasSubstr(str("test:1: ", one.second))))
        << one.first;
  const Value word = run("return 'reddish'").at(0);
  EXPECT_THROW(word.as<bool>(), WrongValue);
  EXPECT_THROW(word.as<Color>(), WrongValue);
  EXPECT_THROW(word.as<AppleLedger>(), WrongValue);
  run("stall.neighbour = stall stall.neighbour = nil stall.apples = '12' stall:price()");
  EXPECT_EQ(stall->apples, 12) << "as in the language itself";
}

// A finalizer may run after that of what it uses, and after the end of the scripts.
TEST_F(ScriptsTest, SurvivesWhatIsMissingOrHasBeenCollected) {
  for (const char* missing : {"Scene.keep(Scene.find('nobody'))", "copy(Scene.find('nobody'))"})
    EXPECT_THAT([&] { run(missing); }, ThrowsMessage<std::exception>(HasSubstr("test:1: "))) << missing;
  run(R"(
    last = setmetatable({}, {__gc = function(self)
      for _, use in ipairs{function() return self.stall.apples end, function() return self.book.total end,
                           function() return self.price(self.stall, 1) end, function() return self.go() end,
                           function() hotfix('AppleStall.close', function() end) end}
      do pcall(use) end
      print('all tried')
    end})
    hotfix('AppleStall.price(int)', function(self)
      last.go, last.stall, last.book, last.price = original, self, AppleLedger.book(), self.price
      return 0
    end))");
  stall->price(1);
  scripts.reset();
  EXPECT_EQ(logged, "all tried");
  stall->close();
  EXPECT_EQ(stall->apples, 0);
}

TEST_F(ScriptsTest, WhatTheGameThrowsGoesThroughTheScript) {
  EXPECT_THAT(run("return pcall(function() AppleStall.instance:spoil() end)").at(1).text(),
              HasSubstr("test:1: worms"));
  run("hotfix('AppleStall.spoil', function(self) original() end)");
  EXPECT_THROW(stall->spoil(), std::out_of_range);
}

TEST_F(ScriptsTest, SaysThatAnObjectHasGone) {
  run("stall = AppleStall.instance");
  EXPECT_EQ(answer("alive(stall)"), "true");
  stall->object().destroy();
  EXPECT_EQ(answer("alive(stall)"), "false");
  EXPECT_EQ(answer("AppleStall.instance"), "nil");
  for (const char* use : {"return stall.apples", "stall.apples = 1", "stall:close()"})
    EXPECT_THAT([&] { run(use); }, ThrowsMessage<std::exception>(HasSubstr("the object isn't there"))) << use;
}

TEST_F(ScriptsTest, ReachesMembersMethodsAndEnumsByName) {
  const std::pair<const char*, const char*> cases[] = {
      {"AppleStall.instance == AppleStall.instance", "true"},
      {"AppleStall.instance:price(4)", "8"},
      {"AppleStall.instance:price('four!')", "5"},
      {"AppleStall.stalls(2)", "6"},
      {"AppleStall.instance.stalls(2)", "6"},
      {"AppleStall.Quality.Fine", "7"},
      {"AppleStall.instance:worth('Fine')", "7"},
      {"AppleStall.instance:object():getComponent('AppleStall').apples", "10"},
      {"Scene.find('stall').name", "stall"},
      {"LogType.Warning", "2"},
      {"Quality.Fine", "7"},
      {"AppleStall.Box.Large", "3"},
      {"AppleStall.fruit", "apple"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(answer(text), expected) << text;
  const std::pair<const char*, const char*> mistakes[] = {
      {"AppleStall.instance.aples", "AppleStall has no member aples, did you mean apples?"},
      {"AppleStall.stals(2)", "AppleStall has no member stals, did you mean stalls?"},
      {"AppleStall.apples", "belongs to each AppleStall"},
      {"AppleStall.price(3)", "write object:price()"},
      {"(function() AppleStall.fruit = 'pear' end)()", "fruit is a constant"},
      {"LogType.Waning", "LogType has no member Waning, did you mean Warning?"},
      {"(function() LogType.Warning = 3 end)()", "LogType's values can't be changed"},
      {"hotfix('AppleStall.price(long)', nil)", "say which one: AppleStall.price("},
      {"hotfix('AppleStall:stalls', nil)", "AppleStall.stalls has no object: write a dot"},
  };
  for (const auto& one : mistakes)
    EXPECT_THAT([&] { answer(one.first); }, ThrowsMessage<std::exception>(HasSubstr(one.second)))
        << one.first;
  EXPECT_EQ(answer("(function() for name, n in pairs(LogType) do if n == 2 then return name end end end)()"),
            "Warning");
}

TEST_F(ScriptsTest, CarriesListsAndFunctionsBothWays) {
  run(R"(local stall = AppleStall.instance
         stall.names = {"Gala", "Elstar"}
         stall:visit(function(apples) return apples + #stall.names end))");
  EXPECT_THAT(stall->names, ElementsAre("Gala", "Elstar"));
  EXPECT_EQ(stall->apples, 12);
  run("coroutine.wrap(function() AppleStall.instance:visit(function(apples) return apples + 1 end) end)()");
  EXPECT_EQ(stall->apples, 13);

  auto twice = run("return function(x) return x * 2, 'and more' end").at(0).as<std::function<int(int)>>();
  EXPECT_EQ(twice(21), 42);
  using Prices = std::map<int, std::string>;
  EXPECT_EQ(run("return {[1] = 'a', [3] = 'c'}").at(0).as<Prices>(), (Prices{{1, "a"}, {3, "c"}}));
  EXPECT_EQ(run("return {[1001] = 'b'}").at(0).as<Prices>(), (Prices{{1001, "b"}}));
  EXPECT_ANY_THROW(run("local t = {} t.t = t return t"));
}

TEST_F(ScriptsTest, AMapKeepsItsOrder) {
  using Prices = std::vector<std::pair<std::string, int>>;
  const auto change =
      run("return function(prices) prices.plum, prices.pear, prices.fig = 9, nil, 4 return prices end")
          .at(0)
          .as<std::function<Prices(Prices)>>();
  EXPECT_THAT(change({{"plum", 1}, {"apple", 2}, {"pear", 3}, {"cherry", 7}}),
              ElementsAre(Pair("plum", 9), Pair("apple", 2), Pair("cherry", 7), Pair("fig", 4)));
  EXPECT_THAT(change({{"apple", 2}, {"cherry", 7}}),
              ElementsAre(Pair("apple", 2), Pair("cherry", 7), Pair("fig", 4), Pair("plum", 9)));
  using Rewards = OrderedMap<int, int>;  // whose keys could be those of a list
  const auto handOn = run("return function(all) return all end").at(0).as<std::function<Rewards(Rewards)>>();
  EXPECT_THAT(handOn({{2, 800}, {1, 10}}), ElementsAre(Pair(2, 800), Pair(1, 10)));
}

TEST_F(ScriptsTest, ReadsMessagesAndManagers) {
  auto letter = std::make_shared<Letter>();
  letter->fields["lines"] = toValue(std::vector<int>{3, 4});
  auto answer =
      run("return function(letter) letter.sum = letter.lines[1] + letter.lines[2] return letter end");
  const Values back = (*std::get<std::shared_ptr<Value::Function>>(answer.at(0).held))({{letter}});
  EXPECT_EQ(letter->fields["sum"].whole(), 7);
  EXPECT_EQ(std::get<std::shared_ptr<Look>>(back.at(0).held), letter);

  run(R"(hotfix('AppleLedger.add', function(self, count) self:add(count * 2) self.total = self.total + 1 end))");
  AppleLedger::book()->add(5);
  EXPECT_EQ(AppleLedger::book()->total, 11);
  EXPECT_EQ(this->answer("AppleLedger.book() == AppleLedger.book()"), "true");
  EXPECT_EQ(run("return AppleLedger.book()").at(0).as<AppleLedger>().total, 11) << "a copy of it";
}

TEST_F(ScriptsTest, CallsLaterUntilTakenBack) {
  run(R"(count, frames = 0, 0
         every(0, function() frames = frames + 1 end)
         later(1, function() count = count + 100 end)
         local timer
         timer = every(1, function() count = count + 1 if count == 102 then cancel(timer) end end))");
  for (int i = 0; i < 10; ++i) Loop::frame(0.5f);
  EXPECT_EQ(answer("count"), "102");
  EXPECT_EQ(answer("frames"), "10");
}

TEST_F(ScriptsTest, RequiresAModuleOnceAndFromTheFirstLoaderThatHasIt) {
  int asked = 0;
  scripts->addLoader([&](const std::string& module) -> std::optional<std::string> {
    ++asked;
    if (module == "main") return "return {name = ...}";
    return std::nullopt;
  });
  scripts->addLoader([](const std::string&) { return "error('broken')"; });
  EXPECT_EQ(answer("require('main').name .. require('main').name"), "mainmain");
  EXPECT_EQ(asked, 1);
  for (const char* problem : {"other:1: broken", "other has failed"})
    EXPECT_THAT([&] { run("require 'other'"); }, ThrowsMessage<std::exception>(HasSubstr(problem)));
}

TEST_F(ScriptsTest, ReachesNoFilesAndNoProcesses) {
  for (const char* forbidden :
       {"io", "os.execute", "os.remove", "os.rename", "os.exit", "os.getenv", "os.tmpname", "package.loadlib",
        "package.searchers", "package.loaded.io", "package.loaded.os.execute", "package.loaded._G.dofile",
        "package.loaded.debug.getregistry", "dofile", "loadfile", "debug.getregistry", "debug.getupvalue",
        "getmetatable(AppleStall.instance)", "getmetatable(_G)"})
    EXPECT_EQ(
        run(std::string("local ok, it = pcall(function() return ") + forbidden + " end) return ok and it")
            .at(0)
            .truth(),
        false)
        << forbidden;
  const std::string prepared = "string.dump(function() end)";
  EXPECT_EQ(answer("load(" + prepared + ")"), "nil");
  EXPECT_EQ(answer("load(" + prepared + ", 'x', 'b')"), "nil");
  EXPECT_ANY_THROW(scripts->run(run("return " + prepared).at(0).text(), "prepared"));
}

TEST(Signatures, ReadAlikeFromAllCompilers) {
  const std::pair<const char*, const char*> cases[] = {
      {"static std::string Tarn::UserData::TownName(const std::string&, long int, short unsigned int)",
       "Tarn.UserData.TownName(string,long,short unsigned)"},
      {"static std::string Tarn::UserData::TownName(const std::string &, long, unsigned short)",
       "Tarn.UserData.TownName(string,long,short unsigned)"},
      {"virtual std::map<int, std::function<void(int)> > {anonymous}::Hidden::f(std::function<void(bool, "
       "int)>, "
       "Ref<Tarn::UBuilding>, const std::vector<std::__cxx11::basic_string<char> >&) const",
       "Hidden.f(function<void(bool,int)>,Ref<UBuilding>,vector<string>)"},
      {"virtual std::map<int, std::function<void (int)>> (anonymous namespace)::Hidden::f(std::function<void "
       "(bool, int)>, Ref<Tarn::UBuilding>, const std::vector<std::string> &) const",
       "Hidden.f(function<void(bool,int)>,Ref<UBuilding>,vector<string>)"},
      {"Tarn::UBuilding *Map::at()", "Map.at()"},
      {"nameEdit::nameEdit({anonymous}::Box)", "nameEdit.nameEdit(Box)"},
  };
  for (const auto& [written, expected] : cases) EXPECT_EQ(Signature(written).text(), expected);
}

}  // namespace
