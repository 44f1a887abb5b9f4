/*
 * Takes one XML entry out of a zip and parses it into shared, read-only data. The caller learns
 * the outcome from the result, and the reason for a failure from `error`.
 */
#include "experiences/snapshots/LoadSnapshotSequenceFile.h"

#include "engine/core/Log.h"
#include "shell/CheckPackageExists.h"
#include "shell/ZipUtilities.h"

namespace brindlow {

using engine::Log;

bool LoadSnapshotSequenceFile::LoadFromZip(const std::filesystem::path& zipFile, std::string& error) {
  constexpr const char* kEntry = "snapshots.xml";
  error.clear();
  // Dropped before anything can fail, so that a failed read doesn't leave the data of an earlier
  // package.
  snapshots_ = nullptr;
  if (!CheckPackageExists(zipFile, error)) return false;
  try {
    if (const std::optional<engine::Bytes> entry = ZipUtilities::GetZipFile(zipFile, kEntry)) {
      snapshots_ = std::make_shared<SnapshotData>(engine::ReadXml<SnapshotData>(*entry, {.source = kEntry}));
    } else {
      error = "The experience definition data could not be found!";
      Log::Warning("Failed to find snapshots.xml in {}", zipFile.string());
    }
  } catch (const std::exception& failure) {
    // A failure in unzipping or in parsing ends here as text, and snapshots_ stays null.
    error = std::string("Failed to process the Snapshots data:\n") + failure.what();
    Log::Error("{}", error);
  }
  return snapshots_ != nullptr;
}

bool LoadSnapshotSequenceFile::LoadFromZips(const std::vector<std::filesystem::path>&, std::string& error) {
  error.clear();
  return false;
}

}  // namespace brindlow
