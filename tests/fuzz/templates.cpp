// A damaged template ends in a list of mistakes, and what could be made of it can be copied and measured.
#include "engine/log.h"
#include "engine/template.h"
#include "samples.h"

namespace {

const std::string sample = R"(<panel script="nameEdit" size="860 420" anchor="left top">
  <text y="150" size="40" text="name" color="#CC2A19" outline="#fff"/>
  <input field="nameText" size="560 80" change="onEditChange"/>
  <row spacing="4" align="Left"><image sprite="UI/Common/board" fill="Radial"/><toggle text="a"/></row>
  <button x="340" click="changeName"/><button name="close" click="onClose"/>
  <EffectsManager Plan="/" btnClose="close"><Turnin startScale="0.6 0.6 1" curve="0 0 0.7 1.1 1 1"/></EffectsManager>
</panel>)";

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t most, unsigned) {
  return harm(sample, data, size, most);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  Log::print(false);
  std::vector<std::string> problems;
  const auto made = readTemplate("fuzzed", {reinterpret_cast<const char*>(data), size}, problems);
  if (made) copyOutside(*made)->worldRect();
  return 0;
}
