#pragma once

#include <deque>
#include <vector>

#include "engine/tween.h"
#include "game/heroMsg.names.h"
#include "hero/HeroSpineManager.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Button;
class EffectsManager;
class HeroDetail;
class HeroDrawCard;
class Image;
class Text;

// The window in which the player draws heroes, one or ten at a time.
class HeroEmploy : public BaseWindow {
 public:
  static Ref<HeroEmploy> instance;
  static constexpr int pointerDrawID = 314157000;  // the lock of the buttons that draw and close

  void closeEmploy();
  void onClickHelp();
  void openCharge();

  void onClickOnce();
  void onClickTen();
  void DrawOnce();
  void DrawTen();
  void requestDrawNum();
  void askAgain() override;
  void ReqHeroDrawPool();
  void updateCoinsData();  // what the player has, and what the draws cost
  void updateDrawNum(Shared<const HeroDrawConfigRes> hdcRes);

  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static bool SaveHero(std::string heroKey);  // false when the player sees this hero for the first time
  static void updateRedDot();                 // after each change of the player's items

  // --- What has been drawn, in HeroEmploy.results.cpp ---
  void showHeroDrawResult(Shared<const HeroDrawRes> heroDrawRes);
  static bool presents();  // the player is looking at it
  void ShowDrawCard();     // turns over the next one
  void OpenShow();         // lets the next new hero introduce himself
  void closeResult();      // before the end, it turns all cards over
  void CloseShow();

  // --- What can be drawn, in HeroEmploy.pool.cpp ---
  void showPreView();
  void closePreview();
  void UpdatePreView(Shared<const HeroDrawPoolRes> PoolRes);
  void showItemDetail(int itemid);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void closed() override;

 private:
  enum Draw { Once = 1, Ten = 2 };  // rows of the price table
  void press(Draw draw, int number, void (HeroEmploy::*send)());
  void request(Draw draw);
  void showBox(bool shaking);
  void showPrice(Draw draw, SceneObject& icon, Text& label);

  Net::Awaited draw;
  int nownum = 0, maxnum = 0;  // draws of today; without a limit, 0
  Bound<Text> drawText, jewelText, dwcoinText, numtip;
  std::vector<Ref<SceneObject>> unitIcons;  // of one draw and of ten
  std::vector<Ref<Text>> priceText;
  std::vector<Ref<SceneObject>> box;  // the gift as it waits, and as it shakes
  Bound<HeroDetail> details;

  Routine reveal();
  HeroDrawCard& card(int index) const;
  void letGo();

  Shared<const HeroDrawRes> untaken;  // what the player hasn't seen to the end
  Routine revealing;
  Tween turning;             // the card that is turned over
  int total = 0, index = 0;  // cards, and how many still lie on their faces
  std::deque<int> infoPool;  // new heroes who wait until they may introduce themselves
  bool isFinish = false;     // the player wants to see everything at once
  bool isOpen = false;       // somebody introduces himself
  Bound<SceneObject> resultNode, resultSingle, resultTen, heroShow, heroPlace;
  Bound<EffectsManager> resultEffMang, showEffMang, previewEffMang;
  Bound<Text> resultText, newName;
  Bound<Button> newClose;
  Bound<Image> newRank;
  HeroPortrait heroSpine;

  Bound<SceneObject> previewNode, previewContent, previewView;
  Bound<Text> previewText;
};
