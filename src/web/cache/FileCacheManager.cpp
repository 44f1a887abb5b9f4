/*
 * Answers from the server cache in use: it turns names and ids into paths, tells what is kept and
 * deletes it. Which cache that is lies with the shared ServerCacheManager, which a listener
 * switches on a worker when the connection changes. The cache can therefore change between two
 * calls, so methods hold it in a local pointer and test that for null; without a cache, lookups
 * give none, false or an empty result. Scene colours lie outside the server caches, in the
 * libraries folder.
 */
#include "web/cache/FileCacheManager.h"

#include "engine/core/Log.h"
#include "engine/data/SetAside.h"
#include "engine/data/Xml.h"
#include "shell/ApplicationManager.h"
#include "shell/DataFolders.h"
#include "shell/MainThreadInvoker.h"
#include "web/cache/CacheFileName.h"
#include "web/cache/KeptListing.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

namespace fs = std::filesystem;
using engine::Log;

// Follows the web client: the cache of the server that it reached is the one in use.
class FileCacheManager::ConnectionListener : public engine::Object {
 public:
  explicit ConnectionListener(std::shared_ptr<ServerCacheManager> servers) : servers_(std::move(servers)) {
    ApplicationManager::Instance().OstrelConnectionChanged.Add(this, &ConnectionListener::OnChange);
  }

 private:
  // On a worker: a first visit makes or renames folders, and waits for the disk.
  void OnChange() {
    // The job shares `servers_` and doesn't touch the listener, which may be gone when it runs.
    // The client is looked up inside the job, so a change in the meantime is taken into account.
    engine::StartJob([servers = servers_] { servers->UseCacheOf(WebClientManager::Instance()); });
  }
  const std::shared_ptr<ServerCacheManager> servers_;
};

namespace {

// Throws when the folder can't be made; one that exists is left as it is. The constructor relies
// on this to have the folders there before their paths are handed on.
fs::path MadeFolder(fs::path folder) {
  fs::create_directories(folder);
  return folder;
}

}  // namespace

// The order of the members in the class matters: `life_` must exist before the weak pointer is
// taken from it, `cacheRoot_` before `servers_`, and `servers_` before the listener that shares
// it.
FileCacheManager::FileCacheManager(const Path& rootFolder)
    : cacheRoot_(MadeFolder(rootFolder / "cache")),
      librariesFolder_(MadeFolder(rootFolder / "libraries")),
      servers_(std::make_shared<ServerCacheManager>(cacheRoot_, PersistentDataFolder(),
                                                    [this, life = std::weak_ptr(life_)] {
                                                      // The notice may come from a worker and after the
                                                      // manager has gone, so `life` is tested on the main
                                                      // thread, right before `this` is used.
                                                      MainThreadInvoker::Invoke([this, life] {
                                                        if (!life.expired()) CacheChanged();
                                                      });
                                                    })),
      keptListing_(std::make_unique<KeptListing>()),
      connection_(std::make_unique<ConnectionListener>(servers_)) {}

// Defined here, where KeptListing and ConnectionListener are complete types, as the unique_ptr
// members need that to delete them.
FileCacheManager::~FileCacheManager() = default;

std::shared_ptr<ServerCacheHandler> FileCacheManager::CacheOf(const WebClientManager& client) {
  return servers_->CacheOf(client.ServerID(), client.HostName());
}

void FileCacheManager::ChangeServerCache(engine::Guid serverID, const std::string& serverAlias) {
  servers_->UseServerCache(serverID, serverAlias);
}

void FileCacheManager::ChangeServerCache(const std::shared_ptr<ServerCacheHandler>& serverCacheHandler) {
  servers_->UseServerCache(serverCacheHandler);
}

std::shared_ptr<ServerCacheHandler> FileCacheManager::FindServerCacheWith(const std::string& fileName) const {
  std::vector<std::shared_ptr<ServerCacheHandler>> caches = ServerCacheHandlers();
  // May put a null in front, hence the test in the loop. If the current cache comes up again
  // further on, it is merely looked at twice.
  caches.insert(caches.begin(), CurrentServerCache());
  for (const std::shared_ptr<ServerCacheHandler>& cache : caches) {
    std::error_code ignored;
    if (cache && !fileName.empty() && fs::is_regular_file(cache->CachePath() / CacheFileName(fileName), ignored))
      return cache;
  }
  return nullptr;
}

