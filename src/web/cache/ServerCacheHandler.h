#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Tasks.h"
#include "engine/data/Guid.h"
#include "web/cache/CachedFile.h"
#include "web/PlainFiles.h"

namespace brindlow {

// What one server cache keeps, as its file "cachedUnderstanding.dat" holds it.
struct ServerCachedFileListing {
  RECORD(ServerCachedFileListing, "ServerCachedFiles");
  engine::Guid ServerID;
  std::vector<std::string> KnownAliases;  // host names under which the server was reached
  std::vector<std::shared_ptr<CachedFile>> CachedFiles;
};

// The cache of one web platform server: a folder with its listings, its files and the bookkeeping of
// them. All members may be called on any thread. Changes are stored by a worker a moment later, and at
// the latest when this object ends; the file is replaced whole or not at all. Another program may use the same folder:
// what it has stored is taken over, not overwritten.
class ServerCacheHandler : public std::enable_shared_from_this<ServerCacheHandler> {
 public:
  // Opens what the folder holds, or begins an empty cache with the id, or a random one.
  static std::shared_ptr<ServerCacheHandler> Open(const std::filesystem::path& cacheFolder,
                                                  const std::filesystem::path& persistentFolder,
                                                  engine::Guid serverID = {});
  ~ServerCacheHandler();
  static bool IsServerCache(const std::filesystem::path& folder);

  engine::Guid ServerID() const;
  // The first host name under which the server was reached, or its IP address while there is none. "Unknown server"
  // after the list was lost, until the server is reached again.
  std::string ServerName() const;
  std::vector<std::string> AlternativeServerNames() const;
  void AddServerCacheAlias(const std::string& serverAlias);
  bool ServerCacheHasAlias(const std::string& serverAlias) const;
  // Gives the cache another id and moves its folders. False, and nothing changed, when that can't be done.
  bool AlterServerCache(engine::Guid newServerID, const std::filesystem::path& newCacheFolder,
                        const std::filesystem::path& newPersistentFolder);

  std::filesystem::path CachePath() const;
  std::filesystem::path ProjectsFile() const { return CachePath() / "projects.dat"; }
  std::filesystem::path ModelsFile() const { return CachePath() / "models.dat"; }
  std::filesystem::path GuidesFile() const { return CachePath() / "guides.dat"; }
  std::filesystem::path PanoramasFile() const { return CachePath() / "PanoramicPackages.dat"; }
  std::filesystem::path ScansFile() const { return CachePath() / kScanListing; }
  std::filesystem::path PreferencesFile() const { return CachePath() / "preferences.dat"; }  // the site's switches

  // Of the model listing as it was downloaded last; empty when none is known.
  std::string Checksum() const;
  void UpdateChecksumValue(const std::string& checksumValue);

  bool HasCachedData() const;
  bool HasCachedProjects() const { return std::filesystem::exists(ProjectsFile()); }

  // Where the file of a record is, or goes when it is fetched. Records may share a name: the second to come has its
  // file under `ownName`.
  std::filesystem::path PlaceOf(CachedFileType type, engine::Guid id, const std::filesystem::path& name,
                                const std::filesystem::path& ownName);
  // An entry of the same kind and id is replaced in its place. One of another record for the same file goes: what it
  // stood for was overwritten.
  void AddToCachedUnderstanding(std::shared_ptr<CachedFile> cachedFile);
  void RemoveFromCachedUnderstanding(const std::shared_ptr<CachedFile>& cachedFile);
  std::shared_ptr<CachedFile> GetCachedFileByID(CachedFileType type, const std::string& id) const;
  bool GetCachedStatus(CachedFileType type, const std::string& id) const;
  // Whether a layout or guide is here with all that its package names.
  bool IsWhole(CachedFileType type, const std::string& id) const;
  bool Has(const PackageNeed& need) const;
  void DropNeed(CachedFileType type, const std::string& id, const PackageNeed& need);  // the platform lacks it too
  std::vector<std::shared_ptr<CachedFile>> ListedFiles() const;
  std::vector<std::shared_ptr<CachedFile>> GetListOfAllCachedFiles();  // drops entries whose file is gone
  void GetTotals(int& fileCount, int& kilobytes) const;

  // Records of the caller's own. Those of models list what is kept with them, with the dates of the kept copies.
  CADFiles GetCachedModels() const;
  std::shared_ptr<CADFile> GetModelByID(engine::Guid id) const;
  std::vector<std::shared_ptr<Experience>> GetCachedExperiences() const;  // those that a user may pick
  std::vector<std::shared_ptr<Guide>> GetCachedGuides() const;
  std::vector<std::shared_ptr<PanoramicFile>> GetCachedPanoramicFiles() const;
  CADFiles GetCachedScans() const;

  // Deletes everything in the folder. Without `announceCacheChanges` the bookkeeping file too.
  void ClearCache(bool announceCacheChanges);
  void Flush();  // stores what has not been stored yet, on this thread

  // Raised on the main thread.
  engine::Event<> CachedModelListingChanged, CachedExperienceListingChanged, CachedGuideListingChanged,
      CachedPanoramicListingChanged, CachedScanListingChanged;

  // No caller yet.
  bool HasCachedModels() const;
  bool HasCachedGuides() const { return std::filesystem::exists(GuidesFile()); }
  bool HasCachedPanoramics() const { return std::filesystem::exists(PanoramasFile()); }

 private:
  using Key = std::pair<CachedFileType, std::string>;
  ServerCacheHandler(std::filesystem::path cacheFolder, std::filesystem::path persistentFolder);
  static Key KeyOf(const CachedFile& file) { return {file.FileType, file.Guid()}; }
  // With the mutex held.
  void Put(std::shared_ptr<CachedFile> entry);
  CADFiles ModelsWithKept(const std::vector<std::shared_ptr<CachedFile>>& entries) const;

  void Read(engine::Guid serverID);
  ServerCachedFileListing ReadStored() const;
  void TakeOver(ServerCachedFileListing stored);
  void TakeBackUnlistedFiles();
  void RebuildIndex();
  void Remove(const std::set<std::shared_ptr<CachedFile>>& files);
  void StoreSoon();
  void Announce(std::vector<CachedFileType> types);
  engine::Event<>* ChangeEvent(CachedFileType type);
  std::pair<std::string, std::vector<std::string>> Names() const;
  template <class Entry, class Take>
  auto Collect(CachedFileType type, Take take) const;

  mutable std::mutex mutex_;  // for all below
  std::filesystem::path cacheFolder_, persistentFolder_;
  std::string checksum_;
  ServerCachedFileListing listing_;
  std::map<Key, std::shared_ptr<CachedFile>> index_;
  std::map<std::string, Key> owners_;  // by the file: whose it is, or becomes when it has been fetched
  uint64_t changes_ = 0, stored_ = 0;
  bool isStoring_ = false;
  std::mutex storeMutex_;                     // held while the file is written
  std::filesystem::file_time_type storedAt_;  // the file as this program knows it; with the store mutex
};

}  // namespace brindlow
