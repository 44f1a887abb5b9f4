#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// A node of a model, and the model file in the same package that shows it in detail.
struct UngroupObject {
  RECORD(UngroupObject);
  std::string Name;
  std::string File;
};

struct UngroupDefinition {
  RECORD(UngroupDefinition, "AlternateGeometry");
  std::vector<UngroupObject> UngroupObjects;
};

// Reads the definition of an "ungroup" experience.
class LoadUngroupFile : public IExperienceFileLoader {
 public:
  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  bool LoadFromZips(const std::vector<std::filesystem::path>&, std::string&) override { return false; }

  std::optional<brindlow::UngroupDefinition> UngroupDefinition;  // none after a failure
};

}  // namespace brindlow
