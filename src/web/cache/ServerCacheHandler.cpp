/*
 * Keeps the list of files cached for one server, in memory and as an XML file beside them. Open
 * reads and indexes the stored list, drops entries whose files are gone and starts a job for files
 * that aren't listed. Later changes are counted and stored by a delayed Flush, which first merges
 * what another program has written. The list, its index by type and id and the owners by path
 * change together under mutex_. Where both locks are needed, storeMutex_ is taken first. Listed
 * entries are replaced, not altered, as other threads may hold them.
 */
#include "web/cache/ServerCacheHandler.h"

#include <arpa/inet.h>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/FolderLock.h"
#include "engine/data/Xml.h"
#include "shell/MainThreadInvoker.h"
#include "web/cache/CacheFileName.h"
#include "web/cache/IsUpToDate.h"
#include "web/cache/UnlistedFiles.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace fs = std::filesystem;
using engine::Log;

FIELDS(ServerCachedFileListing, FIELD(ServerID), FIELD(KnownAliases).Items("Alias").WriteEmpty(),
       FIELD(CachedFiles).Elem("ArrayOfCachedFiles").Items("CachedFile").WriteEmpty())

namespace {

constexpr const char* kBookkeeping = "cachedUnderstanding.dat";
constexpr const char* kUnreadable = "cachedUnderstanding.dat.unreadable";
constexpr const char* kModels = "models.dat";
constexpr const char* kPreferences = "preferences.dat";
constexpr const char* kChecksum = "modelsCheck.dat";
constexpr std::chrono::milliseconds kStoreDelay{100};  // so that a burst of changes is stored once

// inet_pton only parses the text and asks no name server, so a host name fails both tests at once.
// An in6_addr has room for an address of either family.
bool IsAddress(const std::string& alias) {
  in6_addr address;
  return inet_pton(AF_INET, alias.c_str(), &address) == 1 || inet_pton(AF_INET6, alias.c_str(), &address) == 1;
}

template <class List, class Value>
bool Holds(const List& list, const Value& value) {
  return std::find(list.begin(), list.end(), value) != list.end();
}

// A record that lacks what every use of the entry relies on, as in a file written elsewhere.
bool HasRecord(const CachedFile& file) {
  if (const auto* entry = dynamic_cast<const ModelCachedFile*>(&file)) return entry->CADFile != nullptr;
  // A guide's entry is an ExperienceCachedFile too, so it has to be recognised before that test:
  // there it would pass without the GuideFile that GetCachedGuides dereferences.
  if (const auto* entry = dynamic_cast<const GuideCachedFile*>(&file)) return entry->GuideFile && entry->Experience;
  if (const auto* entry = dynamic_cast<const PanoramicCachedFile*>(&file))
    return entry->PanoramicFile && entry->Experience;
  if (const auto* entry = dynamic_cast<const ExperienceCachedFile*>(&file)) return entry->Experience != nullptr;
  if (const auto* entry = dynamic_cast<const ScanCachedFile*>(&file)) return entry->ScanFile != nullptr;
  return true;
}

// The platform's record may be from before the last save.
std::shared_ptr<Experience> RecordOfCopy(const ExperienceCachedFile& kept) {
  auto record = std::make_shared<Experience>(*kept.Experience);
  record->ModifiedDate = kept.DateCreated.ToUtc();
  return record;
}

// Files that a program which was killed had begun: of transfers, and of lists that were being stored. Younger ones
// may belong to another program that is running.
void RemoveLeftovers(const fs::path& folder) {
  const fs::file_time_type yesterday = fs::file_time_type::clock::now() - std::chrono::hours(24);
  std::error_code ignored;
  for (const fs::directory_entry& item : fs::directory_iterator(folder, ignored)) {
    const fs::path name = item.path().filename();
    // A transfer is a guid with the part ending, as RefreshListing names its downloads.
    const bool isTransfer = name.extension() == kPartFileEnding && engine::Guid::Parse(name.stem().string());
    // The stem lacks only the last ending: "cachedUnderstanding.dat.x" has the bookkeeping's name
    // as its stem and is a leftover, while "cachedUnderstanding.dat" itself has the stem
    // "cachedUnderstanding" and stays. The list that was set aside as unreadable would match too,
    // hence the exception.
    const bool isList = (name.stem() == kBookkeeping || name.stem() == kChecksum) && name != kUnreadable;
    if ((isTransfer || isList) && item.last_write_time(ignored) < yesterday) fs::remove_all(item, ignored);
  }
}

}  // namespace

