#include "start/ConnectionCheck.h"

#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "start/DefaultPlatform.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectionValidationManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {

namespace {

constexpr double kLongestCheck = 30;

engine::Task<ConnectionState> CheckOnce(std::shared_ptr<WebClientManager> client, double secondsBetweenLooks) {
  ConnectionValidationManager& validation = ConnectionValidationManager::Instance();
  validation.StartOstrelValidateRequest(client);
  const double deadline = engine::Clock::Now() + kLongestCheck;
  do {
    co_await engine::Seconds(secondsBetweenLooks);
    if (validation.IsChecking() && engine::Clock::Now() >= deadline) validation.AbortValidateOstrel();
  } while (validation.IsChecking());
  if (validation.IsValid()) co_return ConnectionState::Valid;
  co_return validation.Error().ends_with("StartupInProgress.") ? ConnectionState::StartingUp : ConnectionState::Failed;
}

}  // namespace

engine::Task<ConnectionState> CheckConnection(std::shared_ptr<WebClientManager> client, double secondsBetweenLooks,
                                              bool mayRetry, double retryDelay) {
  ConnectionState state = co_await CheckOnce(client, secondsBetweenLooks);
  if (state == ConnectionState::StartingUp && mayRetry) {
    co_await engine::Seconds(retryDelay);
    state = co_await CheckOnce(client, secondsBetweenLooks);
  }
  co_return state;
}

engine::Task<> RefreshPreferences() {
  const auto useItsCache = [cache = Managers::Get<FileCacheManager>(), client = WebClientManager::Instance()] {
    if (cache) cache->UseCacheOf(client);
  };
  co_await engine::StartJob(useItsCache);
  PreferenceManager::Instance().BeginRefresh();
  co_await engine::Until([] { return !PreferenceManager::Instance().IsProcessing(); });
}

// The client goes off first, or it could call its own cache back.
engine::Task<> WorkOffline(std::shared_ptr<ServerCacheHandler> cache) {
  if (!WebClientManager::Instance()) WebClientManager::Create(DefaultPlatform());
  WebClientManager::Instance()->SetEnabled(false);
  Managers::Get<FileCacheManager>()->ChangeServerCache(cache);
  co_await RefreshPreferences();
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
}

}  // namespace brindlow
