#pragma once

#include "engine/object.h"
#include "engine/sprite.h"
#include "game/Mail.names.h"

class Group;
class Image;
class MailBox;
class Text;

// A letter in the list of the mail box.
class MailCell : public Component {
 public:
  struct MAIL_STATE {
    enum : int { unread = 1, read, read_and_get, deleted };
  };

  Shared<const MailInfo> info;
  Ref<MailBox> manager;

  void init(Shared<const MailInfo> mail, Ref<MailBox> window);
  Shared<const MailInfo> Info() const { return info; }
  void choose();
  void unchoose();
  void readMail();
  void expireTimeUpdate();
  std::string getExpireTimeText();
  std::string getReceiveDate();
  static std::string expiry(int64_t secondsLeft);

  void frame(float) override { expireTimeUpdate(); }
  static void members(Class&);

 private:
  void showState(bool chosen);

  int64_t shownLeft = INT64_MIN;  // seconds that the text was made for
  Bound<Text> title, expireTime;
  Bound<Image> mailState, exState;
  Bound<SceneObject> redDotItem, chosenMark;
  Bound<Group> thisCell;
  Sprite mailUnread, mailOpening, exItem, exItemGet;
};
