/*
 * Runs one level from the first swing to the result. created() gathers the parts of the level and
 * turns world sprites into interface images; then frame() drives a cycle: Rock swings until a tap,
 * Stretch lets the rope out, Shorten winds it in, and arrive() books the catch. CheckObjects
 * breaks into this cycle by setting the state to Shorten when the claw touches something. It also
 * raises or resets PlayerData's score, the combo on which the bonus here depends. When the time is
 * gone, end() measures grade against target and shows the outcome.
 */
#include "minigame/grab/GameManage.h"

#include <algorithm>
#include <cmath>

#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "engine/audio.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/spriteRenderer.h"
#include "engine/text.h"
#include "minigame/gamePace.h"
#include "minigame/grab/CheckObjects.h"
#include "minigame/grab/Manager.h"
#include "minigame/grab/PlayerData.h"
#include "minigame/grab/SpineAnimationController.h"
#include "minigame/hub/MiniGameFrontNew.h"

MEMBERS(GameManage, Component, IsNotGet, a, b, audioSource, Click, state, dir, secondChild, rope, ropeCord,
        ropeLink, length, Elongation, Shorten1, grade, lianji, jichu, times, endUI, WinTitle, LoseTitle,
        target, timeText, gradeText, targetText, AllScoreText, ScoreText, duration, originalColor, LH_queying,
        MenPiao, SetUpMenPiao, targetObject, imageObject, isGameEnded, isStop, image, ImageOriginalColor,
        blinkSpeed, spineAnimationController, bornObject, idleObject, manager, GetState, SetState,
        IsNotGetTrue, Rock, Stretch, Shorten, GetGrade, GetGradeJC, GetGradeLJ, GetLength, renderConvert,
        Blink, ChangeColorCycle)

bool GameManage::IsNotGet = false;

namespace {

// Winding in stops at the shortest, and arrive() then sets the length to 1. A full way out from
// there takes (5.5 - 1) / 1.3, about 3.5 seconds, at the default speed.
constexpr float shortest = 1.1f, longest = 5.5f;

// A greater weight comes back faster, not slower: Shorten takes half of it as the speed, so Gold
// moves at 1 length a second and BigGold at 0.5.
struct Kind {
  const char* tag;
  int points, bonus;  // the bonus for each step of the combo
  float weight;
};
constexpr Kind kinds[] = {{"Gold", 30, 3, 2},    {"SmallGold", 20, 2, 2}, {"BigGold", 50, 5, 1},
                          {"Diamond", 80, 8, 2}, {"Mouse", 100, 10, 2},   {"Rock", 10, 0, 1},
                          {"bomb", 0, 0, 1}};

Kind kindOf(const std::string& tag) {
  for (const Kind& kind : kinds)
    if (tag == kind.tag) return kind;
  return {"", 0, 0, 0};
}

Text* firstText(const Ref<SceneObject>& object) {
  if (!object) return nullptr;
  const auto texts = object->inChildren<Text>(true);
  return texts.empty() ? nullptr : texts[0];
}

// What was drawn for the world is shown as a part of the interface.
void toImage(SceneObject& object) {
  SpriteRenderer* renderer = object.get<SpriteRenderer>();
  if (!renderer || !renderer->sprite) return;
  object.needBox().pivot = renderer->sprite->pivot;
  object.setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});  // as large on the claw as in the ground
  object.setSize(renderer->sprite->size / GameManage::unit);
  Image& image = object.add<Image>();
  image.sprite = renderer->sprite;
  image.color = renderer->color;
  image.touchable = false;
  renderer->setEnabled(false);
}

}  // namespace

// --- A level begins ---

void GameManage::created() {
  SceneObject& panel = *level().find("Panel");
  const auto text = [&](const char* path) { return panel.find(path)->get<Text>(); };
  timeText = text("Time/TimeText");
  gradeText = AllScoreText = text("score/ScoreText ");
  targetText = text("TargetNum/TargetNumText");
  ScoreText = text("FailedEnd/Panel/Image (2)/score");
  imageObject = panel.find("Time/TimeText/RadImage");
  targetObject = panel.find("TiShi");
  endUI = panel.find("FailedEnd");
  WinTitle = endUI->find("Panel/Win");
  LoseTitle = endUI->find("Panel/Lose");
  MenPiao = endUI->find("Panel/MenPiao");
  SetUpMenPiao = panel.find("SetUpUIPanel/MenPiao");
  manager = panel.find("SetUp")->get<Manager>();
  rope = object().find("Rope");
  ropeCord = rope->find("RopeCode");
  ropeLink = ropeCord->find("Rope (1)");
  secondChild = object().find("Icons");
  OrlDebug::Log("============> check get rope:" + rope->name);

  for (const Ref<SceneObject>& child : panel.children())
    if (SpineAnimationController* found = child->get<SpineAnimationController>()) {
      LH_queying = child;
      spineAnimationController = found;
      bornObject = found->born;
      idleObject = found->idle;
      found->ChangeAnimation(idleObject, true);
      break;
    }

  image = imageObject->get<Image>();
  ImageOriginalColor = image->color;
  audioSource = get<AudioSource>();
  dir = {0, 0, -1};
  renderConvert();
  // Transparent black means that no colour was set; the text's own colour then becomes the one
  // from which ChangeColorCycle starts.
  if (originalColor == Color{0, 0, 0, 0}) originalColor = timeText->color;
  targetText->setText(str(target));
  PlayerData::instance.a = PlayerData::instance.b = 0;
}

