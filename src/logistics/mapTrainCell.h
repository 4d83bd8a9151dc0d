#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/sprite.h"

class SpriteRenderer;

// A carriage of a train in the town, or one of its ends. A tap opens the station.
class mapTrainCell : public Component {
 public:
  enum Look { NearEnd, Done, Waiting, FarEnd };

  void InitTrainCell(float x, float y, int sprType);
  void SetSprite(int sprType, bool needExclud);  // then the ends of the train stay as they are
  void show(float part);                         // none at 0, all of it at 1
  static float depth(Vec2 way);  // what a way in the town brings nearer to the eye, or farther from it
  static float reCalculatePointZ(float x, float y);  // among the buildings

  void OnPointerClick(const PointerEvent& event) override;
  static void members(Class&);

 private:
  Bound<SpriteRenderer> SprRender;
  std::vector<Sprite> trainSpr;  // by look
  int sprType = NearEnd;
};
