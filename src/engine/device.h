#pragma once

#include <string>

#include "engine/class.h"

// The device around the program: whether the player looks at it, and what it can be asked to do.
namespace Device {

// True when the player comes back to the program, false when something else lies over it.
inline Signal<bool> focusChanged;
// True when the program goes to the background, where a phone may end it.
inline constinit Signal<bool> pauseChanged;  // heard from static initialisers
inline Signal<> quitting;

bool focused();

// --- Told by the window, and by the desktop phone, which lies over the game ---
void setFocused(bool focused);
void setCovered(bool covered);
void setPaused(bool paused);

void copyText(const std::string& text);  // to the clipboard
std::string copiedText();

// In the device's browser. False, with a log entry, for anything but an http or https address.
bool openAddress(const std::string& address);
// Tests, and phones: who opens it instead.
void openAddressesBy(std::function<void(const std::string& address)> opener);

}  // namespace Device
