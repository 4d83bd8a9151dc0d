#include "ui/tell.h"

#include "core/OrlDebug.h"

void tellValues(const Ref<SceneObject>& object, const std::string& name, Values values) {
  if (!object) return OrlDebug::Log("there is nothing yet that takes " + name);
  for (const auto& component : object->components()) {
    const Member* member = component->type().find(name, &values);
    if (!member) continue;
    if (member->type) return member->type->set(member->field(component.get()), values.at(0));
    values.resize(member->parameters);
    return void(member->call(*member, component.get(), values));
  }
  OrlDebug::Log(str("nothing on ", object->name, " takes ", name, " yet"));
}
