/*
 * Loads the Lua scripts named in a list and runs their main module. LuaEnvInit() fills tAssetDic,
 * has each text checked, and only then runs "main"; its require calls reach MyLoader(), which
 * looks in that map. checkScripts() does the same with a map and an environment of its own, and
 * returns the problems as texts. Both share the helpers for names and lookup, so a module is found
 * under the same name in either.
 */
#include "startup/XLuaManager.h"

#include <iostream>

#include "core/OrlDebug.h"
#include "core/parse.h"
#include "engine/assets.h"
#include "engine/pack/pack.h"
#include "engine/scene.h"

MEMBERS(XLuaManager, Component)

Ref<XLuaManager> XLuaManager::manager;

namespace {

constexpr const char* scriptNames = "Assets/HotConfig/XLuaNames.txt";

// The addresses between the commas.
std::vector<std::string> entriesOf(const std::string& list) {
  std::vector<std::string> entries = split(trimmed(list), ',');
  // Doubled or trailing commas leave empty entries, which would otherwise be loaded as scripts
  // without an address.
  std::erase(entries, "");
  return entries;
}

std::string moduleOf(std::string entry) {
  constexpr std::string_view ending = ".txt";
  // Removes the ending wherever it occurs: "main.lua.txt" becomes "main.lua", the name that
  // require must then use.
  for (size_t at; (at = entry.find(ending)) != entry.npos;) entry.erase(at, ending.size());
  return entry;
}

constexpr const char* begin = "require 'main'";

using Modules = std::map<std::string, std::shared_ptr<const std::string>>;
std::optional<std::string> textOf(const Modules& modules, const std::string& name) {
  const auto found = modules.find(name);
  return found == modules.end() ? std::nullopt : std::optional(*found->second);
}

// Nobody would get past a script that can't be read, or that fails as soon as it runs.
std::vector<std::string> checkScripts() {
  std::vector<std::string> problems;
  const auto list = Assets::load<std::string>(scriptNames);
  if (!list) return {str(scriptNames, " is missing, which names the scripts")};
  Modules modules;
  // The try stands inside the loop, so one bad script doesn't hide the problems of those after it.
  for (const std::string& entry : entriesOf(*list)) try {
      const auto script = Assets::load<std::string>(entry);
      if (!script) throw std::runtime_error(str(scriptNames, ": there is no ", entry));
      Scripts().check(*script, entry);
      modules[moduleOf(entry)] = script;
    } catch (const std::exception& problem) {
      problems.push_back(problem.what());
    }
  // Running main with scripts missing would only add errors that follow from those already found.
  if (!problems.empty()) return problems;
  Scripts scripts;
  const auto warnings = Log::subscribe(Log::On::WritingThread, [](const LogEntry& entry) {
    if (entry.type == LogType::Warning) std::cerr << entry.text << "\n";
  });
  scripts.addLoader([&](const std::string& module) { return textOf(modules, module); });
  try {
    scripts.run(begin, "chunk");
  } catch (const std::exception& problem) {
    problems.push_back(problem.what());
  }
  return problems;
}
const bool filed = packChecks(&checkScripts);

}  // namespace

XLuaManager& XLuaManager::Manager() {
  // The new component enters itself in manager through created(); the return below relies on that.
  if (!manager) Scene::keptRoot().addChild("XLuaManager").add<XLuaManager>();
  return *manager;
}

void XLuaManager::created() {
  manager = this;
  beginAnew();
}

void XLuaManager::beginAnew() {
  // The loader reads tAssetDic at the time of each require, so the environment can be made before
  // any script is loaded.
  luaEnv.emplace().addLoader([this](const std::string& module) { return MyLoader(module); });
}

Routine XLuaManager::LuaEnvInit(Action callback, Action failed) {
  // Emptied first, so a repeated start keeps no module that the newer list no longer names.
  tAssetDic.clear();
  const auto list = co_await Assets::loadLater<std::string>(scriptNames);
  if (!list) co_return failed();
  for (const std::string& entry : entriesOf(*list)) {
    const auto script = co_await Assets::loadLater<std::string>(entry);
    if (!script) co_return failed();
    tAssetDic[moduleOf(entry)] = script;
  }
  try {
    Scripts reader;  // those that run may have taken all memory
    for (const auto& [module, text] : tAssetDic) reader.check(*text, module);
  } catch (const std::exception& problem) {
    OrlDebug::LogException(problem);
    co_return failed();
  }
  if (luaEnv->hasFailed()) beginAnew();  // else what had been done by then would be done twice
  // callback() follows once main has been run; failed() is kept for scripts that are missing or
  // don't pass the check.
  guarded([this] { luaEnv->run(begin, "chunk"); });
  callback();
}

std::optional<std::string> XLuaManager::MyLoader(const std::string& module) const {
  return textOf(tAssetDic, module);
}
