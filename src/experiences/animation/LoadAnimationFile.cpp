/*
 * Reads and decodes animation.xml from each package in turn; the first failure ends the loop and
 * becomes the error text.
 */
#include "experiences/animation/LoadAnimationFile.h"

#include "shell/ZipUtilities.h"

namespace brindlow {

bool LoadAnimationFile::LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) {
  constexpr const char* kEntry = "animation.xml";
  error.clear();
  AnimationDefinitions.clear();
  try {
    for (const std::filesystem::path& zipFile : zipFiles) {
      const std::optional<engine::Bytes> entry = ZipUtilities::GetZipFile(zipFile, kEntry);
      if (!entry) throw engine::DataError("The package holds no animation.xml.");
      auto definition = engine::ReadXml<AnimationDefinition>(*entry, {.source = kEntry});
      definition.Decode();
      AnimationDefinitions.push_back(std::move(definition));
    }
  } catch (const std::exception& failure) {
    // The prefix keeps the error from being empty, which the return value relies on. No packages
    // at all counts as success.
    error = std::string(kFailurePrefix) + failure.what();
  }
  return error.empty();
}

}  // namespace brindlow