void GameManage::renderConvert() {
  HOTFIX(this);
  // Converts each thing and at most one of its direct children, the first with a sprite renderer;
  // deeper parts stay as they are.
  for (const Ref<SceneObject>& thing : secondChild->children()) {
    toImage(*thing);
    for (const Ref<SceneObject>& part : thing->children())
      if (part->get<SpriteRenderer>()) {
        toImage(*part);
        break;
      }
  }
  toImage(*rope);
  toImage(*ropeCord);
}

void GameManage::sound(const Ref<AudioSource>& source, const std::shared_ptr<const AudioClip>& clip) {
  const float volume = Tarn::UserData::CLIPSwitch ? Tarn::UserData::CLIPVulome : 0;
  if (volume <= 0 || !source) return;
  // A source plays one clip at a time here, so a new effect cuts off the one before.
  source->volume = volume;
  source->clip = clip;
  source->stop();
  source->play();
}

// --- The minute ---

void GameManage::frame(float) {
  if (isStop || isGameEnded) return;
  // The test comes before the step, so the frame that uses up the time still moves the rope and
  // shows 0; the end follows in the next one.
  if (times <= 0) return end();
  PlayerData::instance.b = 0;
  if (state == State::Shorten) {
    Shorten();
  } else if (state == State::Stretch) {
    Stretch();
  } else {
    Rock();
    checkLaunch();
  }
  rope->setWorldPosition({secondChild->worldPosition().x, rope->worldPosition().y});
  times -= secondsPlayed();
  timeText->setText(str(int(std::max(times, 0.f))));
  if (times <= 10) warn();
  gradeText->setText(str(grade));
  showTickets();
}

void GameManage::showTickets() {
  if (!MiniGameFrontNew::instance) return;
  const std::string tickets = str(MiniGameFrontNew::instance->GetNowtotalTicketNum());
  for (const Ref<SceneObject>& counter : {MenPiao, SetUpMenPiao})
    if (Text* text = firstText(counter)) text->setText(tickets);
}

void GameManage::warn() {
  // Called in each frame of the last ten seconds, but the two endless routines may start only
  // once.
  if (std::exchange(warned, true)) return;
  blinking = Blink();
  ChangeColorCycle();
}

Routine GameManage::Blink() {
  HOTFIX_ROUTINE(this);
  for (float time = 0;; time += secondsPlayed()) {
    image->color = ImageOriginalColor.withAlpha(std::abs(std::sin(time * blinkSpeed)) * 0.6f);
    co_await nextFrame();
  }
}

Routine GameManage::ChangeColorCycle() {
  HOTFIX_ROUTINE(this);
  const Color red{1, 0, 0, 1};
  for (float part = 0;; part += secondsPlayed() / duration) {
    // Only the fraction counts, so the colour runs towards red and jumps back: with duration 2,
    // part is 1.25 after 2.5 seconds and the text is a quarter of the way to red.
    timeText->color = lerp(originalColor, red, part - std::floor(part));
    co_await nextFrame();
  }
}

// --- The rope ---

void GameManage::Rock() {
  HOTFIX(this);
  constexpr float widest = 60, speed = 40;  // degrees, and degrees a second
  rope = object().find("Rope");
  const float turned = rope->rotation().z;
  // The direction is set, not flipped: a frame may carry the rope past 60 degrees, and repeated
  // flips there could hold it at the edge. Both tests need a signed angle. From side to side it
  // takes 120 / 40 = 3 seconds.
  if (turned <= -widest) dir = {0, 0, 1};
  if (turned >= widest) dir = {0, 0, -1};
  rope->turn(turned + dir.z * speed * secondsPlayed());
}

void GameManage::checkLaunch() {
  if (targetObject->active() || Input::touches().empty()) return;
  const Touch& touch = Input::touches()[0];
  if (touch.phase != TouchPhase::Began) return;
  const auto hit = Input::interfaceUnder(touch.at);
  // Only a tap whose first hit is the background launches the claw, so a button lying over it
  // doesn't launch it as well.
  if (hit.empty() || hit[0]->name != "pointerbg") return;
  state = State::Stretch;
  PlayerData::instance.animation = 1;
  sound(audioSource, Click);
}

