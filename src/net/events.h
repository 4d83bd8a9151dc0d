#pragma once

#include "net/event.h"
#include "net/msg.h"
#include "protocol/allMessages.h"

// The event of each reply: LoginResEvent and all others.
namespace Message {

#define EVENT(Reply) using Reply##Event = Event<protocol::Reply, MSG::Reply>;
#include "protocol/MsgEvents.inl"
#undef EVENT

}  // namespace Message
