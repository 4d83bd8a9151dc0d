#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/component.h"
#include "game/Guide.names.h"
#include "net/msgId.h"
#include "task/Act.h"

namespace Message {
class MessageEvent;
}

class Cover;
class EventPenetrate;
class Figure;
class Image;
class Skeleton;
class Text;
struct GuideJsonData;

// Leads new players by the hand, step by step. The table says what a step tells and points at, the windows
// tell when the player has done it, and the server keeps how far he has come. A group of steps explains one
// feature: that is a lesson.
//
//   None -> Opening -> Shown ---------> Passing -> Opening of the next step, or None
//                        |  `-> Asked --^  ^
//                        `-------`-> Aside-'
//
// No lesson is lost: what can't be done now makes it step aside, and it goes on when that has been done.
class Guide : public Component {
 public:
  struct GUIDE_MODE {  // what a step asks for
    enum : int { MSG, BUTTON_TAP, DRAG, WAIT };
  };
  struct TARGET_TYPE {
    enum : int { NONE, BUILDING, BUTTON, TARGETUI };
  };

  static Ref<Guide> instance;
  inline static bool guiding = false;          // a group is under way
  inline static std::map<int, int> guidelist;  // group to its next step
  inline static int operanum = 0;              // what the player has done within the step, where that counts
  inline static bool speedUpGuide = false;     // he is to learn how time is bought

  int GuideId = 0, GuideStep = 0;  // what is shown
  Ref<SceneObject> TargetStart;    // what the player is to touch
  Ref<SceneObject> TargetEnd;      // and where to drag it
  static bool pointsAt(const Ref<SceneObject>& object);

  // --- What the player does, told by the features. The table says which act ends a step ---
  static bool did(Act act, int what = 0);    // whether a step has ended with it
  static void asked(Act act, int what = 0);  // the request is out; the step ends when did() follows
  static bool awaits(Act act, int what = 0);
  static void touched(const Ref<SceneObject>& object);  // ends the step that points at it
  static void refused();                                // what it asks for can't be had now
  static bool keepsWindow();                            // the step doesn't let the player leave
  static bool teaches(int group);                       // also when it has stepped aside

  // --- Which groups there are to come ---
  static bool hasGuide();  // the player has begun
  static bool checkNeedGuide(int group, int step);
  static bool checkNeedLevelGuide(bool force);  // begins the one that a new level brings
  static void explain(int group);               // the one that begins with a window, or goes on there
  static void markRecommendedTasks();           // while their guide is still to come

  // --- Going on ---
  void showGuide(int group, int step);
  // The player has done it. Forced, the server is told that step and not the one that is shown.
  void onStepOver(bool needPause = false, bool force = false, int Step = 99);
  void StepOver();  // on to the next one
  void finishStep();
  static void finishStep(int group, int step);
  static void finishCG();  // the opening story has been seen
  void guidePaused();

  // --- On the screen, in Guide.show.cpp ---
  void showGuideCallBcak();
  void hide();  // steps back behind something that is celebrated
  void reshow();
  void onClick();
  void showCG(bool start);
  Ref<EventPenetrate> GetEv();
  void lockOperation();  // the player's touches do nothing
  void unlockOperation();
  void changeDragingRaycastMode(bool draging);
  void setLockState();
  void updateTip(Vec3 place, const std::string& text, int parameter);
  Routine ShowText(std::string text);
  bool EndShowText(const std::string& text);
  void showCircleGuide(Ref<SceneObject> target, float extra);
  void showRectMask(Ref<SceneObject> target);
  void CreateCircleMask(Ref<SceneObject> target, float extra);
  void CreateRectangleMask(Ref<SceneObject> target);
  Routine showDragTarget();
  void showGuidePlant();
  void CloseGuidePlant();
  void blink();
  void idle();

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void Clear();

  void created() override;
  void started() override;
  void frame(float seconds) override;
  void destroyed() override;
  static void members(Class&);

