#pragma once

#include "core/tables/shop.h"

namespace protocol {
class PayOrderModelDTO;
}

// What is sold for money, as the server lists it. None for an offer that can't be read: the log names it, and
// the others can still be bought.
Row<ChargeJsonData> readOffer(const protocol::PayOrderModelDTO& offer);
