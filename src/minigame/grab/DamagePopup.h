#pragma once

#include "engine/object.h"
#include "engine/routine.h"
#include "engine/sprite.h"

class Group;
class Image;

// The points over the claw, which fly to the score, and the combo.
class DamagePopup : public Component {
 public:
  Ref<SceneObject> uiElement, textElement;  // the combo; the points
  float offset = 1, textOffset = 1;         // how far they lie from the claw, in units of the field
  std::vector<Sprite> numberSprites;        // 0 to 9
  Sprite plusSprite;
  std::vector<Ref<Image>> imageSlots;
  float imageSpacing = 10;
  Ref<SceneObject> targetObject, textGameObject, x;  // the claw; the points; where they fly to
  Ref<Group> canvasGroup;

  void Move(Ref<SceneObject> a);
  void Move2();
  void NumberToImage(std::string expressionToDisplay);
  int GetGrade(std::string tag);
  Routine MoveToPosition(Vec3 targetPosition, float duration);
  Routine FadeImageToTransparent(float duration);

  void created() override;
  void lateFrame() override;
  static void members(Class&);

 private:
  void placeOver(SceneObject& popup, float above);

  bool flying = false;
  Routine moving, fading;
};

// Lays digits and pluses out from left to right, a slot for each character.
void layOutDigits(const std::string& text, float from, const std::vector<Ref<Image>>& slots,
                  const std::vector<Sprite>& digits, const Sprite& plus, float spacing);
