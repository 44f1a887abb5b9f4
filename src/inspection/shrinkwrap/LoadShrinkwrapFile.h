/*
 * Turns one entry of a package into a shared definition and keeps it for the caller. A read that
 * yields nothing leaves the definition null, even if an earlier one had succeeded.
 */
#pragma once

#include "inspection/ReadPackageEntry.h"
#include "inspection/shrinkwrap/ShrinkwrapDefinition.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads the "shrinkwrap.xml" of an experience package.
class LoadShrinkwrapFile : public IExperienceFileLoader {
 public:
  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override {
    definition_ = ReadPackageEntry<brindlow::ShrinkwrapDefinition>(zipFile, "shrinkwrap.xml", error);
    return definition_ != nullptr;
  }
  // Several packages at once are refused with an empty error, and the definition stays as it was.
  bool LoadFromZips(const std::vector<std::filesystem::path>&, std::string& error) override {
    error.clear();
    return false;
  }

  const std::shared_ptr<brindlow::ShrinkwrapDefinition>& ShrinkwrapDefinition() const { return definition_; }

 private:
  std::shared_ptr<brindlow::ShrinkwrapDefinition> definition_;
};

}  // namespace brindlow
