#pragma once

#include "engine/object.h"
#include "engine/routine.h"

class AudioClip;
class AudioSource;
class CheckObjects;
class Image;
class Manager;
class SpineAnimationController;
class Text;

// A level of the grab game: the swinging rope, the minute that it lasts, and its points. The field is
// measured in units of 100 pixels.
class GameManage : public Component {
 public:
  CLASS_ENUM(State, Rock, Stretch, Shorten)  // swinging, going out, coming back

  static constexpr float unit = 100;  // pixels
  static bool IsNotGet;               // something was caught since the last launch

  float a = 1;  // the rope's length at which nothing is stretched
  float b = 0;
  Ref<AudioSource> audioSource;
  std::shared_ptr<const AudioClip> Click;
  State state = State::Rock;
  Vec3 dir;  // the axis about which it swings
  Ref<SceneObject> secondChild, rope, ropeCord, ropeLink;
  float length = 1.1f, Elongation = 1.3f, Shorten1 = 1.3f;  // speeds in lengths a second
  int grade = 0, lianji = 0, jichu = 0;                     // points: all, for combos, for the things
  float times = 60;
  Ref<SceneObject> endUI, WinTitle, LoseTitle;
  int target = 0;
  Ref<Text> timeText, gradeText, targetText, AllScoreText, ScoreText;
  float duration = 2;
  Color originalColor{0, 0, 0, 0};
  Ref<SceneObject> LH_queying, MenPiao, SetUpMenPiao, targetObject, imageObject;
  bool isGameEnded = false, isStop = false;
  Ref<Image> image;
  Color ImageOriginalColor;
  float blinkSpeed = 2;
  Ref<SpineAnimationController> spineAnimationController;
  std::string bornObject, idleObject;
  Ref<Manager> manager;

  State GetState() const { return state; }
  void SetState(State value) { state = value; }
  static void IsNotGetTrue();
  void Rock();
  void Stretch();
  void Shorten();
  int GetGrade(std::string tag);
  int GetGradeJC(std::string tag);
  int GetGradeLJ(std::string tag);
  float GetLength(std::string tag);  // what it weighs
  Routine Blink();
  Routine ChangeColorCycle();
  void renderConvert();

  // An effect, as loud as the player wants it.
  static void sound(const Ref<AudioSource>& source, const std::shared_ptr<const AudioClip>& clip);

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  SceneObject& level() const { return *object().parent(); }
  CheckObjects& claw() const;
  void checkLaunch();
  void stretchRope();
  void arrive();
  void warn();
  void showTickets();
  void animate(const std::string& animation, int step);
  void end();

  Routine blinking;
  bool warned = false;
};
