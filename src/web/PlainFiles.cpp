#include "web/PlainFiles.h"

#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectionValidationManager.h"
#include "web/records/FileListings.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace {

std::shared_ptr<CADFile> RecordOf(const ScanDataXMLElement& entry) {
  auto file = std::make_shared<CADFile>();
  file->Id = entry.Id;
  file->Name = entry.Name;
  file->FileSize = entry.FileSize;
  file->Folder = entry.Folder;
  file->ModifiedDate = entry.ModifiedDate;
  return file;
}

}  // namespace

CADFiles FetchPlainFiles(const std::string& cachedListing, std::string_view type) {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  const FileCacheManager::FilePath listing = cache ? cache->FileInCache(cachedListing) : std::nullopt;
  if (!listing) return {};
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (client && !ConnectionValidationManager::Instance().IsWorkingOffline() &&
      !client->DownloadScanDataAsync(*listing, nullptr).Result())
    FileCacheManager::TellOfKeptCopy(*listing, fmt::format("The list of {} files", type));
  return ReadPlainFiles(*listing, type);
}

CADFiles ReadPlainFiles(const std::filesystem::path& listing, std::string_view type) {
  CADFiles files;
  try {
    if (!std::filesystem::exists(listing)) return {};
    for (const ScanDataXMLElement& entry : engine::ReadXmlFile<ScanDataXMLHandler>(listing).NonProcFile)
      if (entry.Type == type) files.push_back(RecordOf(entry));
  } catch (const std::exception& failure) {
    engine::Log::Warning("The list of {} files can't be read: {}", type, failure.what());
  }
  return files;
}

}  // namespace brindlow
