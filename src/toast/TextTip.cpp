/*
 * Places a text, keeps it on the screen and runs one sequence that pops it up, lifts it, fades it
 * out and destroys the object.
 */
#include "toast/TextTip.h"

#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "ui/keepOnScreen.h"

MEMBERS(TextTip, Component, init, toDestory)

void TextTip::init(std::string content, Vec3 position, float yOffset, float delay,
                   std::function<void()> callback) {
  HOTFIX(this, content, position, yOffset, delay, callback);
  SceneObject& tip = object();
  Text& text = *get<Text>();
  text.setText(content);
  constexpr float rise = 32;
  tip.setWorldPosition(position + Vec3{0, yOffset});
  // Comes before the sequence, which reads the corrected height as the start of the rise.
  keepOnScreen(tip, {text.preferredWidth(), 3 * rise});
  tip.setScale(0);
  // yOffset counts in the starting place and again in the rise: with 10, the text starts 10 higher
  // and then climbs 42. After the delay, the pop of 0.12 seconds runs within the rise of 0.5, and
  // the fade follows.
  Sequence(*this)
      .wait(delay)
      .append(Tween::scale(tip, 1, 0.12f).ease(Ease::OutBack))
      .join(Tween::moveY(tip, tip.position().y + rise + yOffset, 0.5f).ease(Ease::Linear))
      .append(Tween::opacity(text, 0, 0.5f))
      .call([this] { toDestory(); });
}

void TextTip::toDestory() {
  HOTFIX(this);
  object().destroy();
}
