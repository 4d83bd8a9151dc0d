#pragma once

#include "net/msgId.h"

namespace ids {

// MSG::LoginRes and all others.
enum MSG::Id : int {
#include "protocol/Msg.inl"
};

}  // namespace ids
