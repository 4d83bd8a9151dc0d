#include "ui/EventTrigger.h"

MEMBERS(EventTrigger, Component)

void EventTrigger::call(EventTriggerType type, const PointerEvent& event) const {
  for (const auto& [its, handler] : std::vector(triggers))
    if (its == type) guarded([&, &handler = handler] { handler(event); });
}
