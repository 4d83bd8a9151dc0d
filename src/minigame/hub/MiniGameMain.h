#pragma once

#include <functional>

#include "engine/object.h"

class AudioSource;
class MiniGameEntry;

// A running game that is paid with vitality. Its own class gives it its rules; this one its music, and the
// way to the server and to the window around it.
class MiniGameMain : public Component {
 public:
  using Action = std::function<void()>;

  int stageNum = 0;
  int gameId = 0;
  Ref<MiniGameEntry> entry;

  virtual void startGame(int gameId, int stage, Ref<MiniGameEntry> entry);
  virtual void quitGame();  // the game then destroys its own object

  void sendStartGame(int cost);  // pays for a stage: one point, whatever the cost
  void sendEndGame(const std::string& data, bool isWin);
  void playSoundEffect(int id, bool isLoop, std::function<void(Ref<AudioSource>)> callback);
  void playBgm();

  static void members(Class&);

 protected:
  // The option panel of a paused game: leaves it or starts the stage anew, each after a question.
  void showPause(Action goOn, Action restart);
  static void confirm(const std::string& question, Action yes);
};
