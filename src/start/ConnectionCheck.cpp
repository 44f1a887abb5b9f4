#include "start/ConnectionCheck.h"

#include "web/ConnectionValidationManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {

namespace {

constexpr double kLongestCheck = 30, kErrorDelay = 5;

engine::Task<ConnectionState> CheckOnce(double secondsBetweenLooks) {
  ConnectionValidationManager& validation = ConnectionValidationManager::Instance();
  validation.StartOstrelValidateRequest();
  const double deadline = engine::Clock::Now() + kLongestCheck;
  do {
    co_await engine::Seconds(secondsBetweenLooks);
    if (validation.IsChecking() && engine::Clock::Now() >= deadline) validation.AbortValidateOstrel();
  } while (validation.IsChecking());
  if (validation.IsValid()) co_return ConnectionState::Valid;
  co_return validation.Error().ends_with("StartupInProgress.") ? ConnectionState::StartingUp : ConnectionState::Failed;
}

}  // namespace

engine::Task<ConnectionState> CheckConnection(double secondsBetweenLooks, bool mayRetry, double retryDelay) {
  ConnectionState state = co_await CheckOnce(secondsBetweenLooks);
  if (state == ConnectionState::StartingUp && mayRetry) {
    co_await engine::Seconds(retryDelay);
    state = co_await CheckOnce(secondsBetweenLooks);
  }
  if (state == ConnectionState::Failed) co_await engine::Seconds(kErrorDelay);
  co_return state;
}

engine::Task<> RefreshPreferences() {
  PreferenceManager::Instance().BeginRefresh();
  co_await engine::Until([] { return !PreferenceManager::Instance().IsProcessing(); });
}

}  // namespace brindlow
