#pragma once

#include "ui/itemCell.h"

// One cell for each entry of a list, and no more: copies of the template, if there is one, or of the first.
//   fillCells(*content, reply->items(), [](SceneObject& cell, const Item& item) { … });
template <class List, class Fill>
void fillCells(SceneObject& row, List&& list, Fill fill, const SceneObject* prefab = nullptr) {
  int count = 0;
  for (const auto& entry : list) {
    SceneObject& cell = prefab ? cellAt(row, count, *prefab) : cellAt(row, count);
    ++count;
    cell.setActive(true);
    fill(cell, entry);
  }
  endCells(row, count);
}
