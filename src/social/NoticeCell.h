#pragma once

#include "engine/object.h"
#include "engine/sprite.h"
#include "game/Notice.names.h"

class EventNotice;
class Group;
class Image;
class Text;

// A notice in the list of the notices' window.
class NoticeCell : public Component {
 public:
  Shared<const NoticeInfo> info;
  Ref<EventNotice> manager;

  Shared<const NoticeInfo> Info() const { return info; }
  void init(Shared<const NoticeInfo> notice, Ref<EventNotice> window);
  void choose();
  void unchoose();
  void readNotice();

  static void members(Class&);

 private:
  void showState(bool chosen);

  Bound<Text> title;
  Bound<Image> icon, exItem;
  Sprite MailUnOpen, MailOpening, exDefault, exOpen;
  Bound<Group> NoticeCellGroup;
  Bound<SceneObject> redDotItem;
};
