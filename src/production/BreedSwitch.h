#pragma once

#include "engine/assets.h"
#include "engine/object.h"
#include "engine/sprite.h"

class Image;

// Dresses the window of the farms for the kind that is shown: all of them share it.
class BreedSwitch : public Component {
 public:
  Sprite shiPenman, shiPenKong;  // the trough, full and empty
  Sprite workbk;                 // invites to send somebody to work here

  void SwitchAtlas(int type);
  void SwitchImage(Shared<const Atlas> breedAtlas);

  static void members(Class&);

 private:
  std::string atlasPath;
  Shared<const Atlas> breedAtlas;
  Bound<Image> board;
};
