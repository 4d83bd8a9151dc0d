#pragma once

#include "engine/pixels.h"
#include "engine/visual.h"
#include "map/WaterCamera.h"
#include "map/WaveSpectrum.h"

// The sea around the town. A grid as fine as the screen needs lies over the view. Where there is water, it is
// lit by the waves and by the rings that fingers make; with none in view it costs nothing.
class Water : public WorldVisual {
 public:
  static Ref<Water> sInstance;
  static Ref<Water> Instance();

  Rect area;  // of the world, in which there may be water
  Bound<WaveSpectrum> waves;
  Bound<WaterCamera> waterCamera;
  Color dark, plain, bright, shallow;  // as the surface leans, and near the shore

  static void DrawMesh(Vec2 place, float size);  // presses the sea, at a place in the world
  static bool wet(Vec2 place);                   // whether there is water

  void draw(Painter& painter) override;
  Rect bounds() const override { return area; }
  void created() override;
  void started() override;
  static void members(Class&);

 private:
  // Squares of the grid are lit or left out as a whole. Their corners know what the sea is like there.
  struct Corner {
    float depth = 0;     // from 0 on the shore to 1
    float strength = 0;  // of the waves
  };
  struct Swell;

  void measure();
  float depthAt(Cell corner) const;
  void fit(const Rect& view);
  Vec2 placeOf(Cell square) const;
  bool hasSea(Cell square) const;
  Corner cornerAt(Vec2 place) const;
  void light(Pixels& pixels);
  void lightRow(uint32_t* pixels, Cell square, int row, const Swell& coarse, const Swell& fine) const;

  Grid<float> depths;  // at the corners of the map's cells
  int measured = -1;   // so many changes of the ground are in them
  float step = 0;      // between points of the grid, world units
  Vec2 origin;         // its lower left
  Grid<char> sea;      // by squares
  Grid<Corner> corners;
  std::array<uint64_t, 256> deepTones{}, shallowTones{};  // by the surface's leaning, as Lanes
  Shared<Texture> picture;
  std::vector<Vertex> vertices;  // kept for their memory
  std::vector<uint16_t> triangles;
};