ServerCacheHandler::ServerCacheHandler(fs::path cacheFolder, fs::path persistentFolder)
    : cacheFolder_(std::move(cacheFolder)), persistentFolder_(std::move(persistentFolder)) {}

// A delayed store holds only a weak reference and finds nothing once the handler is gone, so
// changes from the last moments are written here.
ServerCacheHandler::~ServerCacheHandler() {
  Flush();
}

std::shared_ptr<ServerCacheHandler> ServerCacheHandler::Open(const fs::path& cacheFolder,
                                                             const fs::path& persistentFolder, engine::Guid serverID) {
  // Reading is kept out of the constructor because it needs weak_from_this, which is empty until a
  // shared_ptr owns the object.
  std::shared_ptr<ServerCacheHandler> handler(new ServerCacheHandler(cacheFolder, persistentFolder));
  handler->Read(serverID);
  return handler;
}

bool ServerCacheHandler::IsServerCache(const fs::path& folder) {
  std::error_code ignored;
  const auto has = [&](const char* name) { return fs::is_regular_file(folder / name, ignored); };
  // A folder that has lost its bookkeeping gets it back from the listings.
  return has(kBookkeeping) || (has(kModels) && engine::Guid::Parse(folder.filename().string()));
}

void ServerCacheHandler::Read(engine::Guid serverID) {
  fs::create_directories(cacheFolder_);
  fs::create_directories(persistentFolder_);
  RemoveLeftovers(cacheFolder_);
  const fs::path file = cacheFolder_ / kBookkeeping;
  const bool isNew = !fs::exists(file);
  if (!isNew) {
    std::error_code ignored;
    // The date is taken before the content. If another program stores in between, the date no
    // longer matches at the next Flush and its list is merged; taken afterwards, that change would
    // go unnoticed and be overwritten.
    storedAt_ = fs::last_write_time(file, ignored);
    listing_ = ReadStored();
  }
  RebuildIndex();
  if (fs::exists(cacheFolder_ / kChecksum)) checksum_ = engine::ReadFile(cacheFolder_ / kChecksum);
  const engine::Guid known = listing_.ServerID;
  // The caller's id goes first, then the stored one, then the folder's name, and last a new one.
  // The list is stored again only if it is new or its id has changed by this.
  if (!serverID.IsEmpty()) listing_.ServerID = serverID;
  // A list that was lost had the folder's name as its id.
  if (listing_.ServerID.IsEmpty())
    listing_.ServerID = engine::Guid::Parse(cacheFolder_.filename().string()).value_or(engine::Guid::New());
  if (isNew || listing_.ServerID != known) {
    std::lock_guard lock(mutex_);
    StoreSoon();
  }
  // Called for its effect: entries whose files have gone are dropped before anyone sees the list.
  GetListOfAllCachedFiles();
  engine::StartJob([weak = weak_from_this()] {
    if (const std::shared_ptr<ServerCacheHandler> self = weak.lock()) self->TakeBackUnlistedFiles();
  });
}

ServerCachedFileListing ServerCacheHandler::ReadStored() const {
  const fs::path file = cacheFolder_ / kBookkeeping, aside = cacheFolder_ / kUnreadable;
  ServerCachedFileListing listing;
  // A list that can't be read counts as empty. It is renamed, as the next store would otherwise
  // write over the only copy.
  try {
    listing = engine::ReadXmlFile<ServerCachedFileListing>(file, {.strict = false});
  } catch (const std::exception& error) {
    Log::Error("The list of cached files can't be read and is set aside as {}: {}", aside.string(), error.what());
    std::error_code ignored;
    fs::rename(file, aside, ignored);
  }
  std::erase_if(listing.CachedFiles, [](const auto& entry) { return !entry || !HasRecord(*entry); });
  for (const std::shared_ptr<CachedFile>& entry : listing.CachedFiles) entry->FindBelow(cacheFolder_);
  return listing;
}

