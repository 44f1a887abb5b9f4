/*
 * Checks the platform connection in coroutines and switches the program between online and kept
 * data. CheckConnection runs CheckOnce once or twice; CheckOnce starts a request and polls the
 * shared ConnectionValidationManager, whose state Outcome turns into a ConnectionState.
 * WorkOffline swaps the server cache and then goes through RefreshPreferences, so both ways reload
 * the preferences by the same steps.
 */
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

// Meant for when no check is running. Only the ending of the error text tells a platform that is
// starting up from one that failed.
ConnectionState Outcome() {
  const ConnectionValidationManager& validation = ConnectionValidationManager::Instance();
  if (validation.IsValid()) return ConnectionState::Valid;
  return validation.Error().ends_with("StartupInProgress.") ? ConnectionState::StartingUp : ConnectionState::Failed;
}

engine::Task<ConnectionState> CheckOnce(std::shared_ptr<WebClientManager> client, double secondsBetweenLooks) {
  ConnectionValidationManager& validation = ConnectionValidationManager::Instance();
  validation.StartOstrelValidateRequest(client);
  const double deadline = engine::Clock::Now() + kLongestCheck;
  // Waits before the first look, so even a quick answer takes one interval. The deadline is tested
  // at a look only: with looks every 4 s, an unanswered check is aborted at 32 s.
  do {
    co_await engine::Seconds(secondsBetweenLooks);
    if (validation.IsChecking() && engine::Clock::Now() >= deadline) validation.AbortValidateOstrel();
  } while (validation.IsChecking());
  co_return Outcome();
}

}  // namespace

engine::Task<ConnectionState> CheckConnection(std::shared_ptr<WebClientManager> client, double secondsBetweenLooks,
                                              bool mayRetry, double retryDelay) {
  ConnectionState state = co_await CheckOnce(client, secondsBetweenLooks);
  if (state == ConnectionState::StartingUp && mayRetry) {
    const double retryAt = engine::Clock::Now() + retryDelay;
    // Ends at retryAt, or sooner if the shared outcome changes: with a delay of 5 s and a change
    // after 2 s, the result is returned at about 2 s and no second request goes out.
    co_await engine::Until([=] { return engine::Clock::Now() >= retryAt || Outcome() != ConnectionState::StartingUp; });
    if (Outcome() != ConnectionState::StartingUp) co_return Outcome();  // given up meanwhile
    state = co_await CheckOnce(client, secondsBetweenLooks);
  }
  co_return state;
}

engine::Task<> RefreshPreferences() {
  // The cache and the client are fetched here, before the job starts, and captured for it. Without
  // a cache the job does nothing.
  const auto useItsCache = [cache = Managers::Get<FileCacheManager>(), client = WebClientManager::Instance()] {
    if (cache) cache->UseCacheOf(client);
  };
  // Awaited before the refresh begins, so that the refresh finds the client's cache in use.
  co_await engine::StartJob(useItsCache);
  PreferenceManager::Instance().BeginRefresh();
  co_await engine::Until([] { return !PreferenceManager::Instance().IsProcessing(); });
}

// The client goes off first, or it could call its own cache back.
engine::Task<> WorkOffline(std::shared_ptr<ServerCacheHandler> cache) {
  // There must be a client to switch off, so one is made for the default platform if need be.
  if (!WebClientManager::Instance()) WebClientManager::Create(DefaultPlatform());
  WebClientManager::Instance()->SetEnabled(false);
  Managers::Get<FileCacheManager>()->ChangeServerCache(cache);
  co_await RefreshPreferences();
  // Comes last, so that listeners find the new cache and the refreshed preferences in place.
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
}

}  // namespace brindlow
