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
  void Select(bool sec) { secTag->setActive(sec); }

  int FishNum() const { return fishNum; }  // in the warehouse
  const std::string& Desc() const { return desc; }
  bool Unlocked() const { return unlocked; }
  int Rare() const { return rare; }

  static void members(Class&);

 private:
  Bound<Image> board;
  std::vector<Sprite> rareBoards;  // by quality; the first for what is not known yet
  Bound<SceneObject> secTag;
  int fishNum = 0, rare = 0;
  std::string desc;
  bool unlocked = false;
};