// What is there but was forgotten, as after a crash.
void ServerCacheHandler::TakeBackUnlistedFiles() {
  for (const std::shared_ptr<CachedFile>& entry : FindUnlistedFiles(*this)) AddToCachedUnderstanding(entry);
}

// A list may hold several entries for one file, as records that share a name once had: those that were overwritten go.
void ServerCacheHandler::RebuildIndex() {
  index_.clear();
  owners_.clear();
  for (const std::shared_ptr<CachedFile>& entry : listing_.CachedFiles) {
    // The first entry for a path owns it until a later one proves to be up to date. Of A, B and C
    // for one path, with only B made for the file as it is, A gives way to B, C changes nothing,
    // and A and C are then erased. If none is up to date, A stays.
    const auto [owner, isOnly] = owners_.try_emplace(entry->FilePath, KeyOf(*entry));
    if (!isOnly && IsUpToDate(*entry)) owner->second = KeyOf(*entry);
  }
  std::erase_if(listing_.CachedFiles, [&](const auto& entry) { return owners_[entry->FilePath] != KeyOf(*entry); });
  for (const std::shared_ptr<CachedFile>& entry : listing_.CachedFiles) index_[KeyOf(*entry)] = entry;
}

// In the place of the entry for the same record, if there is one.
void ServerCacheHandler::Put(std::shared_ptr<CachedFile> entry) {
  const Key key = KeyOf(*entry);
  // The path may have belonged to another record, whose file is now overwritten: its entry goes
  // from list and index. The owner's key may also have no entry yet, as PlaceOf reserves paths
  // ahead, or one that has moved to another path; such an entry must stay, hence the comparison of
  // paths.
  const auto owner = owners_.find(entry->FilePath);
  if (owner != owners_.end() && owner->second != key)
    if (const auto overwritten = index_.find(owner->second);
        overwritten != index_.end() && overwritten->second->FilePath == entry->FilePath) {
      std::erase(listing_.CachedFiles, overwritten->second);
      index_.erase(overwritten);
    }
  owners_[entry->FilePath] = key;
  // For a new key this makes an empty slot. The slot is filled last, since the old pointer is
  // needed to find the entry's position in the list.
  std::shared_ptr<CachedFile>& indexed = index_[key];
  if (indexed)
    std::ranges::replace(listing_.CachedFiles, indexed, entry);
  else
    listing_.CachedFiles.push_back(entry);
  indexed = std::move(entry);
}

fs::path ServerCacheHandler::PlaceOf(CachedFileType type, engine::Guid id, const fs::path& name,
                                     const fs::path& ownName) {
  const Key key{type, id.ToText()};
  std::lock_guard lock(mutex_);
  const auto kept = index_.find(key);
  const fs::path shared = cacheFolder_ / name, own = cacheFolder_ / ownName;
  // A record that is already kept under its own name stays there, even if the shared name has
  // become free.
  if (kept != index_.end() && kept->second->FilePath == own) return own;
  // Looking and reserving are one step under the lock, before any file is there. If two records
  // are both called "hall.exp", the first to ask gets that path, also when it asks again, and the
  // second gets ownName.
  return owners_.try_emplace(shared, key).first->second == key ? shared : own;
}

engine::Guid ServerCacheHandler::ServerID() const {
  std::lock_guard lock(mutex_);
  return listing_.ServerID;
}

fs::path ServerCacheHandler::CachePath() const {
  std::lock_guard lock(mutex_);
  return cacheFolder_;
}

std::pair<std::string, std::vector<std::string>> ServerCacheHandler::Names() const {
  std::lock_guard lock(mutex_);
  std::string name;
  std::vector<std::string> others;
  for (std::string alias : listing_.KnownAliases) {
    // The first alias becomes the name, and a host name later pushes out an address, but not
    // another host name. For an address, "render" and "studio" the name is "render"; the address
    // and "studio" are the others. The first swap leaves an empty alias, which the next line
    // passes over.
    if (name.empty() || (IsAddress(name) && !IsAddress(alias))) std::swap(name, alias);
    if (!alias.empty()) others.push_back(alias);
  }
  return {name, others};
}