void FileCacheManager::ClearAllServerCaches() {
  servers_->ClearAllServerCaches();
  CacheCleared();
}

void FileCacheManager::ClearServerCache(const std::shared_ptr<ServerCacheHandler>& serverCacheHandler) {
  serverCacheHandler->ClearCache(true);
  if (serverCacheHandler == CurrentServerCache()) CacheCleared();
}

bool FileCacheManager::IsOldCacheSystemDetected() const {
  std::error_code ignored;
  // If the folder can't be opened, the iterator equals the end and the answer is false. Plain
  // files right in the root are the sign; a stray folder alone isn't.
  const fs::directory_iterator items(cacheRoot_, ignored);
  return std::any_of(begin(items), end(items), [](const auto& item) { return item.is_regular_file(); });
}

void FileCacheManager::ClearOldCacheSystem() {
  for (const fs::directory_entry& item : fs::directory_iterator(cacheRoot_)) {
    // Takes more than IsOldCacheSystemDetected looks for: a folder that isn't known as a server's
    // cache goes too. An item that can't be deleted is logged, and the loop goes on.
    if (item.is_directory() && servers_->IsDirectoryServerCache(item)) continue;
    std::error_code error;
    fs::remove_all(item, error);
    if (error) Log::Error("{} can't be deleted: {}", item.path().string(), error.message());
  }
}

FileCacheManager::Path FileCacheManager::CachePath() const {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  return current ? current->CachePath() : Path();
}

FileCacheManager::FilePath FileCacheManager::PlaceOf(CachedFileType type, engine::Guid id, const std::string& name,
                                                     const std::string& prefix) const {
  const FilePath shared = FileInCache(prefix + name);
  const std::shared_ptr<ServerCacheHandler> server = CurrentServerCache();
  if (!shared || !server || id.IsEmpty()) return shared;
  // Two names are offered: for the prefix "a_" and the name "b.bin", the first is made from
  // "a_b.bin", the second from the id followed by "b.bin", without the prefix.
  return server->PlaceOf(type, id, shared->filename(), CacheFileName(id.ToText() + name));
}

FileCacheManager::FilePath FileCacheManager::FileInCache(const std::string& name) const {
  const Path folder = CachePath();
  if (folder.empty()) return std::nullopt;
  const std::string plain = CacheFileName(name);
  // Tested on the result of CacheFileName, which is what the path is built from. An empty name or
  // "." would mean the cache folder itself and ".." the one above, and DeleteCachedDirectory would
  // then remove all of it.
  const bool isFileName = !plain.empty() && plain != "." && plain != ".." && plain.find('\0') == std::string::npos;
  if (isFileName) return folder / plain;
  Log::Error("[Cache] \"{}\" is no file name", name);
  return std::nullopt;
}

bool FileCacheManager::GetCachedStatus(CachedFileType type, engine::Guid id) const {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  return current && current->GetCachedStatus(type, id.ToText());
}

std::optional<engine::DateTime> FileCacheManager::KeptDate(CachedFileType type, engine::Guid id) const {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  const std::shared_ptr<CachedFile> file = current ? current->GetCachedFileByID(type, id.ToText()) : nullptr;
  return file ? std::optional(file->DateCreated) : std::nullopt;
}

bool FileCacheManager::IsWhole(CachedFileType type, engine::Guid id) const {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  return current && current->IsWhole(type, id.ToText());
}

// The first match decides under which kind the id is looked up, so a base model counts only when
// the file is no guide, panorama or scan. A guide is looked up by its own id, not by the file's.
bool FileCacheManager::GetFileCachedStatus(const CADFile& file) const {
  if (file.Guide) return GetCachedStatus(CachedFileType::Guide, file.Guide->Id);
  if (file.IsPanoramic) return GetCachedStatus(CachedFileType::Panoramic, file.Id);
  if (AdditionalFileKinds::IsScan(file)) return GetCachedStatus(CachedFileType::Scan, file.Id);
  return GetCachedStatus(file.BaseModelCADFile ? CachedFileType::Output : CachedFileType::Model, file.Id);
}

