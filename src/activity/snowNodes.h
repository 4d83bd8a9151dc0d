#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "core/orderedMap.h"
#include "engine/shared.h"
#include "game/ActivityMsg.pb.h"

// A node's children by their pages. No two of them may share one.
inline OrderedMap<std::string, Shared<const protocol::ActivityNodeInfo>> childrenByPage(
    const protocol::ActivityNodeInfo& node) {
  OrderedMap<std::string, Shared<const protocol::ActivityNodeInfo>> children;
  for (const auto& child : node.childactivitys()) {
    if (children.contains(child.uiid())) throw std::runtime_error("two nodes share the page " + child.uiid());
    children[child.uiid()] = std::make_shared<protocol::ActivityNodeInfo>(child);
  }
  return children;
}
