#include "web/cache/ServerCacheManager.h"

#include "engine/core/Log.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace fs = std::filesystem;

ServerCacheManager::ServerCacheManager(fs::path cacheRoot, fs::path persistentRoot,
                                       std::function<void()> onCacheChanged)
    : cacheRoot_(std::move(cacheRoot)),
      persistentRoot_(std::move(persistentRoot)),
      onCacheChanged_(std::move(onCacheChanged)) {
  FindExistingServerCaches();
}

ServerCacheManager::~ServerCacheManager() {
  // A worker that is still storing a list keeps its handler alive. Flushing here ensures that the next manager reads
  // complete lists.
  for (const auto& handler : handlers_) handler->Flush();
}

void ServerCacheManager::FindExistingServerCaches() {
  for (const fs::directory_entry& folder : fs::directory_iterator(cacheRoot_)) {
    std::error_code ignored;
    if (!folder.is_directory(ignored)) continue;
    if (!ServerCacheHandler::IsServerCache(folder)) {
      engine::Log::Error("Found Potential Server Cache {}, However Does Not Contain Cache Understanding",
                         fs::absolute(folder).string());
      continue;
    }
    try {
      handlers_.push_back(ServerCacheHandler::Open(folder, persistentRoot_ / folder.path().filename()));
    } catch (const std::exception& error) {
      engine::Log::Error("The cache {} can't be used: {}", folder.path().string(), error.what());
    }
  }
  if (!handlers_.empty()) current_ = handlers_.front();
}

Arrival ServerCacheManager::Failure() const {
  std::lock_guard lock(mutex_);
  return failure_;
}

std::vector<std::shared_ptr<ServerCacheHandler>> ServerCacheManager::ServerCacheHandlers() const {
  std::lock_guard lock(mutex_);
  return handlers_;
}

std::shared_ptr<ServerCacheHandler> ServerCacheManager::CurrentServerCache() const {
  std::lock_guard lock(mutex_);
  return current_;
}

std::vector<std::shared_ptr<ServerCacheHandler>> ServerCacheManager::GetAllCachesWithContent() const {
  auto handlers = ServerCacheHandlers();
  std::erase_if(handlers, [](const auto& handler) { return !handler->HasCachedData(); });
  return handlers;
}

bool ServerCacheManager::UseServerCache(const std::shared_ptr<ServerCacheHandler>& serverCacheHandler,
                                        const std::function<bool()>& isWanted) {
  {
    std::lock_guard lock(mutex_);
    if (isWanted && !isWanted()) return false;
    if (current_ && serverCacheHandler && current_->ServerID() == serverCacheHandler->ServerID()) return false;
    current_ = serverCacheHandler;
  }
  onCacheChanged_();
  return true;
}

bool ServerCacheManager::UseServerCache(engine::Guid serverID, const std::string& serverAlias) {
  return UseServerCache(CacheOf(serverID, serverAlias));
}

void ServerCacheManager::UseCacheOf(const std::shared_ptr<WebClientManager>& client) {
  const auto isInUse = [&] { return client->IsEnabled() && client == WebClientManager::Instance(); };
  if (client && client->WasReached() && isInUse())
    UseServerCache(CacheOf(client->ServerID(), client->HostName()), isInUse);
}

std::shared_ptr<ServerCacheHandler> ServerCacheManager::CacheOf(engine::Guid serverID, const std::string& serverAlias) {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  if (current && current->ServerID() == serverID) {
    current->AddServerCacheAlias(serverAlias);  // it may have been found without its names
    return current;
  }
  const std::lock_guard turn(makeMutex_);
  try {
    const std::shared_ptr<ServerCacheHandler> handler = FindOrMake(serverID, serverAlias);
    handler->AddServerCacheAlias(serverAlias);
    return handler;
  } catch (const std::exception& error) {
    // None then: the files of this server have no place in the cache of another.
    engine::Log::Error("There is no cache for {}: {}", serverAlias, error.what());
    if (const auto* failure = dynamic_cast<const std::system_error*>(&error)) {
      std::lock_guard lock(mutex_);
      failure_ = Arrival::NotStored(failure->code());
    }
  }
  return nullptr;
}

std::shared_ptr<ServerCacheHandler> ServerCacheManager::FindOrMake(engine::Guid serverID,
                                                                   const std::string& serverAlias) {
  const auto handlers = ServerCacheHandlers();
  const auto find = [&](auto test) {
    const auto found = std::find_if(handlers.begin(), handlers.end(), test);
    return found == handlers.end() ? nullptr : *found;
  };
  if (const auto known = find([&](const auto& h) { return h->ServerID() == serverID; })) return known;
  if (const auto reached = find([&](const auto& h) { return h->ServerCacheHasAlias(serverAlias); })) {
    // Where the folder of the new id can't be taken, the server begins a cache of its own.
    const std::string name = serverID.ToText();
    if (serverID.IsEmpty()) return reached;
    if (reached->AlterServerCache(serverID, cacheRoot_ / name, persistentRoot_ / name)) {
      reached->Flush();  // at once, with the new id
      return reached;
    }
  }
  const engine::Guid id = serverID.IsEmpty() ? engine::Guid::New() : serverID;
  const auto made = ServerCacheHandler::Open(cacheRoot_ / id.ToText(), persistentRoot_ / id.ToText(), id);
  std::lock_guard lock(mutex_);
  handlers_.push_back(made);
  return made;
}

void ServerCacheManager::ClearAllServerCaches() {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  for (const auto& handler : ServerCacheHandlers()) handler->ClearCache(handler == current);
}

bool ServerCacheManager::IsDirectoryServerCache(const fs::path& directory) const {
  const auto handlers = ServerCacheHandlers();
  return std::any_of(handlers.begin(), handlers.end(),
                     [&](const auto& handler) { return handler->CachePath() == fs::absolute(directory); });
}

}  // namespace brindlow
