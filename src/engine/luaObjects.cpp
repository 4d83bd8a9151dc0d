// How scripts see objects, classes and enums.
#include "engine/hotfix.h"
#include "engine/luaBridge.h"
#include "engine/object.h"
#include "engine/templateSource.h"

namespace {

using HeldLook = std::shared_ptr<Look>;

// A script's name for a class or an enum, or for a namespace when there is neither of that name.
struct Named {
  std::string name;  // "Tarn.UserData"
  const Class* type = nullptr;
  EnumNames::Get values = nullptr;
};

// None for what is no object of ours; throws for one that has gone.
Instance instanceAt(lua_State* lua, int index) {
  if (const auto* look = Lua::held<HeldLook>(lua, index)) return Instance::of({*look});
  const AnyRef* ref = Lua::held<AnyRef>(lua, index);
  return ref ? Instance::of({*ref}) : Instance();
}

std::string_view textAt(lua_State* lua, int index) {
  size_t size = 0;
  const char* text = luaL_checklstring(lua, index, &size);
  return {text, size};
}

[[noreturn]] void failToFind(std::string_view name, std::string_view owner,
                             const std::vector<std::string_view>& names) {
  throw std::invalid_argument(str(owner, " has no member ", name, suggest(name, names)));
}

const Member& memberNamed(const Class& type, std::string_view name) {
  if (const Member* member = type.find(name)) return *member;
  failToFind(name, type.name, memberNames(type));
}

// What fails for what a script has given tells whose it was.
template <class F>
auto naming(const Member& member, F action) {
  try {
    return action();
  } catch (const std::invalid_argument& problem) {
    throw WrongValue(str(member.name, ": ", problem.what()));
  }
}

// The script's line that has called, "main:12: ".
std::string whereIn(lua_State* lua) {
  luaL_where(lua, 1);
  const std::string place = lua_tostring(lua, -1);
  lua_pop(lua, 1);
  return place;
}

// --- Methods ---

struct Call {
  const Member* method;
  Values arguments;
};

// `given` may begin with the object, as in object:method(), or be the arguments of a static method.
Call findCall(const Class& type, std::string_view name, Values given, bool hasObject) {
  const Values inner(given.begin() + hasObject, given.end());
  const Member* ofObject = hasObject ? type.find(name, &inner) : nullptr;
  if (ofObject && ofObject->accepts(inner)) return {ofObject, inner};
  const Member* method = type.find(name, &given);
  if (method->isStatic) return {method, std::move(given)};
  if (ofObject) return {ofObject, inner};
  throw std::invalid_argument(str(name, " needs its object: write object:", name, "()"));
}

// What a template has given to a class must stay as long as the class: it would fail in each frame.
void refuseToDestroy(const SceneObject& object) {
  const auto within = [&](const SceneObject* part) {
    while (part && part != &object) part = part->parent();
    return bool(part);
  };
  for (const SceneObject* above = object.parent(); above; above = above->parent())
    for (const auto& holder : above->components())
      for (const Member* field : holder->type().fields()) {
        if (!field->type->bound) continue;
        const Value held = field->type->get(field->field(holder.get()));
        const Target* const part = std::get<AnyRef>(held.held).get();
        const auto* component = dynamic_cast<const Component*>(part);
        if (within(component ? &component->object() : dynamic_cast<const SceneObject*>(part)))
          throw std::invalid_argument(
              str(holder->type().name, " needs ", field->name, "; setActive(false) hides an object"));
      }
}

int callMethod(lua_State* lua) {
  Lua::watch(lua);
  const Class& type = *static_cast<const Class*>(lua_touserdata(lua, lua_upvalueindex(1)));
  const Instance self = instanceAt(lua, 1);
  const Call call = findCall(type, textAt(lua, lua_upvalueindex(2)), Lua::takeAll(lua, 1),
                             self.type && self.type->is(type));
  if (call.method->name == "destroy" && self.type == &Class::of<SceneObject>())
    refuseToDestroy(*static_cast<const SceneObject*>(self.object));
  return naming(*call.method, [&] {
    return Lua::pushAll(lua, call.method->call(*call.method, self.object, call.arguments));
  });
}

int pushMember(lua_State* lua, const Class& type, void* object, std::string_view name) {
  const Member& member = memberNamed(type, name);
  if (member.type) {
    Lua::push(lua, member.type->get(member.field(object)));
    return 1;
  }
  lua_pushlightuserdata(lua, const_cast<Class*>(&type));
  lua_pushlstring(lua, name.data(), name.size());
  lua_pushcclosure(lua, &Lua::function<callMethod>, 2);
  return 1;
}

void setMember(const Member& member, void* object, const Value& value) {
  if (!member.type) throw std::invalid_argument(str(member.name, " is a method; replace it with hotfix()"));
  if (member.constant) throw std::invalid_argument(str(member.name, " is a constant"));
  void* const field = member.field(object);
  const Value before = member.type->get(field);
  naming(member, [&] {
    member.type->set(field, value);
    if (!value.none() || mayBeNil(member.type->get(field))) return;
    member.type->set(field, before);
    throw WrongValue("a value", value);
  });
}

// --- Objects ---

int getOfObject(lua_State* lua) {
  const Instance self = instanceAt(lua, 1);
  return pushMember(lua, *self.type, self.object, textAt(lua, 2));
}

int setOfObject(lua_State* lua) {
  const Instance self = instanceAt(lua, 1);
  setMember(memberNamed(*self.type, textAt(lua, 2)), self.object, Lua::take(lua, 3));
  return 0;
}

int describeObject(lua_State* lua) {
  const Target* target = Lua::held<AnyRef>(lua, 1)->get();
  std::string text = "an object that has gone";
  if (auto* component = dynamic_cast<const Component*>(target))
    text = str(component->type().name, " of ", component->object().name);
  if (auto* object = dynamic_cast<const SceneObject*>(target)) text = object->name;
  Lua::push(lua, {text});
  return 1;
}

int alive(lua_State* lua) {
  const AnyRef* object = Lua::held<AnyRef>(lua, 1);
  lua_pushboolean(lua, object && *object);
  return 1;
}

const char* const knownObjects = "objects";  // by identity, so that scripts can use objects as keys

// --- Looks ---

int getOfLook(lua_State* lua) {
  if (instanceAt(lua, 1).type) return getOfObject(lua);
  Lua::push(lua, (*Lua::held<HeldLook>(lua, 1))->get(textAt(lua, 2)));
  return 1;
}

int setOfLook(lua_State* lua) {
  if (instanceAt(lua, 1).type) return setOfObject(lua);
  (*Lua::held<HeldLook>(lua, 1))->set(textAt(lua, 2), Lua::take(lua, 3));
  return 0;
}

int describeLook(lua_State* lua) {
  Lua::push(lua, {(*Lua::held<HeldLook>(lua, 1))->text()});
  return 1;
}

int sameLook(lua_State* lua) {
  const Instance a = instanceAt(lua, 1), b = instanceAt(lua, 2);
  const auto *x = Lua::held<HeldLook>(lua, 1), *y = Lua::held<HeldLook>(lua, 2);
  lua_pushboolean(lua, a.object ? a.object == b.object : x && y && *x == *y);
  return 1;
}

// --- Classes, enums and namespaces by name ---

// Leaves nil when nothing has the name.
int pushNamed(lua_State* lua, const std::string& name) {
  if (const auto names = EnumNames::find(name)) {
    Lua::hold(lua, Named{name, nullptr, names});
  } else if (const Class* type = Class::named(name); type || Class::isNamespace(name)) {
    Lua::hold(lua, Named{type ? type->path : name, type});
  } else {
    lua_pushnil(lua);
  }
  return 1;
}

int getOfEnum(lua_State* lua, const Named& self, std::string_view name) {
  if (const auto value = self.values().value(name)) {
    lua_pushinteger(lua, *value);
    return 1;
  }
  std::vector<std::string_view> names;
  for (const auto& [known, value] : self.values().all) names.push_back(known);
  failToFind(name, self.name, names);
}

int getOfNamed(lua_State* lua) {
  const Named& self = *Lua::held<Named>(lua, 1);
  const std::string_view name = textAt(lua, 2);
  if (self.values) return getOfEnum(lua, self, name);
  const Member* member = self.type ? self.type->find(name) : nullptr;
  if (!member) {
    pushNamed(lua, str(self.name, ".", name));
    if (lua_isnil(lua, -1))
      failToFind(name, self.name, self.type ? memberNames(*self.type) : std::vector<std::string_view>());
    return 1;
  }
  if (member->type && !member->fixed)
    throw std::invalid_argument(str(name, " belongs to each ", self.name, ", not to the class"));
  return pushMember(lua, *self.type, nullptr, name);
}

int setOfNamed(lua_State* lua) {
  const Named& self = *Lua::held<Named>(lua, 1);
  const std::string_view name = textAt(lua, 2);
  if (self.values) throw std::invalid_argument(str(self.name, "'s values can't be changed"));
  const Member* member = self.type ? self.type->find(name) : nullptr;
  if (!member || !member->fixed) throw std::invalid_argument(str(self.name, " has no static member ", name));
  setMember(*member, nullptr, Lua::take(lua, 3));
  return 0;
}

// pairs(MSG)
int pairsOfNamed(lua_State* lua) {
  const Named& self = *Lua::held<Named>(lua, 1);
  if (!self.values) throw std::invalid_argument(str(self.name, " is no list"));
  const auto& all = self.values().all;
  lua_getglobal(lua, "next");
  Lua::push(lua, toValue(std::map<std::string, int64_t>(all.begin(), all.end())));
  return 2;
}

int describeNamed(lua_State* lua) {
  Lua::push(lua, {Lua::held<Named>(lua, 1)->name});
  return 1;
}

// Asked for names that no script has defined; an answer is kept among the globals, unless it is one for now.
// Without one they read as nil, which looks like something left out on purpose: the log tells of the slip,
// once.
int getGlobal(lua_State* lua) {
  if (lua_type(lua, 2) != LUA_TSTRING) return 0;
  const std::string name(textAt(lua, 2));
  if (name == "original") {
    Lua::push(lua, {std::make_shared<Value::Function>(Hotfix::original())});
    return 1;
  }
  pushNamed(lua, name);
  if (lua_isnil(lua, -1)) {
    if (Scripts::State::of(lua).unknown.insert(name).second)
      Log::warning(whereIn(lua), "nothing has the name ", name);
    return 1;
  }
  lua_pushvalue(lua, 2);
  lua_pushvalue(lua, -2);
  lua_rawset(lua, 1);
  return 1;
}

}  // namespace

