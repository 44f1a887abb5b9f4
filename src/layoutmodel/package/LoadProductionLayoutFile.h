#pragma once

#include "layoutmodel/package/LayoutPackage.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads the package of a layout or design review, for one load. A damaged entry, also an optional one, fails the
// whole: a later save would otherwise drop it.
class LoadProductionLayoutFile : public IExperienceFileLoader, public LayoutPackage {
 public:
  LoadProductionLayoutFile();  // for the kind of the current experience; main thread
  explicit LoadProductionLayoutFile(bool isDesignReview) : isDesignReview_(isDesignReview) {}

  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  bool LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) override;

 private:
  void ReadEntries(const std::filesystem::path& zipFile, std::string& error);

  bool isDesignReview_;
};

}  // namespace brindlow
