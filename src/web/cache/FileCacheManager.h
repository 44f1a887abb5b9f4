#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "web/cache/ServerCacheManager.h"
#include "web/records/SceneColoursDefinition.h"
#include "web/WebClientManager.h"

namespace brindlow {

class KeptListing;

// What is shown as this computer has kept it.
struct StaleCopy {
  std::string Name;  // for people
  engine::DateTime Date;
  std::string StorageError;  // why this computer can't store the newest state, if that is the cause
};

// Gives local copies of what the web platform stores. Registered in Managers by the start screen. A copy
// is fresh while its last write is the record's date; others are fetched, stamped and recorded.
//
// Requests block their thread and are made on workers. They give the file's path, or none when there is
// no copy. A copy that should have been fetched anew counts only while there is no connection: then
// KeptCopyUsed tells of it, unless the user works offline. Several requests for one file share a transfer.
// Progress runs from 0 to 1 and is reported on the main thread. Without a server cache in use nothing is
// fetched.
class FileCacheManager {
 public:
  using Path = std::filesystem::path;
  struct FilePath : std::optional<Path> {
    using std::optional<Path>::optional;
    FilePath(Arrival failure) : failure_(std::move(failure)) {}
    bool operator==(const FilePath& other) const { return value_or(Path()) == other.value_or(Path()); }
    brindlow::Arrival Arrival() const { return has_value() ? brindlow::Arrival{true} : failure_; }

   private:
    brindlow::Arrival failure_;
  };

  explicit FileCacheManager(const Path& rootFolder);
  virtual ~FileCacheManager();
  FileCacheManager(const FileCacheManager&) = delete;

  // Server caches -----------------------------------------------------------------------------------
  std::shared_ptr<ServerCacheHandler> CurrentServerCache() const { return servers_->CurrentServerCache(); }
  std::vector<std::shared_ptr<ServerCacheHandler>> ServerCacheHandlers() const {
    return servers_->ServerCacheHandlers();
  }
  std::vector<std::shared_ptr<ServerCacheHandler>> AllCachesWithContent() const {
    return servers_->GetAllCachesWithContent();
  }
  std::shared_ptr<ServerCacheHandler> CacheOf(const WebClientManager& client);  // see ServerCacheManager::CacheOf
  void UseCacheOf(const std::shared_ptr<WebClientManager>& client) { servers_->UseCacheOf(client); }
  void ChangeServerCache(engine::Guid serverID, const std::string& serverAlias);
  void ChangeServerCache(const std::shared_ptr<ServerCacheHandler>& serverCacheHandler);
  std::shared_ptr<ServerCacheHandler> FindServerCacheWith(const std::string& fileName) const;  // the current one first
  void ClearAllServerCaches();
  void ClearServerCache(const std::shared_ptr<ServerCacheHandler>& serverCacheHandler);
  bool IsOldCacheSystemDetected() const;  // files from before each server had a cache
  void ClearOldCacheSystem();
  engine::Event<> CacheCleared;  // the current one was emptied; this and the next on the main thread
  engine::Event<> CacheChanged;  // another one became current
  // This could not be fetched anew, and what was kept here is used: a file's copy for want of a connection, a listing
  // after any failure. With its name, and the copy's date. Main thread.
  static inline engine::Event<StaleCopy> KeptCopyUsed;
  static inline engine::Event<std::string> NewestArrived;  // what has that name is no kept copy any more. Main thread
  // If it is there; not while the client is off.
  static void TellOfKeptCopy(const Path& file, const std::string& name, const Arrival& newest = {});

  Path CachePath() const;  // of the current server cache; empty without one
  // The path of a file in the current server cache. Names come from outside: a "/" leads nowhere. None without a
  // cache, or when nothing can have the name.
  FilePath FileInCache(const std::string& name) const;
  // The same for a record's file whose name other records may have: see ServerCacheHandler::PlaceOf. `prefix` stands
  // before the name.
  FilePath PlaceOf(CachedFileType type, engine::Guid id, const std::string& name, const std::string& prefix = "") const;
  Path CustomMaterialsFileFullPath() const { return librariesFolder_ / "customMaterials.dat"; }

