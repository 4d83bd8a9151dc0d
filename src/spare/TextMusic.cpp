/*
 * Builds a small sound board from a table: created makes one button for each row, and a click runs
 * the row's function on the music manager.
 */
#include "spare/TextMusic.h"

#include "core/MusicManager.h"
#include "engine/assets.h"
#include "engine/button.h"
#include "engine/text.h"

MEMBERS(TextMusic, Component)

namespace {

MusicManager& music() {
  return MusicManager::GetInstance();
}

// The lambdas capture nothing, so they fit plain function pointers and the table can be constexpr.
constexpr struct {
  float left, top;
  const char* text;
  void (*act)();
} buttons[] = {
    {0, 0, "播放音乐", [] { music().PlayBkMusic("Cattle_bark"); }},
    {100, 0, "播放音乐2", [] { music().PlayBkMusic("Pig_squeal"); }},
    {0, 100, "暂停音乐", [] { music().PauseBkMusic(); }},
    {0, 200, "停止音乐", [] { music().StopBkMusic(); }},
    {0, 300, "加载音效", [] { music().LoadSound(); }},
    {0, 400, "播放音效", [] { music().PlayerSound("Cattle_bark", false, nullptr); }},
    {100, 400, "播放音效2", [] { music().PlayerSound("Chicken_crowing", false, nullptr); }},
    {0, 500, "音效大小一半", [] { music().ChangeSoundValue(0.5f); }},
};

}  // namespace

void TextMusic::created() {
  // Both templates are dereferenced at once, so they must be there when the component is created.
  const SceneObject& button = *Assets::prefab("Prefab/Widget/button.prefab");
  const SceneObject& caption = *Assets::prefab("Prefab/Widget/caption.prefab");
  for (const auto& one : buttons) {
    SceneObject& made = copy(button, &object());
    made.setAnchors({0, 1}, {0, 1});
    made.setPivot({0, 1});
    made.setSize({100, 100});
    // Rows count downwards from the upper left corner while y grows upwards, hence the minus:
    // {100, 400} lands at (100, -400).
    made.setAnchored({one.left, -one.top});
    // The caption is a child of the button and moves with it.
    copy(caption, &made).get<Text>()->setText(one.text);
    made.get<Button>()->click.add(std::function<void()>(one.act));
  }
}
