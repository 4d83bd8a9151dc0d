#pragma once

#include <map>

#include "engine/component.h"
#include "engine/scripts.h"

// Runs the scripts of the content. They come out of the signed catalogue only.
class XLuaManager : public Component {
 public:
  using Action = std::function<void()>;

  static Ref<XLuaManager> manager;
  static XLuaManager& Manager();

  // Loads the listed scripts and runs "main": once, however often the game starts in this run. After a
  // mistake in it the game goes on with what it has done so far, and the next start begins anew.
  Routine LuaEnvInit(Action callback, Action failed);

  void created() override;
  static void members(Class&);

 private:
  std::optional<std::string> MyLoader(const std::string& module) const;
  void beginAnew();

  std::optional<Scripts> luaEnv;
  std::map<std::string, std::shared_ptr<const std::string>> tAssetDic;  // module to text
};
