#include "ui/tell.h"

#include "core/OrlDebug.h"

bool tellValues(const Ref<SceneObject>& object, const std::string& name, Values values) {
  if (!object) return OrlDebug::Log("there is nothing yet that takes " + name), false;
  for (const auto& component : object->components()) {
    const Member* member = component->type().find(name, &values);
    if (!member) continue;
    if (member->type) {
      member->type->set(member->field(component.get()), values.at(0));
    } else {
      values.resize(member->parameters);
      member->call(*member, component.get(), values);
    }
    return true;
  }
  return OrlDebug::Log(str("nothing on ", object->name, " takes ", name, " yet")), false;
}

Value ask(const Ref<SceneObject>& object, const std::string& name) {
  if (!object) return {};
  for (const auto& component : object->components()) {
    const Member* member = component->type().find(name);
    if (!member) continue;
    if (member->type) return member->type->get(member->field(component.get()));
    const Values answers = member->call(*member, component.get(), {});
    return answers.empty() ? Value{} : answers.front();
  }
  return {};
}

Ref<SceneObject> instanceOf(const std::string& className) {
  const Class* type = Class::named(className);
  const Member* member = type ? type->find("instance") : nullptr;
  if (!member || !member->fixed) return nullptr;
  const auto instance = member->type->get(member->fixed).as<Ref<Component>>();
  return instance ? Ref<SceneObject>(instance->object()) : nullptr;
}
