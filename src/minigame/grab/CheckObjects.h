#pragma once

#include "engine/object.h"
#include "engine/routine.h"

class AudioClip;
class AudioSource;
class Collider;
class GameManage;
class Image;
class Text;

// The claw: what it touches on its way hangs on it until it is back.
class CheckObjects : public Component {
 public:
  float shakeDuration = 0.5f, shakeMagnitude = 0.5f;  // seconds, and units of the field
  Vec3 originalPosition;                              // of what is shaken
  Bound<SceneObject> effectPrefab;                    // of a bomb
  Ref<SceneObject> textGameObject;                    // the points that fly
  Ref<Image> image;                                   // the combo
  Ref<AudioSource> audioSource, comboSource;          // a catch and its combo are heard together
  std::shared_ptr<const AudioClip> LJ, Points, ZSPoints, Hit, Bob;
  Ref<Text> textObject;
  float duration = 0.5f;  // in which the combo is shown
  int maxConsecutiveBonus = 4;

  SceneObject* held() const;  // none when it is empty
  void open();                // it may catch again

  void HideAllChildren(Ref<SceneObject> parent, bool isVisible);
  void NotGetGoods();
  void Shake();
  void SpawnEffect();
  Routine ShowEffectForSeconds(float duration);
  Routine MoveAndFadeOut();
  Routine ShakeCoroutine();
  std::string GetImageByScore(int score);

  void created() override;
  void OnTriggerEnter(SceneObject& other) override;
  static void members(Class&);

 private:
  GameManage& game() const;
  SceneObject& level() const;
  void close();
  void caughtValuable(bool precious);
  void caughtBomb();
  void hidePoints();

  bool full = false;
  Routine showing, fading;
};
