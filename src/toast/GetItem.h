#pragma once

#include "engine/sprite.h"
#include "ui/EffectsManager.h"

// The picture of something that the player gains: it pops up where it was earned and flies in a bow to the
// place where it will be found. Cells come from the pool and go back when they have landed.
class GetItem : public Component {
 public:
  using Action = EffectsManager::Action;
  using Object = Ref<SceneObject>;
  enum itemType : int { crops, gold, item, exp };  // ways to fly; experience has none of its own

  // From above a thing of the town, from a place of the interface, or from the middle of the screen, where
  // `seed` puts one beside the other. A scale of 1 is an item's usual size.
  void init(Object target, int itemId, int num, Object finalTarget, Action callback);
  void init(Vec3 uiposition, int itemId, int num, Object finalTarget, float scale, Action callback);
  void init(int itemId, int num, Object finalTarget, int seed, float Scale, Action callback);
  // The picture of a new button is looked at for a moment before it flies.
  void initUpDateLevel(Vec3 uiposition, Sprite itemIcon, Object finalTarget, float Scale, Action callback);
  // A gift pack flies to FlyItemSwitchPos, where the item comes out of it.
  void initRecommendCell(Vec3 uiposition, int itemId, int num, Object finalTarget, Object FlyItemSwitchPos,
                         Sprite spr, float Scale, Action callback);

  void updatePos();
  void SwitchType(int Type, Object finalTarget, int itemId, Action callback, int index, float Scale);
  void Clear();

  static std::string countText(int num);  // "x12", "x3K", and nothing for a single one

  static void members(Class&);

 private:
  enum Trail : int { ofJewels, ofCloudCoins, ofItems, ofGifts };  // children of Tailing
  void showPicture(const Sprite& picture);
  void take(int Type, Object goal, float Scale);
  void land(Object place);

  Object target;
  Bound<SceneObject> baseNode;  // what pops and flies: an item's cell
  Bound<SceneObject> Tailing;
  Ref<SceneObject> getItemEffect;            // the template of what bursts where it lands
  Ref<SceneObject> liBaoEffect;              // a gift pack's shine: open and closed
  std::vector<Ref<EffectsManager>> flights;  // by itemType
  Ref<EffectsManager> flyEffect;             // the one in use
};
