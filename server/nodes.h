#pragma once

#include "game.h"

namespace protocol {
class ActivityNodeFunctionInfo;
}

// An activity that a page of the client shows. The feature behind it says what it offers, from a static
// initialiser:
//
//   const bool offered = showsOn("duihuan", 62, [](Player& player, ActivityNodeFunctionInfo& out, Reply&) { …
//   });
using Offer = std::function<void(Player&, protocol::ActivityNodeFunctionInfo&, Reply&)>;
bool showsOn(const std::string& page, int activity, Offer offer);
// Likewise for a node below another one, which may have no offer of its own. A node with a token collects
// that item.
struct Below {
  int parent = 0;
  std::string name = {};
  int token = 0;
};
bool showsOn(const std::string& page, int node, Below place, Offer offer);
std::string pageOf(int activity);  // empty for one without
std::string nameOfNode(int node);  // likewise
