#include "ui/BackOut.h"

#include "engine/button.h"

MEMBERS(BackOut, Component)

void BackOut::all(const SceneObject& screen) {
  std::vector<Ref<BackOut>> found;  // one panel may close another
  for (BackOut* one : screen.inChildren<BackOut>()) found.push_back(one);
  for (const Ref<BackOut>& one : found)
    if (one && one->object().activeInScene()) guarded([&] { one->get<Button>()->click(); });
}
