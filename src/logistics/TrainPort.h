#pragma once

#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/sprite.h"
#include "game/Exchange.names.h"

class Image;
class Text;
class TrainBody;

// One of the station's lines: the train at its platform, how long it is away, or what opens the line.
class TrainPort : public Component {
 public:
  using Action = std::function<void()>;

  // Without a train the line is still to be opened. An update keeps the number of the line.
  void initData(int type, Shared<const TrainInfo> info, bool update);
  void updateTime(bool now);
  void onClickSpeedUp();
  void onClickVideoSpeedUp();
  void onClickUnlock();

  std::vector<TrainBody*> carriages() const;  // that are seen
  void setBodyinteract(bool interactable);
  void release();  // ends all that moves
  void ClearFx();
  void fadeCover(Action then);  // the line has been opened

  // Trains come and go sideways, by these distances.
  float GetIntStation() const;
  float GetOutStation() const;
  void pullOut(float way, Action then);
  void pullIn(float way, float seconds, bool full);  // the doors open when it stands

  int GetState() const;

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showPlatform(Shared<const TrainInfo> info);
  void showJourney(const TrainInfo& info);
  void showStatus(const char* text, const char* color, size_t arrow, int light);
  void showClosed();
  void showPrice();

  Bound<SceneObject> trainBase, train, msgTipBase, unlockNode, coverBase, speedUpNode, trainBodyPrefab;
  Bound<Text> unlockTip, speedUpPrice, timetip, time, targettip, targetname;
  Bound<Image> speedUpIcon;
  Sprite coverSprite;
  std::vector<Sprite> arrow;  // behind the status: at most times, and while goods wait for the player
  float intStation = 0, outStation = 0;
  int currentPrice = 0, currentUnit = 0;  // of the opening
  int64_t targetTime = 0;                 // when the train is back, in server seconds; 0 for no countdown
  int state = 0, linetype = 0, trainId = 0;
  bool waitforback = false;  // has been asked for
};
