#include "ui/BasePanel.h"

#include "engine/button.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/scrollView.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "engine/toggle.h"

MEMBERS(BasePanel, Component, ShowMe, HideMe)

template <class T>
void BasePanel::collect() {
  for (T* control : object().inChildren<T>()) {
    const std::string name = control->object().name;
    controlDic[name].push_back(control);
    if constexpr (std::is_same_v<T, Button>) control->click.add(mine([=, this] { OnClick(name); }));
    if constexpr (std::is_same_v<T, Toggle>)
      control->change.add(mine([=, this](bool value) { OnValueChanged(name, value); }));
  }
}

void BasePanel::created() {
  collect<Button>();
  collect<Image>();
  collect<Text>();
  collect<Toggle>();
  collect<Slider>();
  collect<ScrollView>();
  collect<InputField>();
}