  // Files (FileCacheManagerFiles.cpp) ------------------------------------------------------------------------
  // A cached model is not fetched again, unless `isRefreshed` asks for one of that date. The last progress report is -1
  // if there is no file.
  virtual FilePath RequestCADModel(engine::Guid id, engine::DateTime date, ProgressCallback progressCallback,
                                   bool isRefreshed = false);
  FilePath RequestExperience(engine::Guid modelID, const std::string& experienceName, engine::Guid experienceID,
                             engine::DateTime date, bool forceDownload, ProgressCallback progressCallback);
  // Always fetched. Without a model's id the copy is the caller's own, doesn't count as the kept one, and is never an
  // older one.
  FilePath RequestExperience(engine::Guid modelID, engine::Guid id, const std::string& name);
  FilePath RequestOutput(const std::shared_ptr<CADFile>& outputCADFile, engine::DateTime date, bool forceDownload,
                         ProgressCallback progressCallback);
  FilePath RequestScan(const std::shared_ptr<CADFile>& scanFile, engine::DateTime date,
                       ProgressCallback progressCallback);
  // Always fetched. Only a template may be an older copy: a saved checklist is changed, and replaces the stored one.
  FilePath RequestTemplate(engine::Guid id, const std::string& name, bool isTemplateInstanceRequest);
  // An older copy that is kept here will do without a connection, unless the guide is to be changed on the platform.
  FilePath RequestGuide(const std::shared_ptr<Guide>& guide, ProgressCallback progressCallback,
                        bool forceDownload = false, bool mayBeOlder = true);
  FilePath RequestGuideMedia(engine::Guid id, const std::string& name, engine::DateTime date);
  FilePath RequestPanorama(const std::shared_ptr<PanoramicFile>& file, bool forceDownload,
                           ProgressCallback progressCallback);
  // Throws the reason, for people, when the platform refuses.
  engine::Job<std::optional<ItemData>> RequestItemDataAsync(engine::Guid id, std::string itemName);
  void AddScanToCache(const std::shared_ptr<CADFile>& scanFile, const Path& file);

  // What is changed and saved again (FileCacheManagerLatestCopies.cpp) --------------------------------
  // These refresh the record first, so that nobody goes on from an old copy. In place of the given record they leave
  // one with the date of the copy that they give.
  FilePath RequestLatest(engine::Guid modelID, std::shared_ptr<Experience>& experience, bool forceDownload);
  FilePath RequestLatest(std::shared_ptr<Guide>& guide);
  FilePath RequestToChange(std::shared_ptr<Guide>& guide);  // never an older copy
  // Puts a package that was uploaded in place of the older copy, if there is one here.
  void ReplaceKeptCopy(engine::Guid modelID, const Experience& uploaded, const engine::Bytes& package);
  void ReplaceKeptCopy(const Guide& uploaded, const engine::Bytes& package, PackageNeeds needs);

  // Listings (FileCacheManagerListings.cpp): refreshed from the platform, then read without it ------------------
  Arrival DownloadProjects(bool forceRefresh);
  Arrival DownloadModels(bool forceRefresh);
  Arrival DownloadGuides(bool forceRefresh);      // always
  Arrival DownloadPanoramics(bool forceRefresh);  // always
  std::optional<ProjectFolders> RequestProjectFolders();
  std::optional<CADFiles> RequestModels();
  std::optional<std::vector<std::shared_ptr<Guide>>> RequestGuides();
  std::optional<std::vector<std::shared_ptr<PanoramicFile>>> RequestPanoramics();
  CADFiles RequestImages();  // the panoramas as model records
  // The one way to a model's record: the platform's, or the kept one, which may be older, when that doesn't answer or
  // the user works offline. The error text is the platform's in either case. A result of none, without an error: the
  // platform has no such model.
  Reply<std::shared_ptr<CADFile>> FindRecord(engine::Guid id, bool includeThumbnail = true);
  std::shared_ptr<CADFile> GetModel(engine::Guid modelGuid, bool includeThumbnail) {
    return FindRecord(modelGuid, includeThumbnail).Result.value_or(nullptr);
  }
  std::string GetModelDataChecksum();               // empty when it can't be had
  float Progress() const { return readProgress_; }  // of the listing that is being read, else 0

