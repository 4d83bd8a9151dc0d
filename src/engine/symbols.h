#pragma once

#include <string>

// The function that a call at this place returns to, as a reader would write it.
std::string functionAt(void* returned);