std::string ServerCacheHandler::ServerName() const {
  const std::string name = Names().first;
  return name.empty() ? "Unknown server" : name;
}

std::vector<std::string> ServerCacheHandler::AlternativeServerNames() const {
  return Names().second;
}

bool ServerCacheHandler::ServerCacheHasAlias(const std::string& serverAlias) const {
  std::lock_guard lock(mutex_);
  return Holds(listing_.KnownAliases, serverAlias);
}

void ServerCacheHandler::AddServerCacheAlias(const std::string& serverAlias) {
  std::lock_guard lock(mutex_);
  if (Holds(listing_.KnownAliases, serverAlias)) return;
  listing_.KnownAliases.push_back(serverAlias);
  StoreSoon();
}

bool ServerCacheHandler::AlterServerCache(engine::Guid newServerID, const fs::path& newCacheFolder,
                                          const fs::path& newPersistentFolder) {
  // Holding this too keeps Flush and UpdateChecksumValue from writing to the old folder while it
  // is being renamed.
  std::lock_guard storing(storeMutex_);
  std::lock_guard lock(mutex_);
  // Other threads may be reading the entries: new ones take their place.
  auto listing = engine::ReadXml<ServerCachedFileListing>(engine::WriteXml(listing_, {.namespaces = true}));
  const std::string oldRoot = cacheFolder_.string();
  listing.ServerID = newServerID;

  std::error_code error;
  // An existing target is refused beforehand, because a rename may silently replace an empty
  // folder.
  if (fs::exists(newCacheFolder)) error = std::make_error_code(std::errc::file_exists);
  if (!error) fs::rename(cacheFolder_, newCacheFolder, error);
  // Up to here only the copy has been changed, so the cache goes on under its old id and folder.
  if (error) {
    Log::Error("The cache {} can't become {}: {}", oldRoot, newCacheFolder.string(), error.message());
    return false;
  }
  if (!fs::exists(newPersistentFolder)) fs::rename(persistentFolder_, newPersistentFolder, error);
  if (error) Log::Error("{} stays where it is: {}", persistentFolder_.string(), error.message());
  cacheFolder_ = newCacheFolder;
  persistentFolder_ = newPersistentFolder;
  // The entries still name files in the old folder. Their paths have to be right before
  // RebuildIndex, which uses them as keys and looks at the files' dates.
  for (const std::shared_ptr<CachedFile>& entry : listing.CachedFiles) entry->FindBelow(cacheFolder_);
  listing_ = std::move(listing);
  RebuildIndex();
  StoreSoon();
  return true;
}

std::string ServerCacheHandler::Checksum() const {
  std::lock_guard lock(mutex_);
  return checksum_;
}

void ServerCacheHandler::UpdateChecksumValue(const std::string& checksumValue) {
  // Held until the file is written, although the other lock is released: AlterServerCache and
  // ClearCache take it as well, so the folder can't be renamed or emptied between choosing the
  // path and writing.
  std::lock_guard storing(storeMutex_);
  std::unique_lock lock(mutex_);
  checksum_ = checksumValue;
  const fs::path file = cacheFolder_ / kChecksum;
  lock.unlock();  // frames take it, and must not wait for the disk
  try {
    engine::WriteFile(file, checksumValue);
  } catch (const std::exception& error) {
    Log::Error("The model listing's checksum can't be kept: {}", error.what());
  }
}

bool ServerCacheHandler::HasCachedData() const {
  std::lock_guard lock(mutex_);
  return !listing_.CachedFiles.empty();
}

bool ServerCacheHandler::HasCachedModels() const {
  return fs::exists(ModelsFile()) && !Checksum().empty();
}

void ServerCacheHandler::AddToCachedUnderstanding(std::shared_ptr<CachedFile> cachedFile) {
  // Read now, as the pointer is moved away below.
  const CachedFileType type = cachedFile->FileType;
  {
    std::lock_guard lock(mutex_);
    cachedFile->StoreBelow(cacheFolder_);
    Put(std::move(cachedFile));
    StoreSoon();
  }
  // Announced after the lock is released, since a listener that asks this cache for its files
  // needs the mutex itself.
  Announce({type});
}

