#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

class Image;
class Text;

// A kind of fish in the handbook; a dark shape until it has been caught.
class FishItem : public Component {
 public:
  Bound<Image> fishIcon;
  Bound<Text> fishName;

  void Init(int id, bool unlocked);
  void Select(bool sec);

  int FishNum() const;  // in the warehouse
  std::string Desc() const;
  bool Unlocked() const;
  int Rare() const;

  static void members(Class&);

 private:
  Bound<Image> board;
  std::vector<Sprite> rareBoards;  // by quality; the first for what is not known yet
  Bound<SceneObject> secTag;
  int fishNum = 0, rare = 0;
  std::string desc;
  bool unlocked = false;
};
