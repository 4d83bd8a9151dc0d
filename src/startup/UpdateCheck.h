#pragma once

#include "engine/figure.h"
#include "engine/text.h"
#include "startup/LoadPanelSliced.h"

// Leads from the logo to the login window: version, content, scripts, tables. A step that fails is told to
// the player and begins again when he confirms.
class UpdateCheck : public Component {
 public:
  inline static std::string tolvanUrl;  // where the channel offers new client packages

  void Init();
  void CheckUpdate();
  void CheckHotUpdate();
  void OnUpdateComplete();
  void LoadLoginPanel();
  void showProgress(float rate, int64_t downsize, int64_t totalsize);

  void started() override;
  static void members(Class&);

 private:
  using Step = void (UpdateCheck::*)();
  // What a step hands on: the next one, and what happens when it fails.
  auto then(Step next) {
    return mine([this, next] { (this->*next)(); });
  }
  auto orRetry(Step step, const char* what) {
    return mine([this, step, what](auto&&...) { retry(step, what); });
  }
  void retry(Step step, const char* what);

  void logoPlayed(std::string animation);
  void checkVersion();
  void versionChecked(int code, int operaCode);
  void offerPackage(bool required);
  Routine offerPackageAgain(bool required);
  void contentChecked(int64_t totalsize, int64_t basesize);
  void download();
  void updateOver();
  void loadTables();
  void tablesFailed();
  void showOwn(bool shown);

  Bound<LoadPanelSliced> loadPanel;
  Bound<Figure> gameLogo;
  Bound<Text> versionText;
  Bound<SceneObject> baseContent;  // holds the login window
};
