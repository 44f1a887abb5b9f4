#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "web/cache/ServerCacheHandler.h"

namespace brindlow {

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

  // True when another cache became current.
  bool UseServerCache(const std::shared_ptr<ServerCacheHandler>& serverCacheHandler);
  // The cache with that id, else the one that was reached under the alias, else a new one.
  bool UseServerCache(engine::Guid serverID, const std::string& serverAlias);

  void ClearAllServerCaches();
  bool IsDirectoryServerCache(const std::filesystem::path& directory) const;

 private:
  void FindExistingServerCaches();
  std::shared_ptr<ServerCacheHandler> FindOrMake(engine::Guid serverID, const std::string& serverAlias);

  std::filesystem::path cacheRoot_, persistentRoot_;
  std::function<void()> onCacheChanged_;
  mutable std::mutex mutex_;
  std::vector<std::shared_ptr<ServerCacheHandler>> handlers_;
  std::shared_ptr<ServerCacheHandler> current_;
};

}  // namespace brindlow
