#include "web/cache/UnlistedFiles.h"

#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "web/cache/CacheFileName.h"
#include "web/cache/ServerCacheHandler.h"
#include "web/PlainFiles.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/records/FileListings.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace fs = std::filesystem;

namespace {

// A file that a listing names, and how its entry is made.
struct KnownFile {
  CachedFileType type;
  engine::Guid id;
  std::function<std::shared_ptr<CachedFile>(const fs::path&)> make;
};
using KnownFiles = std::unordered_map<std::string, KnownFile>;  // by their names in the folder

template <class Listing>
Listing ReadListing(const fs::path& file) {
  try {
    if (fs::exists(file)) return engine::ReadXmlFile<Listing>(file);
  } catch (const std::exception& error) {
    engine::Log::Warning("[Cache] {}", error.what());
  }
  return {};
}

void AddModel(KnownFiles& known, const std::shared_ptr<CADFile>& model) {
  known[model->Id.ToText()] = {CachedFileType::Model, model->Id,
                               [=](const fs::path& file) { return std::make_shared<ModelCachedFile>(file, model); }};
  for (const std::shared_ptr<Output>& output : model->Outputs)
    known[output->Id.ToText()] = {CachedFileType::Output, output->Id, [=](const fs::path& file) {
                                    return std::make_shared<OutputCachedFile>(file, output->MakeCADFile(model));
                                  }};
  for (const std::shared_ptr<Experience>& experience : model->Experiences) {
    const KnownFile package{CachedFileType::Experience, experience->Id, [=](const fs::path& file) {
                              return std::make_shared<ExperienceCachedFile>(file, experience, model);
                            }};
    for (const engine::Guid id : {model->Id, experience->Id})
      known[CacheFileName(id.ToText() + PackageName(*experience))] = package;
  }
}

KnownFiles FilesOfListings(const ServerCacheHandler& cache) {
  KnownFiles known;
  for (const std::shared_ptr<CADFile>& model : ReadListing<CADFiles>(cache.ModelsFile())) AddModel(known, model);
  for (const auto& guide : ReadListing<std::vector<std::shared_ptr<Guide>>>(cache.GuidesFile()))
    known[guide->Id.ToText()] = {CachedFileType::Guide, guide->Id,
                                 [=](const fs::path& file) { return std::make_shared<GuideCachedFile>(file, guide); }};
  for (const auto& panorama : ReadListing<PanoramicPackageXMLHandler>(cache.PanoramasFile()).NonProcFile)
    known[CacheFileName(panorama->Name + kPackageEnding)] = {
        CachedFileType::Panoramic, panorama->Id,
        [=](const fs::path& file) { return std::make_shared<PanoramicCachedFile>(file, panorama); }};
  for (const auto& scan : ReadPlainFiles(cache.ScansFile(), AdditionalFileKinds::ExpNameScanData))
    known[CacheFileName(scan->Name)] = {CachedFileType::Scan, scan->Id, [=](const fs::path& file) {
                                          return std::make_shared<ScanCachedFile>(file, scan);
                                        }};
  return known;
}

bool IsListing(const std::string& name) {
  return name.ends_with(".dat") || name.ends_with(kPartFileEnding);
}

}  // namespace

std::vector<std::shared_ptr<CachedFile>> FindUnlistedFiles(const ServerCacheHandler& cache) {
  std::set<fs::path> unlisted;
  std::error_code ignored;
  for (const fs::directory_entry& item : fs::directory_iterator(cache.CachePath(), ignored))
    if (item.is_regular_file(ignored) && !IsListing(item.path().filename())) unlisted.insert(item.path());
  for (const std::shared_ptr<CachedFile>& file : cache.ListedFiles()) unlisted.erase(file->FilePath);
  if (unlisted.empty()) return {};

  std::vector<std::shared_ptr<CachedFile>> entries;
  const KnownFiles known = FilesOfListings(cache);
  for (const fs::path& file : unlisted) {
    const auto found = known.find(file.filename());
    if (found == known.end() || cache.GetCachedStatus(found->second.type, found->second.id.ToText())) continue;
    entries.push_back(found->second.make(file));
  }
  return entries;
}

}  // namespace brindlow