void ServerCacheHandler::RemoveFromCachedUnderstanding(const std::shared_ptr<CachedFile>& cachedFile) {
  Remove({cachedFile});
}

// Takes entries off the list and frees their paths for other records; the files on disk are left
// alone.
void ServerCacheHandler::Remove(const std::set<std::shared_ptr<CachedFile>>& files) {
  std::vector<CachedFileType> types;
  {
    std::lock_guard lock(mutex_);
    std::erase_if(listing_.CachedFiles, [&](const auto& file) { return files.contains(file); });
    for (const std::shared_ptr<CachedFile>& file : files) {
      types.push_back(file->FileType);
      const auto indexed = index_.find(KeyOf(*file));
      // Compared by pointer, not by key: if the entry was replaced after the caller got hold of
      // it, the newer one keeps its place in the index and its path.
      if (indexed == index_.end() || indexed->second != file) continue;
      index_.erase(indexed);
      owners_.erase(file->FilePath);
    }
    StoreSoon();
  }
  Announce(std::move(types));
}

std::shared_ptr<CachedFile> ServerCacheHandler::GetCachedFileByID(CachedFileType type, const std::string& id) const {
  std::lock_guard lock(mutex_);
  const auto found = index_.find({type, id});
  return found == index_.end() ? nullptr : found->second;
}

bool ServerCacheHandler::GetCachedStatus(CachedFileType type, const std::string& id) const {
  return GetCachedFileByID(type, id) != nullptr;
}

bool ServerCacheHandler::Has(const PackageNeed& need) const {
  const std::string id = need.Id.ToText();
  switch (need.Kind) {
    case PackageNeedKind::Model:
      return GetCachedStatus(CachedFileType::Model, id);
    case PackageNeedKind::Output:
      return GetCachedStatus(CachedFileType::Output, id);
    case PackageNeedKind::Addition:
      return GetCachedStatus(CachedFileType::Experience, id);
    case PackageNeedKind::Layout:
      // A layout needs its model and all that it names itself, so this goes through IsWhole and
      // back here for each of its needs.
      return GetCachedStatus(CachedFileType::Model, need.ModelId.ToText()) && IsWhole(CachedFileType::Experience, id);
    case PackageNeedKind::Scan:
      return GetCachedStatus(CachedFileType::Scan, id);
    case PackageNeedKind::Media:
      // Media have no entries in the list, so the file itself is looked for, under the name made
      // from id and name.
      break;
  }
  std::error_code ignored;
  return fs::exists(CachePath() / CacheFileName(id + need.Name), ignored);
}

bool ServerCacheHandler::IsWhole(CachedFileType type, const std::string& id) const {
  const std::shared_ptr<CachedFile> file = GetCachedFileByID(type, id);
  const auto* package = dynamic_cast<const ExperienceCachedFile*>(file.get());
  // An entry that isn't a package, or one without needs, is whole as soon as it is listed. An id
  // that isn't listed is not.
  return file && (!package || std::ranges::all_of(package->Needs, [&](const auto& need) { return Has(need); }));
}

void ServerCacheHandler::DropNeed(CachedFileType type, const std::string& id, const PackageNeed& need) {
  const std::shared_ptr<CachedFile> file = GetCachedFileByID(type, id);
  std::shared_ptr<ExperienceCachedFile> changed;  // other threads may be reading the entry
  // The guide has to be tried first: it would pass the second test too, and copying it as an
  // ExperienceCachedFile would cut off its guide record.
  if (const auto* guide = dynamic_cast<const GuideCachedFile*>(file.get()))
    changed = std::make_shared<GuideCachedFile>(*guide);
  else if (const auto* package = dynamic_cast<const ExperienceCachedFile*>(file.get()))
    changed = std::make_shared<ExperienceCachedFile>(*package);
  // If the need wasn't there, nothing is stored or announced.
  if (changed && std::erase(changed->Needs, need) > 0) AddToCachedUnderstanding(std::move(changed));
}

