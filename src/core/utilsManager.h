#pragma once

#include "engine/component.h"

class Text;

// Lays texts out so that no line begins with punctuation or a digit, and the last one is not a stump.
class utilsManager : public Component {
 public:
  inline static Ref<utilsManager> instance;
  static utilsManager& GetInstance();

  Routine getSimpleMessage(Ref<Text> _component, std::string _text, bool isfrist);

  static void members(Class&);
};
