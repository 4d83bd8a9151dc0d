#pragma once

#include <memory>

#include "engine/renderer.h"
#include "engine/visual.h"

class Atlas;

// Draws the screen as it is now, into a texture or, without one, into the window.
void drawScreen(Renderer& renderer, const std::shared_ptr<Texture>& target = nullptr);

// Brings the next page of an atlas to the screen before it is seen, since no frame has the time for all:
// while (prepareNext(atlas)) co_await nextFrame();
bool prepareNext(const Atlas& atlas);

// Draws an object's own visuals and everything below it, in tree order. A canvas below is drawn on its own.
void drawTree(SceneObject& object, Painter& painter);
