#pragma once

#include <gmock/gmock.h>

#include <mutex>
#include <set>
#include <string>

#include "engine/http.h"
#include "engine/log.h"
#include "engine/object.h"
#include "server/game.h"

// A game with a server of its own in the same process. The time goes on only with frames(), and a frame ends
// when the server has answered everything and the client has heard it.
class Play : public testing::Test {
 protected:
  Play();
  ~Play() override;

  static constexpr float step = 0.05f;
  // Who waits for more than the next frame does so from the answers on, however slow the line is.
  void frames(float seconds = step);
  void pass(float seconds);  // exactly so long
  bool waits() const;        // for answers, on a slow line
  template <class F>
  bool until(F condition, float seconds = 90) {  // plays on until something is so
    for (float time = 0; time < seconds && !condition(); time += step) frames();
    return condition();
  }

  // What the player sees and does: objects by their name, or by the text on them. The topmost one counts.
  static Ref<SceneObject> seen(const std::string& nameOrText);
  // Since his last tap, though it may have faded.
  bool wasTold(const std::string& text) const { return told.contains(text); }
  void click(const std::string& nameOrText);
  void click(const Ref<SceneObject>& target);
  // Again and again at the same place, however it changes.
  void tapOn(Vec2 place, int times, float rhythm = 0.3f);
  static Vec2 middleOf(const SceneObject& target);  // on the screen
  void type(const std::string& nameOrText, const std::string& text);
  HttpAnswer fetch(HttpRequest request);         // while the game goes on
  static void picture(const std::string& name);  // build/shots/NAME.png
  static std::vector<std::string> sounds();      // the clips that play

  Server server;
  std::vector<std::string> log;  // everything that was written

 private:
  bool tapAt(Vec2 place);
  void settle();
  void hearThreads();
  void readToasts();

  const double usualDelay;  // DELAY: the seconds that each answer takes
  std::set<std::string> told;
  std::mutex logging;  // of what other threads have written since
  std::vector<std::string> fromThreads;
  Log::Subscription subscription;
};
