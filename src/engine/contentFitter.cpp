/*
 * Fits an object's size to its content. childrenChanged() only hands the work to Layouts, which
 * calls fit() later; that asks needed() and limits the directions that are switched on.
 */
#include "engine/contentFitter.h"

#include "engine/layoutGroup.h"
#include "engine/text.h"

MEMBERS(ContentFitter, Component, horizontal, vertical, least, most)

namespace {

float within(float size, float least, float most) {
  size = std::max(size, least);
  // The upper limit wins: least 50 and most 30 give 30.
  return most > 0 ? std::min(size, most) : size;
}

}  // namespace

void ContentFitter::childrenChanged() {
  Layouts::add(*this, [](Component& fitter) { static_cast<ContentFitter&>(fitter).fit(); });
}

Vec2 ContentFitter::needed() const {
  if (const LayoutGroup* group = get<LayoutGroup>()) return group->preferredSize();
  const Text* text = get<Text>();
  if (!text) return object().size();
  // The width is limited first, because the height of wrapped text depends on it.
  const float width = horizontal ? within(text->preferredWidth(), least.x, most.x) : object().size().x;
  return {width, text->sizeWithin(text->wrap ? width : 0).y};
}

void ContentFitter::fit() {
  const Vec2 now = object().size(), wanted = needed();
  const Vec2 size{horizontal ? within(wanted.x, least.x, most.x) : now.x,
                  vertical ? within(wanted.y, least.y, most.y) : now.y};
  if (size != now) object().setSize(size);
}
