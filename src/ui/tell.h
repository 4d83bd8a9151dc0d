#pragma once

#include "engine/object.h"

// Hands something to whatever stands on an object and has a method, or a field, of this name. So the main
// screen reaches the windows of features that are built apart from it, as templates do. What nobody there
// knows yet is logged, and the answer is false.
bool tellValues(const Ref<SceneObject>& object, const std::string& name, Values values);

template <class... A>
void tell(const Ref<SceneObject>& object, const std::string& name, const A&... values) {
  tellValues(object, name, {toValue(values)...});
}

// What a field of this name holds, or what a method answers that takes nothing. None when there is neither.
Value ask(const Ref<SceneObject>& object, const std::string& name);
// The object on which a class has its one instance, which it keeps in a field of that name.
Ref<SceneObject> instanceOf(const std::string& className);
