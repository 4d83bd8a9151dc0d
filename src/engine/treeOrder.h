#pragma once

class SceneObject;

// Whether the one comes before the other in the scene trees: parents before their children, siblings in their
// order.
bool comesBefore(const SceneObject& one, const SceneObject& other);
