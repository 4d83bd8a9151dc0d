#pragma once

#include "engine/object.h"

// A window, or a panel in one, that shows what the server has told.
class ServerView : public Component {
 public:
  // Asks the server for everything that is shown here, and empties nothing. The opening asks in no other way,
  // so that nothing can be forgotten when the main screen calls this for all that is open: after a broken
  // line, and when another day, festival or season has begun. The player's profile, bag and buffs come by
  // themselves.
  virtual void askAgain() {}

  static void members(Class&);
};
