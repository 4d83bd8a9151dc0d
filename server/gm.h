#pragma once

// The commands of the GM panel, with which players can give themselves anything.
struct Commands {
  bool allowed = true;
};
