#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include <pugixml.hpp>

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

  // The names of the templates that stand as elements in a file.
  std::vector<std::string> UsedIn(pugi::xml_node file);
  const std::vector<std::string>& UsedBy(const Template& user);
  static size_t CountAssetFiles(const Template& user);  // the pictures, meshes and figures that its file names

  void Forget();  // all files are looked up and read again; handles stay good

  SceneObject& Holder();  // of what the templates are copied from

 private:
  std::filesystem::path folder_;  // that templates_ was filled from
  Templates templates_;
  std::map<std::string, std::vector<std::string>> uses_;  // by the user's name, once somebody has asked
  Issues doubleNames_;
  Ref<SceneObject> holder_;  // destroyed with its world
};

}  // namespace engine