// A model's record is from when its file came. What was saved and kept since is missing there, or has an older date.
CADFiles ServerCacheHandler::ModelsWithKept(const std::vector<std::shared_ptr<CachedFile>>& entries) const {
  CADFiles models;
  std::unordered_multimap<engine::Guid, CADFile*> byId;
  for (const std::shared_ptr<CachedFile>& entry : entries) {
    const auto* file = dynamic_cast<const ModelCachedFile*>(entry.get());
    if (!file || file->FileType != CachedFileType::Model) continue;
    models.push_back(file->CADFile->Clone());
    // The plain pointers stay valid while the vector grows, because it moves only the shared
    // pointers and not the records.
    byId.emplace(models.back()->Id, models.back().get());
  }
  const auto isExperience = [](const auto& item) { return item.first.first == CachedFileType::Experience; };
  // The index is sorted by type and then id, and no id sorts before the empty one. The walk thus
  // starts at the first experience and ends at the first entry of another type.
  for (auto item = index_.lower_bound({CachedFileType::Experience, ""}); item != index_.end() && isExperience(*item);
       ++item) {
    const auto* kept = dynamic_cast<const ExperienceCachedFile*>(item->second.get());
    const auto model = kept && kept->CADFile ? byId.find(kept->CADFile->Id) : byId.end();
    if (model == byId.end()) continue;
    const std::shared_ptr<Experience> experience = RecordOfCopy(*kept);
    std::vector<std::shared_ptr<Experience>>& listed = model->second->Experiences;
    // A listed experience with the same id gives way to the kept one, and one that the model's
    // record lacks is added.
    const auto older = std::ranges::find(listed, experience->Id, &Experience::Id);
    older == listed.end() ? listed.push_back(experience) : void(*older = experience);
  }
  for (const std::shared_ptr<CADFile>& model : models) model->SetExperienceReferences();
  return models;
}

std::shared_ptr<CADFile> ServerCacheHandler::GetModelByID(engine::Guid id) const {
  std::lock_guard lock(mutex_);
  const auto entry = index_.find({CachedFileType::Model, id.ToText()});
  if (entry == index_.end()) return nullptr;
  const CADFiles models = ModelsWithKept({entry->second});
  return models.empty() ? nullptr : models.front();
}

CADFiles ServerCacheHandler::GetCachedModels() const {
  std::lock_guard lock(mutex_);
  return ModelsWithKept(listing_.CachedFiles);
}

std::vector<std::shared_ptr<CachedFile>> ServerCacheHandler::ListedFiles() const {
  std::lock_guard lock(mutex_);
  return listing_.CachedFiles;
}

std::vector<std::shared_ptr<CachedFile>> ServerCacheHandler::GetListOfAllCachedFiles() {
  // The disk is asked about a copy of the list, so that others needn't wait for the mutex
  // meanwhile. An entry replaced in that time is safe from Remove, which compares pointers.
  std::vector<std::shared_ptr<CachedFile>> files = ListedFiles();
  std::set<std::shared_ptr<CachedFile>> lost;
  std::erase_if(files, [&](const std::shared_ptr<CachedFile>& file) {
    std::error_code ignored;
    if (fs::is_regular_file(file->FilePath, ignored)) return false;
    lost.insert(file);
    return true;
  });
  if (!lost.empty()) Remove(lost);
  return files;
}

void ServerCacheHandler::GetTotals(int& fileCount, int& kilobytes) const {
  std::lock_guard lock(mutex_);
  int64_t bytes = 0;
  for (const std::shared_ptr<CachedFile>& file : listing_.CachedFiles) bytes += file->FileSize();
  fileCount = static_cast<int>(listing_.CachedFiles.size());
  // Rounded up: 1 byte and 1024 bytes both give 1, and 1025 give 2.
  kilobytes = static_cast<int>((bytes + 1023) / 1024);
}

// The records come in the list's order, and their type is whatever take returns. It runs with the
// mutex held, so it should do no more than copy from the entry.
template <class Entry, class Take>
auto ServerCacheHandler::Collect(CachedFileType type, Take take) const {
  std::vector<decltype(take(std::declval<const Entry&>()))> records;
  std::lock_guard lock(mutex_);
  for (const std::shared_ptr<CachedFile>& file : listing_.CachedFiles)
    if (file->FileType == type)
      if (const auto* entry = dynamic_cast<const Entry*>(file.get())) records.push_back(take(*entry));
  return records;
}

