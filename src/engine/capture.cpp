/*
 * Draws the screen into a new texture of its size and, when a part is asked for, cuts that out of
 * the whole picture.
 */
#include "engine/capture.h"

#include "engine/app.h"
#include "engine/camera.h"
#include "engine/drawing.h"
#include "engine/stage.h"
#include "engine/texture.h"

std::shared_ptr<Texture> captureScreen() {
  const Vec2 size = Screen::size();
  auto picture = Texture::blank(int(size.x), int(size.y));
  Stage::lookAtAll();
  drawScreen(App::renderer(), picture);
  return picture;
}

std::shared_ptr<Texture> captureScreen(const Rect& part) {
  const auto whole = captureScreen();
  // Rows count from the top here: a part whose top is at 300 in a picture 1080 high begins at row
  // 780.
  const int left = int(part.x), top = whole->height() - int(part.top());
  return std::make_shared<Texture>(whole->pixels().cut({left, top, int(part.w), int(part.h)}));
}
