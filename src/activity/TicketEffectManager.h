#pragma once

#include "engine/component.h"
#include "engine/enum.h"

class Figure;

ENUM(EffectType, TicketBoard, Flower, Clock, Exp, Level, Lock)

// The small figures of the level pass: those that move from time to time, those that travel with the bars,
// and the lock that opens.
class TicketEffectManager : public Component {
 public:
  using Action = std::function<void()>;

  EffectType type = EffectType::Flower;

  void show(Action callback, float delayTime);
  void hide();                         // it goes when it has played its end
  void onAnimation(std::string name);  // its figure has played this

  void shown() override;
  static void members(Class&);

 private:
  Routine moveAgainAndAgain();

  Bound<Figure> ske;
  Action callback;
};
