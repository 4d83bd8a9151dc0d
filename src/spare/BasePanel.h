#pragma once

#include <string>
#include <vector>

#include "core/orderedMap.h"
#include "engine/object.h"

// The base of panels that UIManager shows. Finds the widgets below it by the names of their objects.
class BasePanel : public Component {
 public:
  // The first one of that kind below an object of that name; none when there is none.
  template <class T>
  T* GetControl(const std::string& controlName) const {
    if (const auto* controls = controlDic.get(controlName))
      for (const Ref<Component>& control : *controls)
        if (control && control->type().is(Class::of<T>())) return static_cast<T*>(control.get());
    return nullptr;
  }

  // The same by the widget's class, "Text"; of any kind without it.
  Ref<Component> control(const std::string& controlName, const std::string& type) const;

  virtual void ShowMe();
  virtual void HideMe();
  virtual void OnClick(std::string btnName);
  virtual void OnValueChanged(std::string toggleName, bool value);

  void created() override;
  static void members(Class&);

 private:
  template <class T>
  void collect();

  OrderedMap<std::string, std::vector<Ref<Component>>> controlDic;
};
