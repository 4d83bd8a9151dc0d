#pragma once

// A window that appears only with the server's answer is wanted from the player's tap on, for some seconds,
// unless he has gone on by then. Whatever he opens is wanted instead.
void want(int window);
bool isWanted(int window);
