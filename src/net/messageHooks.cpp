#include <google/protobuf/message.h>

#include <cstring>
#include <map>
#include <memory>
#include <unordered_map>

#include "engine/hotfix.h"
#include "engine/scripts.h"
#include "net/messageValue.h"
#include "protocol/plugin/hook.h"

using google::protobuf::Message;
using protocol::Hook;

// Scripts may step into the getters and setters of messages. "LoginRes.get_state" is called with the message
// and gives the value that the game reads; "LoginRes.set_state" is called with the message once the new value
// is in it, and may give another.
namespace {

struct Script {
  Value::Function function;
  bool running = false;  // what it calls finds the member as it was written

  Values run(const Value& message) {
    struct Mark {
      bool& running;
      explicit Mark(bool& running) : running(running) { running = true; }
      ~Mark() { running = false; }
    } mark(running);
    return function({message});
  }
};

std::unordered_map<const Hook*, std::shared_ptr<Script>> scripts;  // main thread only

// Getters return references, so an answer is kept for good; equal ones are kept once.
const Message* keep(std::unique_ptr<Message> answer) {
  static std::map<std::pair<const google::protobuf::Descriptor*, std::string>, std::unique_ptr<Message>> kept;
  auto& place = kept[{answer->GetDescriptor(), answer->SerializeAsString()}];
  if (!place) place = std::move(answer);
  return place.get();
}

// None leaves the member as it was written.
const Message* answer(const Hook& hook, Script& script, const Message& message) {
  const Values given = script.run(toValue(message));  // a copy, which it may keep longer than the game does

  const std::string action(strchr(hook.member, '.') + 1);  // "get_state"
  const auto give = [&](Message& to) {
    fillMessage(
        to, toValue(std::map<std::string, Value>{{action.substr(4), given.empty() ? Value{} : given[0]}}));
  };
  if (action.starts_with("set_")) {
    if (!given.empty()) give(const_cast<Message&>(message));  // setters run on what can be changed
    return nullptr;
  }
  if (given.empty()) throw WrongValue("the function returns nothing");
  std::unique_ptr<Message> answer(message.New());
  give(*answer);
  return keep(std::move(answer));
}

const Message* step(Hook& hook, const Message& message) {
  if (!onMainThread()) return nullptr;
  const auto script = scripts.at(&hook);  // it may take itself out
  if (script->running || hasEnded(script->function)) return nullptr;
  try {
    return answer(hook, *script, message);
  } catch (const ScriptError& mistake) {
    tellMistake(hook.member, mistake.what());
  } catch (const WrongValue& mistake) {
    tellMistake(hook.member, str(placeOf(script->function), ": ", mistake.what()));
  }
  return nullptr;
}

std::vector<std::string> names() {
  std::vector<std::string> names;
  for (auto table : Hook::tables())
    for (const Hook& hook : table) names.push_back(hook.member);
  return names;
}

bool fill(std::string_view member, Value::Function function) {
  for (auto table : Hook::tables())
    for (Hook& hook : table) {
      if (hook.member != member) continue;
      const auto before = scripts.find(&hook);
      Hotfix::tellChange(hook.member, before == scripts.end() ? nullptr : &before->second->function,
                         function);
      hook.filled = bool(function);
      if (function)
        scripts[&hook] = std::make_shared<Script>(Script{std::move(function)});
      else
        scripts.erase(&hook);
      return true;
    }
  return false;
}

const bool added = (Hook::step = &step, Hotfix::add({&names, &fill}));

}  // namespace