 private:
  // Where the lesson stands.
  enum class State {
    None,
    Opening,  // its step is to be shown, but something that it needs isn't there yet, such as a window
    Shown,    // the player is to do what it asks
    Asked,    // he has, and the server is to answer
    Passing,  // done: the next step comes in a moment
    Aside,    // it can't be done now. The player is free; she only points at it, where it can be seen
  };
  void enter(State next);

  // --- From step to step ---
  static void takeIn(const protocol::GuideListRes& list);
  static void takeUp(const protocol::GuideListRes& list);
  static void learn(Act act, int what);
  static void passTo(int group, int next);
  bool asksFor(Act act, int what = 0) const;
  bool hears(Act act, int what);
  bool leap(Act act, int what);
  bool catchUp();
  void goOn(int step);
  void lineIsBack();
  int stepAtLogin() const;
  static bool beginFrom(int level);  // the first lesson that is due, up to the player's level
  static bool waitsForTime(int group);
  bool isPast();
  std::pair<int, int> ownWindow() const;
  bool speaksOf(int window) const;
  void present();
  bool prepare();
  void invokeNext();
  void checkNextStep();
  void closeGuide();

  // --- A step that can't be done holds nobody up; in Guide.aside.cpp ---
  void watch(float seconds);
  void urge(float seconds);
  void watchTouches(float seconds);
  bool isRefused() const;
  bool goesWell() const;
  static void refusedByServer();
  bool goBack();
  void stepAside();
  void freeTown();
  bool mayGoOn() const;           // she would call the player away from nothing
  bool mayFollow(Act act) const;  // likewise, when he has just heard that it is done
  bool isElsewhere() const;
  void waitAside(float seconds);
  void offer(float seconds);

  // --- On the screen ---
  void tell();
  void showHead(const std::string& name);
  static Ref<SceneObject> targetOf(int tag);
  void findTargets(const GuideJsonData& row);
  void turnArrow(int angle);
  void pointAt(const GuideJsonData& row);
  void pointAtBuilding(int mask);
  void demonstrate();
  void cut(int mask);
  void follow();
  void clearCover();
  void hidePointers();
  bool vanIsAway() const;
  bool reachable() const;  // nothing lies over the target
  bool inSight() const;    // and the map shows it
  bool lookForAnother();

  Bound<Image> _rawImage;   // the overlay, with the filter of the touches
  Bound<Cover> background;  // its darkness
  Bound<SceneObject> arrownode, pointereffectnode, handnode;
  Bound<Image> itemIcon;  // in the hand
  Bound<SceneObject> tipboard, nexttip, NpcNode, asideNode, bighead, minihead, guidePlant;
  Bound<Text> tip, asideTip;
  Bound<Figure> head;

  inline static std::map<std::string, Shared<const Skeleton>> NpcSkeletonDic;
  inline static bool told = false;          // that its list has come, once for each login
  inline static std::set<int> resting;      // lessons that have stepped aside, until they are offered again
  inline static std::map<int, int> offers;  // how often each was, since the login

  State state = State::None;
  Shared<const GuideJsonData> row;  // of the step
  bool finalstep = false, keystep = false, linktonext = false, isSkip = false;
  bool prelink = false;     // a step of this lesson has been shown
  bool hiding = false;      // behind something that is celebrated
  double hurriedUntil = 0;  // while she stood aside, he has asked for what time would do
  int guideMode = 0, targetType = TARGET_TYPE::NONE;
  std::string text, nowHeadName;
  bool asideFinish = true;
  Routine stopCor, demonstration;

  bool draging = false;
  int mask = 0;
  float waited = 0;        // seconds, for something that should be there
  bool lost = false;       // a window has gone since, or the line was broken
  std::set<int> ledBack;   // steps that have led back
  Ref<SceneObject> tried;  // has been touched as the step asks,
  int tries = 0;           // so often, and nothing has come of it
  float inVain = 0;        // for so many seconds
  int crops = 0;           // on the fields: they show that sowing and reaping go on
  float freeFor = 0;       // seconds, in which nothing has asked for the player
};
