#pragma once

#include "engine/object.h"

// Hands something to whatever stands on an object and has a method, or a field, of this name. So the main
// screen reaches the windows of features that are built apart from it, as templates do. What nobody there
// knows yet is logged.
void tellValues(const Ref<SceneObject>& object, const std::string& name, Values values);

template <class... A>
void tell(const Ref<SceneObject>& object, const std::string& name, const A&... values) {
  tellValues(object, name, {toValue(values)...});
}
