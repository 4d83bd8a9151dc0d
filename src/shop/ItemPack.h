#pragma once

#include "core/table.h"
#include "engine/component.h"

class ChargeButton;
class Image;
class Text;
struct ChargeJsonData;

// A gift pack that stands by itself. Of several the first is sold.
class ItemPack : public Component {
 public:
  void init(std::vector<Row<ChargeJsonData>> rows);

  static void members(Class&);

 private:
  Bound<Image> board, title, packIcon;
  Bound<SceneObject> itemContent;
  Bound<Text> tipText;
  Bound<ChargeButton> buy;
};
