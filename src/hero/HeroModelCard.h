#pragma once

#include <functional>
#include <vector>

#include "core/table.h"
#include "engine/enum.h"
#include "engine/object.h"

class Image;
class Text;
struct HeroStarJsonData;

// What a card stands for: a member of a bond, a large portrait, or a place to work at.
ENUM(ModelType, Introduce, Icon, Worker)

// A kind of hero; or the place of one who is missing.
class HeroModelCard : public Component {
 public:
  std::function<void()> chosen;  // what a tap on it does

  int ModelId() const { return modelId; }  // -1 for an empty one
  int RelationId() const { return relationId; }
  const std::vector<int>& ConditionId() const { return conditionId; }  // that the bond has met

  void init(Row<HeroStarJsonData> info, ModelType modeType, std::vector<int> condition);
  void setSelect(bool selected);
  void onClickModel();
  void onClickSite();  // nobody is chosen for the place any more

  static void members(Class&);

 private:
  int modelId = -1, relationId = -1;
  std::vector<int> conditionId;
  Bound<Image> heroicon;
  Bound<SceneObject> add, Null, kuang, secTag;
  Bound<Text> heroName;
};
