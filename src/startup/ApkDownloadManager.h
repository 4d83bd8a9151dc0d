#pragma once

#include "engine/image.h"
#include "engine/text.h"

// Downloads a new client package and hands it to the phone's installer.
class ApkDownloadManager : public Component {
 public:
  static Ref<ApkDownloadManager> instance;
  static Ref<ApkDownloadManager> getInstance();

  // Tells the progress in percent.
  void startDownLoad(std::string url, std::function<void(float percent)> progress);
  void startDownLoad(std::string url);  // and shows it on the own panel
  static bool installApk(std::string apkPath);

  void started() override;
  static void members(Class&);

 private:
  Routine downLoadFromServer(std::string url, std::function<void(float)> progress);
  void showPercent(float percent);

  static constexpr float length = 1190;  // of the full bar
  Bound<SceneObject> loadnode;
  Bound<Image> loadprogress;
  Bound<Text> loadtipprogress;
};
