#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "web/Arrival.h"
#include "web/cache/ServerCacheHandler.h"

namespace brindlow {

class WebClientManager;

// The caches of all web platform servers that were ever reached, and the one in use. Any thread.
class ServerCacheManager {
 public:
  // `onCacheChanged` is called, on the changing thread, when another server cache becomes current.
  ServerCacheManager(std::filesystem::path cacheRoot, std::filesystem::path persistentRoot,
                     std::function<void()> onCacheChanged);
  ~ServerCacheManager();  // stores all lists

  std::vector<std::shared_ptr<ServerCacheHandler>> ServerCacheHandlers() const;
  std::shared_ptr<ServerCacheHandler> CurrentServerCache() const;  // none before the first server
  std::vector<std::shared_ptr<ServerCacheHandler>> GetAllCachesWithContent() const;

  // True when another cache became current. `isWanted` is asked last, and may call it off.
  bool UseServerCache(const std::shared_ptr<ServerCacheHandler>& serverCacheHandler,
                      const std::function<bool()>& isWanted = nullptr);
  bool UseServerCache(engine::Guid serverID, const std::string& serverAlias);
  // That of the server which the client has reached, while it is the one in use.
  void UseCacheOf(const std::shared_ptr<WebClientManager>& client);
  // The cache with that id, else the one that was reached under the alias, else a new one. None when that can't be
  // made. May wait for the disk.
  std::shared_ptr<ServerCacheHandler> CacheOf(engine::Guid serverID, const std::string& serverAlias);
  Arrival Failure() const;  // for what can't be fetched without a cache

  void ClearAllServerCaches();
  bool IsDirectoryServerCache(const std::filesystem::path& directory) const;

 private:
  void FindExistingServerCaches();
  std::shared_ptr<ServerCacheHandler> FindOrMake(engine::Guid serverID, const std::string& serverAlias);

  std::filesystem::path cacheRoot_, persistentRoot_;
  std::function<void()> onCacheChanged_;
  std::mutex makeMutex_;  // held while a cache is looked for or made
  mutable std::mutex mutex_;
  std::vector<std::shared_ptr<ServerCacheHandler>> handlers_;
  std::shared_ptr<ServerCacheHandler> current_;
  Arrival failure_;  // of the last cache that was to be made
};

}  // namespace brindlow
