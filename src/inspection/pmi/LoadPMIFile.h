#pragma once

#include "inspection/pmi/PMIDefinition.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads the "pmi.xml" of experience packages.
class LoadPMIFile : public IExperienceFileLoader {
 public:
  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  // Stops at the first package that fails; those before it stay in PMIDefinitions.
  bool LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) override;

  const std::shared_ptr<brindlow::PMIDefinition>& PMIDefinition() const { return definition_; }
  const std::vector<std::shared_ptr<brindlow::PMIDefinition>>& PMIDefinitions() const { return definitions_; }

 private:
  std::shared_ptr<brindlow::PMIDefinition> definition_;
  std::vector<std::shared_ptr<brindlow::PMIDefinition>> definitions_;
};

}  // namespace brindlow
