#pragma once

#include "net/awaited.h"
#include "ui/ServerView.h"

class Button;
class ExtendButton;
class Slider;
class Text;

// What the warehouse opens over itself for one item: the player chooses how many, by steps or along a bar,
// and then what becomes of them. A thing that expires says when.
class ItemPanel : public ServerView {
 public:
  int itemId = 0;
  int exchangeNum = 0, totalNum = 0;  // chosen, and the most that can be
  int64_t expireTime = 0;             // in server seconds; 0 for never
  Bound<Button> btnUse;
  Bound<Slider> exchangeProgress;

  void updateSellNum(int delta);
  void OnValueChanged();  // the player has moved the bar
  void Close();

  void frame(float seconds) override;
  static void members(Class&);

 protected:
  void open(int item);
  void offer(int chosen, int most);  // at most so many
  virtual void showNumbers() = 0;
  void showButtons();

  // What has been asked of the server: the button rests until it has answered.
  Net::Awaited asked;
  bool ready = true;  // false while something is missing, whatever the number

  Bound<Text> title, desc;
  Bound<ExtendButton> btnAdd, btnDec;
  Ref<Text> limitTime;
  Ref<SceneObject> timeNode;

 private:
  void showTime();
};
