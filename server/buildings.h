#pragma once

#include "game.h"

namespace protocol {
class BuildingAccelerateReq;
}

// Lets the player pay for what is left of some work, in the way he has asked for: with the item that time
// costs, with one that stands for time, or with a video, which pays for any rest. Where nothing is left,
// nothing is paid. `kind` is a row of t_time_accelerate.
bool payForTime(Player& player, const protocol::BuildingAccelerateReq& request, int kind, int64_t left,
                Reply& reply);

// What else than building can be sped up: the first that answers true has taken the request. Filed from a
// static initialiser beside the feature.
using SpeedsUp = std::function<bool(Player&, const protocol::BuildingAccelerateReq&, Reply&)>;
bool speedsUp(SpeedsUp feature);
