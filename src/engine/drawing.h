#pragma once

#include <memory>

#include "engine/renderer.h"
#include "engine/visual.h"

// Draws the screen as it is now, into a texture or, without one, into the window.
void drawScreen(Renderer& renderer, const std::shared_ptr<Texture>& target = nullptr);

// Draws an object's own visuals and everything below it, in tree order. A canvas below is drawn on its own.
void drawTree(SceneObject& object, Painter& painter);
