/*
 * Turns a panorama's package into a folder beside it and finds the point list inside. The archive
 * is unpacked under a temporary name first, and the old folder goes only after that has worked.
 */
#include "web/cache/PanoramaFolder.h"

#include <mutex>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Guid.h"
#include "engine/data/Text.h"
#include "engine/data/Zip.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace fs = std::filesystem;

namespace {

// Some archivers store a file's attributes beside it, as "._NAME".
bool IsPointList(const fs::directory_entry& file) {
  return file.is_regular_file() && engine::EqualIgnoringCase(file.path().extension().string(), ".csv") &&
         !file.path().filename().string().starts_with("._");
}

// Directory iterators promise no order, so the smallest path is sought: the same folder then gives
// the same list each time.
std::optional<fs::path> FindPointList(const fs::path& folder) {
  std::optional<fs::path> first;
  for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder))
    if (IsPointList(file) && (!first || file.path() < *first)) first = file.path();
  return first;
}

}  // namespace

fs::path PanoramaFolderOf(const fs::path& package) {
  const std::string file = package.filename();
  // "hall.2.exp" gives "hall.2". An empty name or "." would mean the package's own folder and ".."
  // the one above, which ExtractPanorama would then remove with all it holds. A name without a dot
  // would be the package itself.
  const std::string name = file.substr(0, file.rfind('.'));
  if (name.empty() || name == "." || name == ".." || name == file)
    throw engine::DataError(fmt::format("\"{}\" is no name for a panorama's package.", file));
  return package.parent_path() / name;
}

std::optional<fs::path> ExtractPanorama(const fs::path& package) {
  static std::mutex oneAtATime;  // the browser and the viewer may ask for the same package
  const std::lock_guard lock(oneAtATime);
  const fs::path folder = PanoramaFolderOf(package);
  const fs::path aside = package.parent_path() / (engine::Guid::New().ToText() + kPartFileEnding);
  try {
    engine::ZipReader(package).Extract(aside);
    if (fs::is_directory(folder)) fs::remove_all(folder);  // a cached file of that name stays, and fails the rename
    fs::rename(aside, folder);
  } catch (...) {
    // Clearing up must not throw, or its error would replace the one that is passed on.
    std::error_code ignored;
    fs::remove_all(aside, ignored);
    throw;
  }
  const std::optional<fs::path> list = FindPointList(folder);
  if (!list) engine::Log::Error("Unable to locate file matching pattern '*.csv' in folder: {}", folder.string());
  return list;
}

}  // namespace brindlow
