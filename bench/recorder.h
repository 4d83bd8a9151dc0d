#pragma once

#include <vector>

#include "engine/renderer.h"
#include "engine/texture.h"

// Nobody fills the triangles, so what is left is our own work.
struct Blind : Renderer {
  void begin(const std::shared_ptr<Texture>&) override {}
  void draw(const std::shared_ptr<Texture>&, int, std::span<const Corner>, std::span<const int>) override {}
  void end() override {}
};

// Keeps the draw calls of one picture and makes them again.
class Recorder : public Renderer {
 public:
  void begin(const std::shared_ptr<Texture>&) override { calls.clear(); }
  void draw(const std::shared_ptr<Texture>& texture, int level, std::span<const Corner> corners,
            std::span<const int> indices) override {
    calls.push_back({texture, level, {corners.begin(), corners.end()}, {indices.begin(), indices.end()}});
    quads += indices.size() / 6;
  }
  void end() override {}

  void play(Renderer& renderer, const std::shared_ptr<Texture>& target) const {
    renderer.begin(target);
    for (const Call& call : calls) renderer.draw(call.texture, call.level, call.corners, call.indices);
    renderer.end();
  }
  size_t quads = 0;

 private:
  struct Call {
    std::shared_ptr<Texture> texture;
    int level;
    std::vector<Corner> corners;
    std::vector<int> indices;
  };
  std::vector<Call> calls;
};