  // What is there --------------------------------------------------------------------------------------
  bool GetCachedStatus(CachedFileType type, engine::Guid id) const;
  bool GetFileCachedStatus(const CADFile& file) const;
  bool GetExperienceCachedStatus(const Experience& experience) const {
    return GetCachedStatus(CachedFileType::Experience, experience.Id);
  }
  // The date of the copy that is kept here; none without one.
  std::optional<engine::DateTime> KeptDate(CachedFileType type, engine::Guid id) const;
  bool IsWhole(CachedFileType type, engine::Guid id) const;  // with all that a layout or guide needs
  bool GetGenericIDCachedStatus(const std::string& fileName) const;
  std::vector<std::shared_ptr<CachedFile>> GetListOfAllCachedFiles() const;
  void GetTotals(int& fileCount, int& kilobytes) const;
  void DeleteCachedFile(const std::shared_ptr<CachedFile>& cachedFile);
  void DeleteCachedFileByID(CachedFileType type, engine::Guid id);
  // Deletes a model's file that proved unreadable, provided that the platform can be reached to fetch it again.
  void DropUnreadableModel(const CADFile& model);
  void DeleteCachedDirectory(const std::string& name);  // a folder of the current server cache

  // Scene colours of the user's own, for all servers ---------------------------------------------------
  void SaveCustomSceneColours(const std::vector<SceneColoursDefinition>& sceneColours);  // throws when it can't
  std::optional<std::vector<SceneColoursDefinition>> GetSceneColours() const;

  // No caller yet.
  bool IsDownloading() const { return transfers_ > 0; }

 private:
  enum class Fetch { IfMissing, IfNotFresh, Always };
  enum class Lookup { AskPlatform, Kept };  // for the record that a file belongs to
  // A download of the client's; whose outcome tells whether the file has arrived.
  using Download = std::function<engine::Job<Arrival>(WebClientManager&, const Path&, const ProgressCallback&)>;
  // How a file goes into the bookkeeping. `make` gives none when too little is known of it.
  struct Entry {
    CachedFileType type = CachedFileType::Data;
    engine::Guid id = {};
    std::function<std::shared_ptr<CachedFile>(Lookup)> make = nullptr;
    std::string name = {};  // for people
    bool mayBeOlder = true;
  };
  struct RunningTransfer;
  class ConnectionListener;

  FilePath Request(const FilePath& file, engine::DateTime date, Fetch fetch, const Download& download,
                   const ProgressCallback& progress, const Entry& entry);
  // Whether the file there is that record's.
  bool IsKept(const Path& file, CachedFileType type, engine::Guid id) const;
  // When the file has arrived, `whenArrived` has run. A transfer that was running already will do, unless
  // `isNewest` is given and denies it afterwards.
  Arrival TransferOnce(const Path& file, const Download& download, const ProgressCallback& progress = nullptr,
                       const std::function<void()>& whenArrived = nullptr,
                       const std::function<bool()>& isNewest = nullptr);
  void Record(const Entry& entry, Lookup lookup = Lookup::AskPlatform);
  Entry ExperienceEntry(engine::Guid modelID, engine::Guid experienceID, const FilePath& file, const std::string& name);
  template <class Record>
  static FilePath GiveLatest(std::shared_ptr<Record>& record, const Reply<std::shared_ptr<Record>>& listed,
                             const std::function<FilePath()>& kept,
                             const std::function<FilePath(bool mustFetch)>& request);
  std::string ReadText(const Path& file);
  std::shared_ptr<CADFile> KeptRecord(engine::Guid id);
  std::shared_ptr<CADFile> RecordWith(engine::Guid modelID, engine::Guid experienceID, Lookup lookup);
  template <class Listing>
  Arrival RefreshListing(const Path& file, const std::string& name, const Download& download,
                         Listing (*read)(std::string_view, const engine::XmlRead&) = &engine::ReadXml<Listing>);
  template <class Listing>
  std::optional<Listing> ReadListing(const Path& file,
                                     Listing (*read)(std::string_view,
                                                     const engine::XmlRead&) = &engine::ReadXml<Listing>);

  const std::shared_ptr<void> life_ = std::make_shared<char>();  // for calls that may come too late
  Path cacheRoot_, librariesFolder_;
  const std::shared_ptr<ServerCacheManager> servers_;  // a worker may still be making a cache
  const std::unique_ptr<KeptListing> keptListing_;
  std::atomic<int> transfers_ = 0;
  std::atomic<float> readProgress_ = 0;
  std::mutex transfersMutex_;
  std::map<Path, std::shared_ptr<RunningTransfer>> running_;
  std::unique_ptr<ConnectionListener> connection_;
};

// Answers one id of its own with a model that comes with the program.
class TutorialSupportedCacheManager : public FileCacheManager {
 public:
  using FileCacheManager::FileCacheManager;
  static engine::Guid TutorialD();  // another one in each run
  FilePath RequestCADModel(engine::Guid id, engine::DateTime date, ProgressCallback progressCallback,
                           bool isRefreshed) override;
};

}  // namespace brindlow
