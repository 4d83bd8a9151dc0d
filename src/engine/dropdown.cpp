#include "engine/dropdown.h"

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/text.h"

MEMBERS(Dropdown, Control, change, options, label, list, entry, value_, setValue, open, close)

namespace {

// Lies over the whole screen while a list is open; a touch beside the list closes it.
class DropdownLayer : public Visual {
 public:
  Ref<Dropdown> owner;

  void draw(Painter&) override {}
  void OnPointerClick(const PointerEvent&) override {
    if (owner) owner->close();
  }
  static void members(Class&);
};
MEMBERS(DropdownLayer, Visual)

}  // namespace

void Dropdown::setValue(int value) {
  value_ = std::clamp(value, 0, std::max(0, int(options.size()) - 1));
  show();
}

void Dropdown::show() {
  if (label && size_t(value_) < options.size()) label->setText(options[size_t(value_)]);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
  if (usable()) open();
}

void Dropdown::open() {
  if (opened_ || !list || !entry) return;
  const Canvas* canvas = object().inParents<Canvas>();
  SceneObject& layer = (canvas ? canvas->object() : object().root()).addChild("dropdown");
  layer.setAnchors({0, 0}, {1, 1});
  layer.add<DropdownLayer>().owner = this;
  opened_ = layer;
  for (int i = 0; i < int(options.size()); ++i) {
    SceneObject& row = copy(*entry, entry->parent());
    row.name = "option";
    row.setActive(true);
    if (const auto texts = row.inChildren<Text>(true); !texts.empty()) texts[0]->setText(options[size_t(i)]);
    row.need<Button>().click.add(mine([this, i] { choose(i); }));
  }
  list->setParent(layer);
  list->setActive(true);
}

void Dropdown::close() {
  if (!opened_) return;
  if (list) {
    list->setActive(false);
    list->setParent(object());
  }
  if (entry)
    for (const Ref<SceneObject>& row : entry->parent()->children())
      if (row->name == "option") row->destroy();
  std::exchange(opened_, nullptr)->destroy();
}

void Dropdown::choose(int value) {
  close();
  if (value == value_) return;
  setValue(value);
  change(value_);
}

void Dropdown::hidden() {
  Control::hidden();
  close();
}