std::vector<std::shared_ptr<Experience>> ServerCacheHandler::GetCachedExperiences() const {
  auto experiences = Collect<ExperienceCachedFile>(CachedFileType::Experience, [](const ExperienceCachedFile& entry) {
    std::shared_ptr<Experience> experience = RecordOfCopy(entry);
    if (entry.CADFile) experience->SetAssociatedCADFile(entry.CADFile->Clone());
    return experience;
  });
  // Filtered after collecting, when the lock is already released and each experience knows its
  // model.
  std::erase_if(experiences, [](const auto& experience) { return !experience->IsUserSelectable(); });
  return experiences;
}

std::vector<std::shared_ptr<Guide>> ServerCacheHandler::GetCachedGuides() const {
  return Collect<GuideCachedFile>(CachedFileType::Guide,
                                  [](const GuideCachedFile& e) { return std::make_shared<Guide>(*e.GuideFile); });
}

std::vector<std::shared_ptr<PanoramicFile>> ServerCacheHandler::GetCachedPanoramicFiles() const {
  return Collect<PanoramicCachedFile>(CachedFileType::Panoramic, [](const PanoramicCachedFile& e) {
    return std::make_shared<PanoramicFile>(*e.PanoramicFile);
  });
}

CADFiles ServerCacheHandler::GetCachedScans() const {
  return Collect<ScanCachedFile>(CachedFileType::Scan, [](const ScanCachedFile& e) { return e.ScanFile->Clone(); });
}

void ServerCacheHandler::ClearCache(bool announceCacheChanges) {
  std::vector<CachedFileType> types;
  {
    // Keeps a running Flush from writing a list into the folder while it is being emptied.
    std::lock_guard storing(storeMutex_);
    std::lock_guard lock(mutex_);
    std::error_code listError;
    for (const fs::directory_entry& item : fs::directory_iterator(cacheFolder_, listError)) {
      // The site's switches are asked for once a run. What is kept from now on needs them offline.
      if (announceCacheChanges && item.path().filename() == kPreferences) continue;
      std::error_code error;
      fs::remove_all(item, error);
      if (error)
        Log::Error("Exception deleting {} in cache: {}", item.is_directory(listError) ? "folder" : "file",
                   error.message());
    }
    checksum_.clear();
    // The kinds have to be gathered before the index is cleared, or there would be nothing to
    // announce.
    for (const auto& [key, file] : index_) types.push_back(key.first);
    listing_.CachedFiles.clear();
    index_.clear();
    owners_.clear();
    // Counts all earlier changes as stored, so a Flush that is still waiting has nothing to write.
    // With changes_ at 7, stored_ becomes 7; StoreSoon then makes it 8, and the empty list is
    // written. Without announcing, the folder is left with no list at all.
    stored_ = changes_;
    if (announceCacheChanges) StoreSoon();
  }
  if (!announceCacheChanges) return;
  // Outputs have no listing of their own: the models' shows them.
  std::replace(types.begin(), types.end(), CachedFileType::Output, CachedFileType::Model);
  Announce(std::move(types));
}

engine::Event<>* ServerCacheHandler::ChangeEvent(CachedFileType type) {
  switch (type) {
    case CachedFileType::Model:
      return &CachedModelListingChanged;
    case CachedFileType::Experience:
      return &CachedExperienceListingChanged;
    case CachedFileType::Guide:
      return &CachedGuideListingChanged;
    case CachedFileType::Panoramic:
      return &CachedPanoramicListingChanged;
    case CachedFileType::Scan:
      return &CachedScanListingChanged;
    // Kinds without an event of their own give null, which Announce passes over.
    default:
      return nullptr;
  }
}

void ServerCacheHandler::Announce(std::vector<CachedFileType> types) {
  // The set makes each event fire once: removing three models and a scan gives two. The reference
  // is weak because the handler may be gone by the time the main thread gets to it.
  MainThreadInvoker::Invoke([weak = weak_from_this(), types = std::set(types.begin(), types.end())] {
    const std::shared_ptr<ServerCacheHandler> self = weak.lock();
    if (!self) return;
    for (CachedFileType type : types)
      if (const engine::Event<>* event = self->ChangeEvent(type)) (*event)();
  });
}

