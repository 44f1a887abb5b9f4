#pragma once

#include <vector>

#include "experiences/animation/AnimationDefinition.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads animation packages, one definition from each. Never throws.
class LoadAnimationFile : public IExperienceFileLoader {
 public:
  static constexpr const char* kFailurePrefix = "Failed to process the animation data:\n";

  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override {
    return LoadFromZips({zipFile}, error);
  }
  bool LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) override;

  std::vector<AnimationDefinition> AnimationDefinitions;  // in the packages' order, up to the first that failed
};

}  // namespace brindlow
