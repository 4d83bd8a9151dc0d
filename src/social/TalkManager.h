#pragma once

#include <vector>

#include "core/orderedMap.h"
#include "engine/object.h"
#include "game/Chat.names.h"
#include "game/Info.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "social/TalkChatInfo.h"

namespace Message {
class MessageEvent;
}
class Button;
class GroupTalk;
class InputField;
class headCell;

// The chat, a panel that slides in from the left of the main screen. The server only says that somebody has
// written; what he wrote is fetched when the player looks at him.
class TalkManager : public Component {
 public:
  static Ref<TalkManager> instance;
  inline static OrderedMap<int, Shared<const PlayerMsg>> personDic;  // whom the player talks with
  inline static OrderedMap<int, std::vector<TalkChatInfo>> TalkDic;  // the last lines with each, oldest first
  inline static bool isShowIng = false;

  int talkState = int(TalkState::Private);
  int CurryPlayerId = -1;  // who gets what is written
  Ref<::headCell> currentCell;
  float lockTime = 0;                            // seconds until another line can be sent
  Bound<SceneObject> BtnRedDot, BtnWordsRedDot;  // somebody has written to the player, or to all
  Bound<SceneObject> GroupTalkContent, PrivateTalkCell;

  void init(int state);
  void onClickTab(int state);  // on the panel's edge: opens it there, or closes it
  void onClickShow();
  void onClickHide();

  void ReqPersonList();
  void UpdatePersonList(Shared<const ChatPersonListRes> res);
  void UpdatePersonList(Shared<const PlayerMsg> Msg);
  void UpdatePersonDic(Shared<const PlayerMsg> playermsg);
  void UpdateTalkDic(Shared<const ChatPersonTalkRes> PersonTalkRes);
  void UpdateTalkDic(Shared<const ChatSendMyRes> ChatMyRes);
  void updatePrivateContent(int Playerid);
  void UpdateCurryPlayerId();
  void TryToCloseRedDot();
  void select(Ref<::headCell> cell);
  void onClickScroll();
  void onClickSend();
  void onEditChange();
  bool looksAt(TalkState tab) const;  // the player does
  void toLastLine(SceneObject& content);
  void light(const Ref<SceneObject>& badge, bool on);

  static void Clear();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  ::headCell& cellOf(const Shared<const PlayerMsg>& partner);
  void markTab();
  void hearNews(int channel);
  void hearEcho(const ChatSendMyRes& echo);
  void takeBackUnheard();
  void takeUpReturned();
  void showTalk(int partner);
  bool unread() const;
  void slide(float way);

  Net::Awaited saying;
  std::vector<std::pair<int, std::string>> unheard;  // for whom, and what: until the server echoes it
  std::string returned;                              // one of these, untouched in the field
  Vec2 stops;                                        // where the panel rests while it is closed
  std::vector<Ref<SceneObject>> tabs;
  Bound<SceneObject> GroupNode, PrivateNode, PrivateTalkContent, headContent, friendNode, ChatNull;
  Bound<SceneObject> headCell;  // the template of a partner's cell
  Bound<InputField> inputText;
  Bound<Button> btnSend;
};
