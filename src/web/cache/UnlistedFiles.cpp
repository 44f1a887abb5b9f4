#include "web/cache/UnlistedFiles.h"

#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "shell/HasFileSize.h"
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
  engine::DateTime date;
  int64_t size;
  std::function<std::shared_ptr<CachedFile>(const fs::path&)> make;
};
using KnownFiles = std::unordered_multimap<std::string, KnownFile>;  // by their names in the folder

template <class Listing>
Listing ReadListing(const fs::path& file) {
  try {
    if (fs::exists(file)) return engine::ReadXmlFile<Listing>(file);
  } catch (const std::exception& error) {
    engine::Log::Warning("[Cache] {}", error.what());
  }
  return {};
}

// `prefix` stands before the name unless another record's file has it: then the record's own id does.
template <class Entry, class... Records>
void Add(KnownFiles& known, CachedFileType type, const std::string& prefix, const std::string& name,
         const std::shared_ptr<Records>&... records) {
  const auto& record = std::get<0>(std::tie(records...));
  const KnownFile file{type, record->Id, record->ModifiedDate, record->FileSize,
                       [=](const fs::path& path) { return std::make_shared<Entry>(path, records...); }};
  for (const std::string& first : std::set{prefix, record->Id.ToText()})
    known.emplace(CacheFileName(first + name), file);
}

void AddModel(KnownFiles& known, const std::shared_ptr<CADFile>& model) {
  const std::string id = model->Id.ToText();
  Add<ModelCachedFile>(known, CachedFileType::Model, id, "", model);
  for (const std::shared_ptr<Output>& output : model->Outputs)
    Add<OutputCachedFile>(known, CachedFileType::Output, output->Id.ToText(), "", output->MakeCADFile(model));
  for (const std::shared_ptr<Experience>& experience : model->Experiences)
    Add<ExperienceCachedFile>(known, CachedFileType::Experience, id, PackageName(*experience), experience, model);
}

KnownFiles FilesOfListings(const ServerCacheHandler& cache) {
  KnownFiles known;
  for (const std::shared_ptr<CADFile>& model : ReadListing<CADFiles>(cache.ModelsFile())) AddModel(known, model);
  for (const auto& guide : ReadListing<std::vector<std::shared_ptr<Guide>>>(cache.GuidesFile()))
    Add<GuideCachedFile>(known, CachedFileType::Guide, guide->Id.ToText(), "", guide);
  for (const auto& panorama : ReadListing<PanoramicPackageXMLHandler>(cache.PanoramasFile()).NonProcFile)
    Add<PanoramicCachedFile>(known, CachedFileType::Panoramic, "", panorama->Name + kPackageEnding, panorama);
  for (const auto& scan : ReadPlainFiles(cache.ScansFile(), AdditionalFileKinds::ExpNameScanData))
    Add<ScanCachedFile>(known, CachedFileType::Scan, "", scan->Name, scan);
  return known;
}

// Of several records with one name, the file belongs to the one whose date and size it has.
const KnownFile* FindOwner(const KnownFiles& known, const fs::path& file) {
  const auto [first, end] = known.equal_range(file.filename());
  if (first == end) return nullptr;
  if (std::next(first) == end) return &first->second;
  std::error_code missing;
  const auto date = engine::DateTime::FromFile(fs::last_write_time(file, missing));
  const auto owner = std::find_if(
      first, end, [&](const auto& item) { return item.second.date == date && HasFileSize(file, item.second.size); });
  return owner == end ? nullptr : &owner->second;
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
    const KnownFile* owner = FindOwner(known, file);
    if (owner && !cache.GetCachedStatus(owner->type, owner->id.ToText())) entries.push_back(owner->make(file));
  }
  return entries;
}

}  // namespace brindlow
