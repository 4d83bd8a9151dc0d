#pragma once

#include "engine/pack/cache.h"
#include "engine/pack/spriteText.h"
#include "engine/pixels.h"
#include "engine/vec.h"

// A drawn sprite, ready to be put into an atlas.
struct Picture {
  Pixels pixels;
  Vec2 show;  // its natural size in interface units
  Vec2 pivot{0.5f, 0.5f};
  std::vector<float> border;  // left, top, right, bottom; or none

  PackCache::Parts parts() const;
  static Picture from(const PackCache::Parts& parts);
};

// The picture of that name in a folder; none if there is none.
Path pictureIn(const Path& folder, const std::string& name);

// Draws sprites from their descriptions.
class PictureMaker {
 public:
  // `parts` holds the drawn parts, `own` the pictures that belong to the atlas.
  PictureMaker(const PackCache& cache, Path parts, Path own)
      : cache(cache), parts(std::move(parts)), own(std::move(own)) {}

  Picture make(const SpriteText& sprite) const;
  // Everything that the picture depends on.
  std::string key(const SpriteText& sprite) const;

  // An SVG with its {name:standard} places filled, as PNG.
  std::string png(const std::string& svg, const SpriteLayer& layer) const;

 private:
  struct Drawn {
    Pixels pixels;
    SpriteLayer whole;  // what the part itself says of border, pivot and size
  };
  Path fileOf(const std::string& what) const;  // none for an emoji
  Drawn draw(const SpriteLayer& layer) const;
  Drawn drawSprite(const SpriteLayer& layer) const;

  const PackCache& cache;
  Path parts, own;
};
