#pragma once

#include "engine/object.h"
#include "engine/sprite.h"
#include "game/Welfare.names.h"
#include "hero/HeroSpineManager.h"

class Button;
class Image;
class Text;

// A day of the seven-day or of the cumulative sign-in, with what it brings.
class BaseBtn : public Component {
 public:
  Shared<const SignInfo> signInfo;
  int signGroup = 0, signNum = 0;  // the day, from 1
  int itemId = 0, rewardAmount = 0;

  void InitBtns(const SignInfo& day, int Group, int Num);
  void InitBtns(const SignInfo& day, int Group, int Num, int sourceNum);
  void OnClick();
  void onClickVideoCheck();
  void OnSourceClick();
  void OpenItemMessage();  // what the day brings
  Sprite GetSprite(const SignInfo& info);
  std::string GetItemName();
  void spinePause();

  void shown() override;
  static void members(Class&);

 private:
  void setDay(const SignInfo& day, int group, int number);
  void showHero();
  void appear(int model);

  Bound<SceneObject> itemImage, checkImage, canReceiveImage;
  Ref<SceneObject> shadeImage, btnGet, btnVideo;
  Bound<Text> itemNameTxt;
  Ref<Text> dateTxt, amountTxt;
  Ref<Button> button;
  Ref<Image> board;
  std::vector<Sprite> propcard;  // the board of an ordinary day, and of one that can be claimed
  HeroPortrait heroSpine;
};
