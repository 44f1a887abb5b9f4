/*
 * Pulls the guide document out of a zip package and parses it into a value held here until it is
 * taken or the next read begins.
 */
#include "guides/model/package/LoadGuideFile.h"

#include "engine/core/Log.h"
#include "shell/CheckPackageExists.h"
#include "shell/ZipUtilities.h"

namespace brindlow {

using engine::Log;

bool LoadGuideFile::LoadFromZip(const std::filesystem::path& zipFile, std::string& error) {
  error.clear();
  // Dropped before anything can fail, so that a failed read doesn't leave the previous guide to be
  // mistaken for this one.
  guideXML_.reset();
  if (!CheckPackageExists(zipFile, error)) return false;
  try {
    if (const std::optional<engine::Bytes> document = ZipUtilities::GetZipFile(zipFile, GuideXML::kEntryName)) {
      guideXML_ = engine::ReadXml<brindlow::GuideXML>(engine::AsText(*document), {.source = GuideXML::kEntryName});
    } else {
      error = "The experience definition data could not be found!";
      Log::Warning("Failed to find guides.xml in {}", zipFile.string());
    }
  } catch (const std::exception& failure) {
    Log::Failure("Reading a guide package");
    error = std::string("Failed to process the Guide data:\n") + failure.what();
  }
  return guideXML_.has_value();
}

bool LoadGuideFile::LoadFromZips(const std::vector<std::filesystem::path>&, std::string& error) {
  error.clear();
  return false;
}

}  // namespace brindlow
