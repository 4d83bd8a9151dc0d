/*
 * Shows a question over the game by copying a prefab below a root of its own and adding a button
 * for each choice. A choice only calls `chosen` with its index; the panel stays until close() is
 * called.
 */
#include "engine/phonePanel.h"

#include <stdexcept>

#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/group.h"
#include "engine/scene.h"

PhonePanel& PhonePanel::open(const std::string& question, const std::vector<std::string>& choices,
                             std::function<void(size_t)> chosen) {
  const SceneObject* look = Assets::prefab("Prefab/Phone/Question.prefab");
  if (!look) throw std::runtime_error("the phone's panel is missing");
  SceneObject& screen = Scene::keptRoot().addChild("phone");
  screen.add<Canvas>().order = 1000;  // over everything that the game shows
  screen.setLayer("UI");              // which keeps taps from what lies below
  auto& panel = *copy(*look, &screen).get<PhonePanel>();
  panel.question->setText(question);
  for (size_t i = 0; i < choices.size(); ++i) {
    Button& button = copy(*panel.choice, panel.choice->object().parent());
    button.object().inChildren<Text>(true).at(0)->setText(choices[i]);
    // `chosen` is copied into each handler, since clicks come after open has returned.
    button.click.add([chosen, i] { chosen(i); });
    button.object().setActive(true);
  }
  return panel;
}

void PhonePanel::setShown(bool shown) {
  Group& all = object().need<Group>();
  all.opacity = shown ? 1 : 0;
  all.interactable = shown;
}

void PhonePanel::close() {
  // The parent is the "phone" object from open; destroying the panel alone would leave its canvas
  // behind.
  object().parent()->destroy();
}

MEMBERS(PhonePanel, Priced, question, choice)
