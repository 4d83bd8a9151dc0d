#include "core/utilsManager.h"

#include <algorithm>
#include <set>

#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/utf.h"

MEMBERS(utilsManager, Component, instance, GetInstance, getSimpleMessage)

namespace {

constexpr int stump = 4;  // characters that are too few for a last line
constexpr size_t passes = 50;

bool mayNotBegin(char16_t ch) {
  constexpr std::u16string_view marks = u"！？，。《》）()：“‘、；+-·#￥”【】<>";
  return marks.find(ch) != marks.npos || utils::isNumber(Utf::from16({&ch, 1}));
}

// Where the character before a place begins. Tags belong to the character before them.
int previous(const std::u16string& text, int at) {
  while (at > 0) {
    const size_t tag = text.rfind(u'<', at - 1), end = text.find(u'>', tag);
    if (tag == text.npos || end == text.npos || int(end) < at - 1) break;
    at = int(tag);
  }
  const bool twoUnits = at > 1 && (text[at - 1] & 0xFC00) == 0xDC00;
  return at - (twoUnits ? 2 : 1);
}

// Brings the character before a place down to its line, unless nothing would stay above.
void breakEarlier(std::u16string& text, int at) {
  std::u16string moved = text;
  if (moved[at - 1] == u'\n') moved.erase(--at, 1);
  at = previous(moved, at);
  if (at < 1 || moved[at - 1] == u'\n') return;
  moved.insert(at, 1, u'\n');
  text = std::move(moved);
}

enum class Flaw { None, Beginning, Stump };

// Moves the first break that stands wrong.
Flaw correct(std::u16string& text, const std::vector<Text::Line>& lines) {
  const int length = int(text.size()), last = length - stump;
  for (size_t i = 1; i < lines.size(); ++i) {
    const int start = lines[i].first;
    if (start < 1 || start >= length) continue;
    const bool wrong = mayNotBegin(text[start]);
    if (i + 1 == lines.size() && start >= last) {
      const size_t ownBreak = text.find(u'\n', std::max(last - 1, 0));
      const bool stays = ownBreak != text.npos && (int(ownBreak) >= last || !mayNotBegin(text[last]));
      if (last < 2 || stays) return Flaw::None;
      breakEarlier(text, last);
      return wrong ? Flaw::Beginning : Flaw::Stump;
    }
    if (!wrong) continue;
    breakEarlier(text, start);
    return Flaw::Beginning;
  }
  return Flaw::None;
}

}  // namespace

utilsManager& utilsManager::GetInstance() {
  if (!instance) instance = Scene::findComponent<utilsManager>();
  if (!instance) instance = Scene::root().addChild("utilsManager").add<utilsManager>();
  return *instance;
}

Routine utilsManager::getSimpleMessage(Ref<Text> _component, std::string _text, bool isfrist) {
  HOTFIX_ROUTINE(this, _component, _text, isfrist);
  std::set<std::u16string> seen;
  std::u16string text = Utf::to16(_text);
  std::string best = _text;  // for texts that can't be put right: a stump is the lesser evil
  while (seen.size() < passes && seen.insert(text).second) {
    const std::string laid = Utf::from16(text);
    _component->setText(laid);
    co_await seconds(0.02f);
    if (!_component || _component->text() != laid) co_return;  // it has gone, or shows the next message
    const Flaw flaw = correct(text, _component->lines());
    if (flaw == Flaw::None) co_return;
    if (flaw == Flaw::Stump) best = laid;
  }
  _component->setText(best);
}
