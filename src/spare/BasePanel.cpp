/*
 * Files the widgets below a panel under the names of their objects when the component is created.
 * Lookups then read that index, without searching the scene again. Button clicks and toggle
 * changes go to the virtual handlers with the object's name, so a panel tells its widgets apart by
 * name.
 */
#include "spare/BasePanel.h"

#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/scrollView.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "engine/toggle.h"

MEMBERS(BasePanel, Component, control, ShowMe, HideMe, OnClick, OnValueChanged)
KNOWN_AS(BasePanel, GetControl, BasePanel::control)

// What a panel does here is up to its class, or to a script.
void BasePanel::ShowMe() {
  HOTFIX(this);
}

void BasePanel::HideMe() {
  HOTFIX(this);
}

void BasePanel::OnClick(std::string btnName) {
  HOTFIX(this, btnName);
}

void BasePanel::OnValueChanged(std::string toggleName, bool value) {
  HOTFIX(this, toggleName, value);
}

// When type names no known class, kind is null and the first live widget of that name is returned.
Ref<Component> BasePanel::control(const std::string& controlName, const std::string& type) const {
  HOTFIX_VALUE(this, controlName, type);
  const Class* kind = Class::named(type);
  if (const auto* controls = controlDic.get(controlName))
    for (const Ref<Component>& one : *controls)
      if (one && (!kind || one->type().is(*kind))) return one;
  return nullptr;
}

template <class T>
void BasePanel::collect() {
  for (T* control : object().inChildren<T>()) {
    const std::string name = control->object().name;
    // An object with a Button and an Image gets two entries under one name.
    controlDic[name].push_back(control);
    if constexpr (std::is_same_v<T, Button>) control->click.add(mine([=, this] { OnClick(name); }));
    if constexpr (std::is_same_v<T, Toggle>)
      control->change.add(mine([=, this](bool value) { OnValueChanged(name, value); }));
  }
}

// The order here decides which widget a lookup without a kind finds first: a Button comes before
// the Image on the same object.
void BasePanel::created() {
  collect<Button>();
  collect<Image>();
  collect<Text>();
  collect<Toggle>();
  collect<Slider>();
  collect<ScrollView>();
  collect<InputField>();
}