// With the mutex held.
void ServerCacheHandler::StoreSoon() {
  ++changes_;
  // One waiting job serves all changes until it runs. Of five within the delay, the first starts
  // it and the other four only raise the count. The count must go up first, as Flush compares it
  // with what was stored.
  if (std::exchange(isStoring_, true)) return;
  engine::StartJob([weak = weak_from_this()] {
    std::this_thread::sleep_for(kStoreDelay);
    if (const std::shared_ptr<ServerCacheHandler> self = weak.lock()) self->Flush();
  });
}

// Of another program. An entry that was deleted here has no file any more; of two for one file, the one that was made
// for the file as it now is holds.
void ServerCacheHandler::TakeOver(ServerCachedFileListing stored) {
  std::vector<CachedFileType> types;
  for (const std::shared_ptr<CachedFile>& entry : stored.CachedFiles) {
    const std::shared_ptr<CachedFile> known = GetCachedFileByID(entry->FileType, entry->Guid());
    std::error_code ignored;
    // A known entry is replaced only if it no longer fits its file and the other program's does.
    // An unknown one is taken if its file is there.
    if (known ? IsUpToDate(*known) || !IsUpToDate(*entry) : !fs::is_regular_file(entry->FilePath, ignored)) continue;
    std::lock_guard lock(mutex_);
    const auto indexed = index_.find(KeyOf(*entry));
    // The files were looked at without the lock, so the entry may have changed since. It is taken
    // over only if the one compared above is still in place.
    if ((indexed == index_.end() ? nullptr : indexed->second) != known) continue;  // replaced meanwhile
    const auto owner = owners_.find(entry->FilePath);
    if (owner != owners_.end() && owner->second != KeyOf(*entry) && !IsUpToDate(*entry)) continue;  // overwritten here
    types.push_back(entry->FileType);
    Put(entry);
  }
  {
    std::lock_guard lock(mutex_);
    // Names that either program has learnt are kept. Nothing asks for a store here, because Flush
    // writes the merged list right afterwards.
    for (const std::string& alias : stored.KnownAliases)
      if (!Holds(listing_.KnownAliases, alias)) listing_.KnownAliases.push_back(alias);
  }
  if (!types.empty()) Announce(std::move(types));
}

void ServerCacheHandler::Flush() {
  std::lock_guard storing(storeMutex_);
  fs::path file;
  {
    std::lock_guard lock(mutex_);
    // Reset before the list is copied, so that a change from now on starts a job of its own. Reset
    // at the end, a change made during the writing could be left without one.
    isStoring_ = false;
    if (stored_ == changes_) return;
    file = cacheFolder_ / kBookkeeping;
  }
  try {
    // Held from comparing the dates until the new list is written, so that programs which take
    // this lock merge and store one after the other.
    const engine::FolderLock turn(file.parent_path());
    std::error_code missing;
    // A date other than the one noted at the last read or store means that another program has
    // written the list. If the file is missing there is nothing to merge.
    const bool isOfAnother = fs::last_write_time(file, missing) != storedAt_ && !missing;
    if (isOfAnother) TakeOver(ReadStored());
    ServerCachedFileListing listing;
    uint64_t changes;
    {
      std::lock_guard lock(mutex_);
      listing = listing_;
      // The count belongs to the copy. If it was 7 then and a change makes it 8 during the
      // writing, stored_ becomes 7 and the next Flush still sees work to do. The writing itself
      // goes on without the mutex.
      changes = changes_;
    }
    engine::WriteXmlFile(file, listing, {.namespaces = true});
    // Noted so that this program's own list isn't taken for another's the next time.
    storedAt_ = fs::last_write_time(file);
    std::lock_guard lock(mutex_);
    stored_ = changes;
  } catch (const std::exception& error) {
    // stored_ stays behind after a failure, so the next Flush tries again with the whole list.
    Log::Error("The list of cached files can't be stored: {}", error.what());
  }
}

}  // namespace brindlow
