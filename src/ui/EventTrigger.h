#pragma once

#include <functional>
#include <vector>

#include "engine/component.h"
#include "engine/enum.h"

ENUM(EventTriggerType, PointerEnter, PointerExit, PointerDown, PointerUp, PointerClick)

// Hands on what the pointer does to its object.
class EventTrigger : public Component {
 public:
  using Handler = std::function<void(const PointerEvent&)>;

  void add(EventTriggerType type, Handler handler) { triggers.push_back({type, std::move(handler)}); }

  void OnPointerEnter(const PointerEvent& event) override { call(EventTriggerType::PointerEnter, event); }
  void OnPointerExit(const PointerEvent& event) override { call(EventTriggerType::PointerExit, event); }
  void OnPointerDown(const PointerEvent& event) override { call(EventTriggerType::PointerDown, event); }
  void OnPointerUp(const PointerEvent& event) override { call(EventTriggerType::PointerUp, event); }
  void OnPointerClick(const PointerEvent& event) override { call(EventTriggerType::PointerClick, event); }
  static void members(Class&);

 private:
  void call(EventTriggerType type, const PointerEvent& event) const;

  std::vector<std::pair<EventTriggerType, Handler>> triggers;
};
