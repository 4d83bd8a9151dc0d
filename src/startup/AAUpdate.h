#pragma once

#include "engine/component.h"
#include "engine/http.h"

// Asks whether this client is still current, and brings its content up to date.
class AAUpdate : public Component {
 public:
  // Both are CODETYPE and OPERATETYPE by number.
  using Result = std::function<void(int code, int operateCode)>;
  using Sizes = std::function<void(int64_t totalsize, int64_t basesize)>;  // bytes
  using Progress = std::function<void(float rate, int64_t downsize, int64_t totalsize)>;
  using Failure = std::function<void(int status, std::string name)>;

  static Ref<AAUpdate> instance;
  static AAUpdate& main();

  void CheckUpdate(int versionCode, std::string channel, std::string appId, Result callback);
  Routine PostRequest(std::string url, std::string postData, HttpHeaders header,
                      std::function<void(const std::string* reply)> callback);

  // Of what the newest catalogue names and this device lacks.
  Routine toCheckHotUpdate(Sizes callback, Failure onError);
  void StartDownload(Progress progress, std::function<void()> onComplete, Failure onError, bool autoRetry);
  Routine Download(std::vector<std::string> keys, Progress progress, std::function<void()> onComplete,
                   Failure onError, bool autoRetry);

  static std::string InternalIdTransformFunc(const std::string& location);

  void created() override;
  static void members(Class&);

 private:
  std::vector<std::string> _updateKeys;  // everything that the last update of the catalogue has named
};
