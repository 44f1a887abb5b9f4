#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/World.h"
#include "engine/scene/Template.h"

namespace engine {

// All templates, by the names of their files. Main thread.
class TemplateStore {
 public:
  using Templates = std::map<std::string, std::shared_ptr<Template>, std::less<>>;

  static TemplateStore& Get();

  const Templates& All();
  std::shared_ptr<Template> Find(std::string_view name);  // none when there is no such file
  const Issues& DoubleNames() const { return doubleNames_; }

  void Forget();  // all files are looked up and read again; handles stay good

  SceneObject& Holder();  // of what the templates are copied from

 private:
  std::filesystem::path folder_;  // that templates_ was filled from
  Templates templates_;
  Issues doubleNames_;
  Ref<SceneObject> holder_;  // goes with its world
};

}  // namespace engine
