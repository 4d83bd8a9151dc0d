#pragma once

#include "game/ActivityMsg.names.h"
#include "inventory/ItemPanel.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Image;
class Text;

// Makes a whole thing out of the pieces that activities give. The server says how often that is allowed.
class ExchangeItem : public ItemPanel {
 public:
  void Show(int itemId);
  void RequestExchangeState();
  void askAgain() override { RequestExchangeState(); }
  void RequestExchange();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  void showNumbers() override;
  void limit(const ActivityItemInfoRes& limits);

  Bound<Image> pieceIcon, itemIcon;
  Bound<Text> pieceNum, pieceName, itemName, totalPieceNumText, compNum, dailyLimit, totalLimit;
  int exchangeNumP = 1;   // pieces for one
  int totalPieceNum = 0;  // that the player has
};