bool FileCacheManager::GetGenericIDCachedStatus(const std::string& fileName) const {
  const FilePath file = FileInCache(fileName);
  // Looks at the disk, not the bookkeeping, so an unrecorded file or a folder of that name counts
  // as well.
  return file && fs::exists(*file);
}

std::vector<std::shared_ptr<CachedFile>> FileCacheManager::GetListOfAllCachedFiles() const {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  return current ? current->GetListOfAllCachedFiles() : std::vector<std::shared_ptr<CachedFile>>();
}

void FileCacheManager::GetTotals(int& fileCount, int& kilobytes) const {
  fileCount = kilobytes = 0;
  if (const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache())
    current->GetTotals(fileCount, kilobytes);
}

void FileCacheManager::DeleteCachedFile(const std::shared_ptr<CachedFile>& cachedFile) {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  if (!cachedFile || !current) return;
  cachedFile->DeleteCachedFile();  // first, or it could be taken back into the list
  current->RemoveFromCachedUnderstanding(cachedFile);
}

void FileCacheManager::DeleteCachedFileByID(CachedFileType type, engine::Guid id) {
  // An id without an entry gives null, which DeleteCachedFile ignores.
  if (const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache())
    DeleteCachedFile(current->GetCachedFileByID(type, id.ToText()));
}

void FileCacheManager::DropUnreadableModel(const CADFile& model) {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  const FilePath file = FileInCache(model.Id.ToText());
  if (!client || !client->IsEnabled() || !file) return;
  DeleteCachedFileByID(model.BaseModelCADFile ? CachedFileType::Output : CachedFileType::Model, model.Id);
  std::error_code ignored;
  fs::remove(*file, ignored);  // also when the bookkeeping lacks it
}

void FileCacheManager::DeleteCachedDirectory(const std::string& name) {
  const FilePath folder = FileInCache(name);
  // A plain file of that name is left alone, although remove_all would take it.
  if (!folder || !fs::is_directory(*folder)) return;
  std::error_code error;
  fs::remove_all(*folder, error);
  if (error) Log::Error("{} can't be deleted: {}", folder->string(), error.message());
}

void FileCacheManager::SaveCustomSceneColours(const std::vector<SceneColoursDefinition>& sceneColours) {
  const Path file = librariesFolder_ / "sceneColours.dat";
  // An empty list is stored as no file, so GetSceneColours gives none afterwards, not an empty
  // list. Removing a file that isn't there is no error.
  if (sceneColours.empty())
    fs::remove(file);
  else
    engine::WriteXmlFile(file, sceneColours);
  Log::Info("Saved Custom Scene Colours to file cache");
}

std::optional<std::vector<SceneColoursDefinition>> FileCacheManager::GetSceneColours() const {
  const Path file = librariesFolder_ / "sceneColours.dat";
  // A damaged file doesn't reach the caller as an exception: it is logged, passed to SetAside and
  // answered like a missing one.
  try {
    if (fs::exists(file)) return engine::ReadXmlFile<std::vector<SceneColoursDefinition>>(file);
  } catch (const std::exception& error) {
    Log::Warning("The scene colours can't be read: {}", error.what());
    engine::SetAside(file);
  }
  return std::nullopt;
}

engine::Guid TutorialSupportedCacheManager::TutorialD() {
  // Made on the first call and kept for the rest of the run; the language initialises it once even
  // when several threads call together.
  static const engine::Guid id = engine::Guid::New();
  return id;
}

FileCacheManager::FilePath TutorialSupportedCacheManager::RequestCADModel(engine::Guid id, engine::DateTime date,
                                                                          ProgressCallback progressCallback,
                                                                          bool isRefreshed) {
  // The date, the refresh flag and the progress callback go unused on this path: no transfer runs
  // and nothing is reported.
  if (id == TutorialD()) return StreamingAssetsFolder() / "Pump_Assy.bin";
  return FileCacheManager::RequestCADModel(id, date, std::move(progressCallback), isRefreshed);
}

}  // namespace brindlow