// The rope and its link grow; the claw keeps its size.
void GameManage::stretchRope() {
  const auto scaleY = [](SceneObject& object, float y) {
    object.setScale({object.scale().x, y, object.scale().z});
  };
  // Scales multiply from the rope to the claw to the link. At length 2 the rope has 2 and the claw
  // 1 / 2, so the claw comes out at 1; the link has 2 and comes out at 2. The length must never be
  // 0 here.
  scaleY(*rope, length);
  scaleY(*ropeCord, a / length);
  scaleY(*ropeLink, length / a);
}

void GameManage::Stretch() {
  HOTFIX(this);
  if (length >= longest) {
    state = State::Shorten;
    return;
  }
  // checkLaunch sets 1, so the first step reaches 2 and starts the animation; later steps count on
  // past 2 and leave it running.
  if (++PlayerData::instance.animation == 2) animate(bornObject, 2);
  length += secondsPlayed() * Elongation;
  stretchRope();
}

void GameManage::Shorten() {
  HOTFIX(this);
  if (length <= shortest) return arrive();
  SceneObject* held = claw().held();
  const int points = held ? GetGrade(held->tag()) : 0;
  // An empty claw hurries: from 5.5 to 1.1 it needs about 1.5 seconds at 3, but 8.8 with a Rock at
  // 0.5.
  if (!held) Shorten1 = 3;
  if (points) Shorten1 = GetLength(held->tag()) * 0.5f;
  length -= secondsPlayed() * Shorten1;
  stretchRope();
  if (!points) return;
  b = PlayerData::instance.bValue;
  held->setScale({held->scale().x, b / a, held->scale().z});
}

void GameManage::arrive() {
  length = 1;
  stretchRope();
  // Coming back without a catch ends the combo. The flag is cleared in the same step, ready for
  // the next launch.
  if (!std::exchange(IsNotGet, false)) claw().NotGetGoods();
  state = State::Rock;
  if (SceneObject* held = claw().held()) {
    // The combo was raised at the moment of the catch, so this thing already earns it: BigGold at
    // combo 2 adds 50 to jichu, 10 to lianji and 60 to grade, which stays the sum of the two.
    const std::string tag = held->tag();
    PlayerData::instance.Grade = GetGrade(tag);
    grade += GetGrade(tag);
    jichu += GetGradeJC(tag);
    lianji += GetGradeLJ(tag);
    held->destroy();
  }
  claw().open();
  animate(idleObject, -1);
}

void GameManage::animate(const std::string& animation, int step) {
  PlayerData::instance.animation = step;
  if (spineAnimationController) spineAnimationController->ChangeAnimation(animation, true);
  OrlDebug::Log(str("动画: ", step));
}

CheckObjects& GameManage::claw() const {
  return *ropeCord->get<CheckObjects>();
}

void GameManage::IsNotGetTrue() {
  HOTFIX();
  IsNotGet = true;
}

// --- What things are worth ---

int GameManage::GetGrade(std::string tag) {
  HOTFIX_VALUE(this, tag);
  return GetGradeJC(tag) + GetGradeLJ(tag);
}

int GameManage::GetGradeJC(std::string tag) {
  HOTFIX_VALUE(this, tag);
  return kindOf(tag).points;
}

int GameManage::GetGradeLJ(std::string tag) {
  HOTFIX_VALUE(this, tag);
  // A combo of -1 would otherwise cost points, 3 * -1 for Gold, so the bonus stops at 0.
  return std::max(kindOf(tag).bonus * PlayerData::instance.score, 0);
}

float GameManage::GetLength(std::string tag) {
  HOTFIX_VALUE(this, tag);
  return kindOf(tag).weight;
}

// --- The end ---

void GameManage::end() {
  times = 0;
  // From here on frame() does nothing, so a thing still on its way back doesn't reach arrive() and
  // scores nothing.
  isGameEnded = true;
  endUI->setActive(true);
  blinking.stop();
  imageObject->setActive(false);
  // Reaching the target exactly is a win.
  const bool won = grade >= target;
  MenPiao->setActive(!won);
  WinTitle->setActive(won);
  LoseTitle->setActive(!won);
  MusicManager::play(won ? Sound::taskDone : Sound::stageLost);
  PlayerData::instance.totalScore += grade;
  gradeText->setText(str(grade));
  ScoreText->setText(str(grade, "\n", jichu, "\n", lianji));
  ++PlayerData::instance.b;
  if (MiniGameFrontNew::instance) MiniGameFrontNew::instance->onEndGame(won, won ? str(grade) : "");
}
