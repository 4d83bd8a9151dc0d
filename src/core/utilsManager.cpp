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

constexpr int stump = 4;    // characters that are too few for a last line
constexpr int passes = 50;  // after so many corrections the text stays as it is

bool mayNotBegin(char16_t ch) {
  constexpr std::u16string_view marks = u"！？，。《》）()：“‘、；+-·#￥”【】<>";
  return marks.find(ch) != marks.npos || utils::isNumber(Utf::from16({&ch, 1}));
}

// Breaks the line before a character; a line break there moves one character forward.
bool breakBefore(std::u16string& text, int at) {
  if (at > 0 && text[at] == u'\n') text.erase(at--, 1);
  if (at < 1) return false;
  text.insert(at, 1, u'\n');
  return true;
}

// Moves the first break that stands wrong; false when all are right.
bool correct(std::u16string& text, const std::vector<Text::Line>& lines) {
  const int length = int(text.size());
  for (size_t i = 1; i < lines.size(); ++i) {
    const int start = lines[i].first;
    if (start < 0 || start >= length) continue;
    if (i + 1 == lines.size() && length - start <= stump) return breakBefore(text, length - stump - 1);
    if (mayNotBegin(text[start])) return breakBefore(text, start - 1);
  }
  return false;
}

}  // namespace

utilsManager& utilsManager::GetInstance() {
  if (!instance) instance = Scene::findComponent<utilsManager>();
  if (!instance) instance = Scene::root().addChild("utilsManager").add<utilsManager>();
  return *instance;
}

Routine utilsManager::getSimpleMessage(Ref<Text> _component, std::string _text, bool isfrist) {
  HOTFIX_ROUTINE(this, _component, _text, isfrist);
  std::set<std::u16string> seen;  // a text that comes back would go round for ever
  std::u16string text = Utf::to16(_text);
  for (int pass = 0; pass < passes && seen.insert(text).second; ++pass) {
    _component->setText(Utf::from16(text));
    co_await seconds(0.02f);
    if (!_component || !correct(text, _component->lines())) co_return;
  }
}
