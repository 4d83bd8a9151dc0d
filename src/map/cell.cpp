#include "map/cell.h"

MEMBERS(Cell, void, x, y)

void Read<Cell>::into(Cell& out, const Source& source) {
  double n[2];
  if (!readNumbers(source.text(), n, 2)) source.fail("\"" + source.text() + "\" is no cell");
  out = {int(n[0]), int(n[1])};
}
