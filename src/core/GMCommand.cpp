/*
 * Lets F12 show or hide a panel from which typed commands go to the server and the connection can
 * be closed on purpose. Sending and closing both ask for the current socket first and cope with
 * there being none.
 */
#include "core/GMCommand.h"

#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/inputField.h"
#include "engine/pointer.h"
#include "game/General.pb.h"
#include "net/ClientSocket.h"
#include "net/NetManager.h"
#include "net/msg.h"

MEMBERS(GMCommand, Component, GmGameObject, GmSendBtn, GmInput, onClickGM, open, OnClickClear, sendGMCommand,
        onClickNetTest)

void GMCommand::frame(float) {
  if (!Input::keyDown("F12")) return;
  OrlDebug::LogWarning("GM");
  onClickGM();
}

void GMCommand::onClickGM() {
  HOTFIX(this);
  GmGameObject->setActive(!GmGameObject->active());
}

void GMCommand::open() {
  // Sets the state instead of switching it: as calls repeat while the edge is held, a switch would
  // make the panel flicker.
  GmGameObject->setActive(true);
}

// As a group, so that the server must answer to both.
void GMCommand::sendGMCommand() {
  HOTFIX(this);
  if (!mayAsk(MSG::UseGmTokenReq)) return;
  const auto socket = Net::Connection::socket();
  if (!socket) return;
  const auto command = std::make_shared<UseGmTokenReq>();
  command->set_token(GmInput->text());
  Net::MessageGroup group;
  group[MSG::UseGmTokenReq] = command;
  group[MSG::KeepAliveClientReq] = std::make_shared<KeepAliveClientReq>();
  socket->SendMessage(group);
  OrlDebug::LogError("GmInput = ");
}

void GMCommand::onClickNetTest() {
  HOTFIX(this);
  // Without a socket there is nothing to close, but the reconnect mode below is set all the same.
  if (const auto socket = Net::Connection::socket()) socket->Close();
  Net::ClientSocket::setReconnectMode(true);
}
