/*
 * Downloads a listing of plain files into the cache and turns its entries of one type into
 * records. FetchPlainListing does the download, ReadPlainFiles the parsing, and FetchPlainFiles
 * runs one after the other on the same cached path. A failed download doesn't stop the reading, so
 * an older listing can still serve.
 */
#include "web/PlainFiles.h"

#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/IsPlatformEnabled.h"
#include "web/records/FileListings.h"

namespace brindlow {

namespace {

// Fills only what a listing entry tells. The other members of the record keep their defaults.
std::shared_ptr<CADFile> RecordOf(const ScanDataXMLElement& entry) {
  auto file = std::make_shared<CADFile>();
  file->Id = entry.Id;
  file->Name = entry.Name;
  file->FileSize = entry.FileSize;
  file->Folder = entry.Folder;
  file->ModifiedDate = entry.ModifiedDate;
  return file;
}

// None without a file cache, which the callers treat as no listing.
FileCacheManager::FilePath PlaceOf(const std::string& cachedListing) {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  return cache ? cache->FileInCache(cachedListing) : std::nullopt;
}

}  // namespace

bool FetchPlainListing(const std::string& cachedListing) {
  const FileCacheManager::FilePath listing = PlaceOf(cachedListing);
  if (!listing || !IsPlatformEnabled()) return false;
  // Waits for the download, so the calling thread is held up until it ends.
  const Arrival arrival = WebClientManager::Instance()->DownloadScanDataAsync(*listing, nullptr).Result();
  const char* name = cachedListing == kScanListing ? "The list of point clouds" : "The list of pictures and videos";
  if (!arrival) FileCacheManager::TellOfKeptCopy(*listing, name, arrival);
  return arrival;
}

CADFiles FetchPlainFiles(const std::string& cachedListing, std::string_view type) {
  // The result is left unused on purpose: false may still mean that a usable older listing is
  // there.
  FetchPlainListing(cachedListing);
  const FileCacheManager::FilePath listing = PlaceOf(cachedListing);
  return listing ? ReadPlainFiles(*listing, type) : CADFiles();
}

CADFiles ReadPlainFiles(const std::filesystem::path& listing, std::string_view type) {
  CADFiles files;
  try {
    // Inside the try block, as this check can throw as well.
    if (!std::filesystem::exists(listing)) return {};
    for (const ScanDataXMLElement& entry : engine::ReadXmlFile<ScanDataXMLHandler>(listing).NonProcFile)
      if (entry.Type == type) files.push_back(RecordOf(entry));
  } catch (const std::exception& failure) {
    engine::Log::Warning("The list of {} files can't be read: {}", type, failure.what());
  }
  return files;
}

}  // namespace brindlow
