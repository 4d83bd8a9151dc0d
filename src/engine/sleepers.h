#pragma once

namespace Clock {

// Tests: whether a thread sleeps until the driven time has gone on.
bool sleepers();

}  // namespace Clock
