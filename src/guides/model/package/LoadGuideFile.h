#pragma once

#include <optional>

#include "guides/model/package/GuideXML.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads a guide package: a zip file with the entry "guide.xml".
class LoadGuideFile : public IExperienceFileLoader {
 public:
  const std::optional<brindlow::GuideXML>& GuideXML() const { return guideXML_; }  // none unless the last read worked
  std::optional<brindlow::GuideXML> TakeGuideXML() { return std::exchange(guideXML_, std::nullopt); }

  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  bool LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) override;  // never works

 private:
  std::optional<brindlow::GuideXML> guideXML_;
};

}  // namespace brindlow
