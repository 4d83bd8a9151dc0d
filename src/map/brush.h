#pragma once

#include <optional>
#include <vector>

#include "map/UTouchManager.h"
#include "map/cell.h"

namespace Tarn {

// What the player's brushes for the ground, for roads and for pavement have in common. While one is in use,
// the fingers on the map belong to it and not to the camera.
class Brush {
 public:
  struct Ear {
    UTouchManager::Event* event;
    Delegate<const TouchPlus&> handler;
  };
  Brush() = default;
  Brush(const Brush&) = delete;
  ~Brush() { putDown(); }

  // Whether the player draws, with any of them. Scripts may begin and end it, too.
  static bool inHand();

  // The touch that has chosen the brush may still be going on. `protect` is set until another one begins.
  void take(bool& protect, std::vector<Ear> ears);
  void putDown();
  // The camera gets the fingers back, and whoever waits for the end of the edit is told.
  static void leave(Signal<>& exitEvent);

  // What the buttons of the brush's panel do, in their order.
  static void bind(const Ref<SceneObject>& buttons, const std::vector<Delegate<>>& presses);

  static Cell cellUnder(Vec2 screen);
  // All that the finger has passed since it was asked for last, each beside the one before. None while a
  // window is open: who taps beside it means the window.
  std::vector<Cell> cellsUnder(Vec2 screen);
  // Whether a building covers the cell, or only one that is still to be opened.
  static bool isBuiltOn(Cell cell, bool onlyLocked = false);

  // Asks the server for ways of a type, or for none with 0. False when the last request was just now.
  static bool askForWays(const std::vector<Cell>& cells, int way);
  template <class Tiles>
  static std::vector<Cell> cellsOf(const Tiles& tiles) {
    std::vector<Cell> cells;
    for (const auto& tile : tiles) cells.push_back(tile->IntCoord());
    return cells;
  }

 private:
  void touched(const TouchPlus& touch);

  std::vector<Ear> ears;
  bool* protect = nullptr;
  std::optional<Cell> passed;  // the last one of this stroke
};

}  // namespace Tarn
