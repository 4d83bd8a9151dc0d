/*
 * Lays out one chat line on one of two prepared sides and makes the cell as high as its text
 * needs. init() finds the picture for a private talk and hands over to show(). Callers that know
 * the head and the writer's name can use show() directly.
 */
#include "social/TalkCell.h"

#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Info.pb.h"
#include "social/TalkManager.h"
#include "social/longDate.h"

MEMBERS(TalkChatInfo, void, fromPlayerId, chat, sendTime)
MEMBERS(TalkNode, void, characterIcon, words, Time, Node)
MEMBERS(TalkCell, Component, MySelfNode, OthersNode, CurryNode, headId, headName, init)

void TalkCell::init(bool fromMySelf, TalkChatInfo line) {
  HOTFIX(this, fromMySelf, line);
  const auto partner = TalkManager::personDic.get(line.fromPlayerId);
  // The head is -1 if the partner is no longer in personDic; where the table has no row, show()
  // falls back to "TX_default".
  show(fromMySelf, fromMySelf ? Tarn::UserData::headId : partner ? (*partner)->head() : -1, "", line);
}

void TalkCell::show(bool fromMySelf, int head, const std::string& writer, const TalkChatInfo& line) {
  constexpr float aroundTheWords = 183;
  headId = head;
  const auto row = DefaultHeadJsonData::getItemData(headId);
  headName = row ? std::string(row->F_url) : "TX_default";
  MySelfNode.Node->setActive(fromMySelf);
  OthersNode.Node->setActive(!fromMySelf);
  CurryNode = fromMySelf ? MySelfNode : OthersNode;
  CurryNode.characterIcon->sprite = AssetsManager::LoadHeroHeadSprite(headName);
  CurryNode.words->setText(line.chat);
  CurryNode.Time->setText(writer + longDateTime(line.sendTime));
  // Measured after setText(), since the height depends on the words: text 40 high gives 40 + 183 =
  // 223.
  const Vec2 size{CurryNode.Node->size().x, CurryNode.words->preferredHeight() + aroundTheWords};
  CurryNode.Node->setSize(size);
  object().setSize(size);
}
