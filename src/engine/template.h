#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"

// Makes the objects that an XML template or scene describes; content/README.md tells the format. Mistakes are
// added to `problems` with file and line, and everything else is made. None for what is no XML at all.
std::unique_ptr<SceneObject> readTemplate(const std::string& file, std::string_view xml,
                                          std::vector<std::string>& problems);

// The address of a template, which may be written short: "UI/Common/close" for
// "Prefab/UI/Common/close.prefab".
std::string templateAddress(const std::string& written);
// A copy of it, outside every scene. None when there is no such template, or when it can't be read.
std::unique_ptr<SceneObject> copyOfTemplate(const std::string& written);

// While it exists, the mistakes in loaded templates go to `handler` instead of the log.
class TemplateReports {
 public:
  using Handler = std::function<void(const std::string& problem)>;
  explicit TemplateReports(Handler handler);
  ~TemplateReports();
};