void Lua::pushObject(lua_State* lua, const AnyRef& object) {
  if (!object) return lua_pushnil(lua);
  const auto identity = lua_Integer(std::hash<AnyRef>()(object));
  lua_getfield(lua, LUA_REGISTRYINDEX, knownObjects);
  if (lua_rawgeti(lua, -1, identity) == LUA_TNIL) {
    lua_pop(lua, 1);
    hold(lua, object);
    lua_pushvalue(lua, -1);
    lua_rawseti(lua, -3, identity);
  }
  lua_remove(lua, -2);
}

void Lua::pushLook(lua_State* lua, const std::shared_ptr<Look>& look) {
  if (!look) return lua_pushnil(lua);
  hold(lua, look);
}

void Lua::addObjects(lua_State* lua) {
  describe<AnyRef>(lua, {{"__index", &function<getOfObject>},
                         {"__newindex", &function<setOfObject>},
                         {"__tostring", &function<describeObject>}});
  describe<HeldLook>(lua, {{"__index", &function<getOfLook>},
                           {"__newindex", &function<setOfLook>},
                           {"__eq", &function<sameLook>},
                           {"__tostring", &function<describeLook>}});
  describe<Named>(lua, {{"__index", &function<getOfNamed>},
                        {"__newindex", &function<setOfNamed>},
                        {"__pairs", &function<pairsOfNamed>},
                        {"__tostring", &function<describeNamed>}});

  lua_newtable(lua);  // forgets what no script holds any more
  lua_newtable(lua);
  lua_pushstring(lua, "v");
  lua_setfield(lua, -2, "__mode");
  lua_setmetatable(lua, -2);
  lua_setfield(lua, LUA_REGISTRYINDEX, knownObjects);

  lua_register(lua, "alive", &function<alive>);
  lua_pushglobaltable(lua);
  lua_newtable(lua);
  lua_pushcfunction(lua, &function<getGlobal>);
  lua_setfield(lua, -2, "__index");
  lua_pushboolean(lua, false);  // nobody else calls it
  lua_setfield(lua, -2, "__metatable");
  lua_setmetatable(lua, -2);
  lua_pop(lua, 1);
}
