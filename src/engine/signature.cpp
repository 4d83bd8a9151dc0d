#include "engine/signature.h"

#include <algorithm>
#include <cctype>
#include <cstdint>
#include <vector>

namespace {

bool inWord(char c) {
  return std::isalnum(uint8_t(c)) || c == '_';
}

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
  for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
    text.replace(at, from.size(), to);
}

// Walks back from `end` to behind the first of these characters that stands outside of all brackets.
size_t behind(std::string_view stops, std::string_view text, size_t end) {
  int depth = 0;
  for (; end > 0; --end) {
    const char c = text[end - 1];
    if (c == ')' || c == '>' || c == '}') ++depth;
    if (c == '(' || c == '<' || c == '{') --depth;
    if (depth == 0 && stops.find(c) != stops.npos) break;
  }
  return end;
}

// "short unsigned int" and "unsigned short" are one type, and so are "const int" and "int".
std::string plainWords(std::vector<std::string> words) {
  std::erase(words, "const");
  if (words.size() > 1) std::erase(words, "int");
  std::sort(words.begin(), words.end());
  std::string joined;
  for (const std::string& word : words) joined += joined.empty() ? word : " " + word;
  return joined;
}

}  // namespace

std::string dotted(std::string_view written) {
  std::string name(written);
  for (const char* hidden : {"{anonymous}::", "(anonymous namespace)::"}) replaceAll(name, hidden, "");
  replaceAll(name, "::", ".");
  return name;
}

Signature::Signature(std::string_view written) {
  const size_t close = written.rfind(')');
  const size_t inside = behind("(", written, close + 1);
  parameters = plainParameters(written.substr(inside, close - inside));
  const size_t first = behind(" *&", written, inside - 1);
  name = dotted(written.substr(first, inside - 1 - first));
}

std::string Signature::plainParameters(std::string_view written) {
  std::string plain;
  std::vector<std::string> words;
  auto flush = [&] {
    plain += plainWords(std::move(words));
    words.clear();
  };
  for (size_t i = 0; i < written.size();) {
    const size_t end = std::find_if_not(written.begin() + i, written.end(), inWord) - written.begin();
    if (end > i) {
      words.emplace_back(written.substr(i, end - i));
      i = end;
    } else if (written.substr(i).starts_with("::")) {
      if (!words.empty()) words.pop_back();  // only the last part of a name counts
      i += 2;
    } else {
      if (written[i] != ' ') flush();
      if (written[i] != ' ' && written[i] != '&') plain += written[i];
      ++i;
    }
  }
  flush();
  for (const char* hidden : {"{anonymous}", "(anonymous namespace)"}) replaceAll(plain, hidden, "");
  replaceAll(plain, "basic_string<char>", "string");
  replaceAll(plain, "Shared<", "shared_ptr<");
  return plain;
}

// "std::string typeName() [with T = Tarn::UserData; ...]", or the like
std::string typeIn(std::string_view written) {
  written.remove_prefix(written.rfind("T = ") + 4);
  return dotted(written.substr(0, written.find_first_of(";]")));
}

std::string shortName(const std::string& type) {
  return type.substr(type.find_last_of(". ") + 1);
}
