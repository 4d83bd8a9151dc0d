#pragma once

#include <functional>
#include <stdexcept>
#include <vector>

#include "engine/class.h"

// A cell of the town's grid, or a size in cells.
struct Cell {
  int x = 0, y = 0;

  bool operator==(const Cell&) const = default;
  friend Cell operator+(Cell a, Cell b) { return {a.x + b.x, a.y + b.y}; }
  static void members(Class&);
};

template <>
struct std::hash<Cell> {
  size_t operator()(Cell cell) const {
    return hash<uint64_t>()(uint64_t(uint32_t(cell.x)) << 32 | uint32_t(cell.y));
  }
};

// In templates a cell or a size is given as "100 100".
template <>
struct Read<Cell> {
  static void into(Cell& out, const Source& source);
};

// One value for each cell; most layers of the map are one.
template <class T>
class Grid {
 public:
  Grid() = default;
  explicit Grid(Cell size) : size_(size), cells(size_t(size.x) * size_t(size.y)) {}

  Cell size() const { return size_; }
  bool contains(Cell c) const { return c.x >= 0 && c.y >= 0 && c.x < size_.x && c.y < size_.y; }
  T& operator[](Cell c) { return cells[index(c)]; }
  const T& operator[](Cell c) const { return cells[index(c)]; }
  // The value of a cell; an empty one beyond the edge.
  T get(Cell c) const { return contains(c) ? (*this)[c] : T{}; }

  auto begin() { return cells.begin(); }
  auto end() { return cells.end(); }
  auto begin() const { return cells.begin(); }
  auto end() const { return cells.end(); }

 private:
  size_t index(Cell c) const {
    if (!contains(c)) throw std::out_of_range("a cell beyond the edge of the map");
    return size_t(c.x) * size_t(size_.y) + size_t(c.y);
  }

  Cell size_;
  std::vector<T> cells;
};

// Scripts read a layer cell by cell: getMapdata()["12 34"].
template <class T>
struct GridLook : Parcel<Grid<T>> {
  using Parcel<Grid<T>>::Parcel;
  Value get(std::string_view cell) override {
    double at[2];
    return readNumbers(std::string(cell), at, 2) ? toValue(this->held.get({int(at[0]), int(at[1])}))
                                                 : Value{};
  }
};

template <class T>
struct Convert<Grid<T>> {
  static Value to(const Grid<T>& grid) { return {std::make_shared<GridLook<T>>(grid)}; }
  static Grid<T> from(const Value& value) {
    const auto look = std::get_if<std::shared_ptr<Look>>(&value.held);
    const auto grid = look ? dynamic_cast<Parcel<Grid<T>>*>(look->get()) : nullptr;
    return grid ? grid->held : Grid<T>();
  }
};
