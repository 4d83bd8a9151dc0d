#pragma once

#include <span>
#include <vector>

#include "engine/vec.h"

// A corner whose colour is not packed yet.
struct SoftCorner {
  Vec2 at;
  Vec2 uv;
  Color color;  // multiplied by its alpha
};

// The corners of a convex piece of a triangle.
using Piece = std::vector<SoftCorner>;

// A straight border; what lies inside has a distance above 0.
struct Border {
  Vec2 normal;
  float offset = 0;

  float distance(Vec2 at) const { return Vec2::dot(normal, at) - offset; }
  Border moved(float inwards) const { return {normal, offset + inwards}; }
  Border reversed() const { return {-normal, -offset}; }
  // Cuts away what lies outside.
  void cut(Piece& piece) const;
};

// A convex polygon that hides what lies outside. Its edge is one pixel soft, so that round masks look round.
class ClipShape {
 public:
  void set(std::span<const Vec2> polygon);
  // Calls `emit` with what is left of the piece, in one or several pieces.
  template <class Emit>
  void cut(const Piece& piece, Emit&& emit);

 private:
  struct Edge {
    Border border, toNext, toPrevious;  // the two others part its soft strip from the neighbours'
  };
  enum class Side { Inside, Outside, Both };
  Side sideOf(const Piece& piece) const;
  bool soften(const Piece& piece, const Edge& edge);  // into `strip`; false when nothing is there

  std::vector<Edge> edges;
  Piece core, strip;  // kept for their memory
};

template <class Emit>
void ClipShape::cut(const Piece& piece, Emit&& emit) {
  const Side side = sideOf(piece);
  if (side == Side::Outside) return;
  if (side == Side::Inside) return emit(piece);
  core = piece;
  for (const Edge& edge : edges) {
    edge.border.moved(0.5f).cut(core);
    if (soften(piece, edge)) emit(strip);
  }
  if (core.size() > 2) emit(core);
}
