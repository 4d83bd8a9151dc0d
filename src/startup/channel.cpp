/*
 * Passes a method name without arguments to one fixed class on the phone.
 */
#include "startup/channel.h"

#include "engine/bridge.h"
#include "engine/log.h"

void callChannel(const std::string& method) {
  guarded([&] { Phone::current().call("com.Orlith.Velmora.brakmoor.OrlAndroidFrame", method, {}); });
}
