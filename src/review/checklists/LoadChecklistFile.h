#pragma once

#include "review/checklists/Checklist.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads a checklist from the package of a template or of a saved instance. What it reads is not initialised yet.
class LoadChecklistFile : public IExperienceFileLoader {
 public:
  static constexpr const char* kTemplateEntry = "ChecklistTemplate.xml";
  static constexpr const char* kInstanceEntry = "Checklist.xml";

  bool IsInstanceLoad = false;
  std::shared_ptr<Checklist> ChecklistDefinition;  // none after a failure

  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  bool LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) override;  // always fails
};

}  // namespace brindlow
