#pragma once

#include "net/msgId.h"

// MSG::LoginRes and all others.
enum MSG::Id : int {
#include "protocol/Msg.inl"
};
