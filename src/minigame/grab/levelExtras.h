#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

class AudioClip;
class AudioSource;
class Image;
class SpriteRenderer;
class Text;

// Small parts that a level may carry.

// A score to try things out with: the space key raises it.
class Sssave : public Component {
 public:
  int score = 0;
  Ref<Text> scoreText;

  void LoadScore();
  void UpdateScoreText();
  void AddScore(int points);
  void SaveScore();

  void created() override;
  void frame(float) override;
  static void members(Class&);
};

// A list of levels to choose from.
class ButtonGenerator : public Component {
 public:
  Ref<SceneObject> scrollView, buttonPrefab;

  void GenerateButtons(int count);
  void LoadLevel(int levelIndex);

  void created() override;
  static void members(Class&);
};

// Shows a sum in drawn digits.
class NumberToImage : public Component {
 public:
  std::string expressionToDisplay = "10+1";
  std::vector<Sprite> numberSprites;
  Sprite plusSprite;
  std::vector<Ref<Image>> imageSlots;
  float imageSpacing = 10;

  void created() override;
  static void members(Class&);
};

class AudioSwitcher : public Component {
 public:
  std::shared_ptr<const AudioClip> sound1, sound2;
  Ref<AudioSource> audioSource;

  void PlaySoundBasedOnCondition(bool condition);

  void created() override;
  static void members(Class&);
};

// A machine that looks different once it was launched.
class JiQiImage : public Component {
 public:
  Sprite newSprite, oldSprite;
  bool IsLaunched = false;
  Ref<SpriteRenderer> spriteRenderer;

  void RS();

  void created() override;
  void frame(float) override;
  static void members(Class&);
};

// Goes left and right with the keys.
class Move : public Component {
 public:
  float moveSpeed = 5;

  void frame(float seconds) override;
  static void members(Class&);
};

struct ClickIsOverUI {
  static ClickIsOverUI Instance;
  bool IsPointerOverUIObject(Vec2 position);
  static void members(Class&);
};

// Levels name these, and they do nothing.
class HookController : public Component {
 public:
  static void members(Class&);
};
class UIClickDetector : public Component {
 public:
  static void members(Class&);
};
class IncreaseScore : public Component {
 public:
  static void members(Class&);
};
class JQ : public Component {
 public:
  static void members(Class&);
};
