/*
 * Keeps a site's preferences as a map from names to texts and converts a value each time it is
 * asked for. BeginRefresh starts one routine on the main thread, which has a worker get the
 * platform's list or the kept one and then swaps the map. Only the map is guarded by the mutex, as
 * values may be read on other threads; the error text and the processing flag are not.
 */
#include "web/PreferenceManager.h"

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "engine/data/Xml.h"
#include "shell/ColorExtensions.h"
#include "shell/Diagnostics.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace {

using List = std::vector<Preference>;

// A client that is enabled has its own server's cache. Otherwise the current server's is used, so
// that kept preferences can be found offline.
std::shared_ptr<ServerCacheHandler> CacheOf(const WebClientManager& client) {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  if (!cache) return nullptr;
  return client.IsEnabled() ? cache->CacheOf(client) : cache->CurrentServerCache();
}

// A failure is only logged, since the fetched list can still be used in this run.
void Keep(const ServerCacheHandler& cache, const List& list) {
  try {
    engine::WriteXmlFile(cache.PreferencesFile(), list);
  } catch (const std::exception& error) {
    engine::Log::Warning("[Preferences] The site's preferences can't be kept: {}", error.what());
  }
}

// None if the file is missing or unreadable. A kept list without entries is a result all the same.
std::optional<List> ReadKept(const ServerCacheHandler& cache) {
  try {
    if (std::filesystem::exists(cache.PreferencesFile())) return engine::ReadXmlFile<List>(cache.PreferencesFile());
  } catch (const std::exception& error) {
    engine::Log::Warning("[Preferences] {}", error.what());
  }
  return std::nullopt;
}

// The platform's list, else the one that was kept. The error is the platform's in either case. On a worker.
Reply<List> NewestList(WebClientManager& client) {
  Reply<List> reply = client.GetPreferencesAsync().Result();
  const std::shared_ptr<ServerCacheHandler> cache = CacheOf(client);
  if (!cache) return reply;
  if (reply)
    Keep(*cache, *reply.Result);
  else
    reply.Result = ReadKept(*cache);
  return reply;
}

}  // namespace

PreferenceManager& PreferenceManager::Instance() {
  static PreferenceManager instance;
  return instance;
}

void PreferenceManager::BeginRefresh() {
  if (isProcessing_) return;
  // Set before the routine starts, so that a second call returns early even if the first is still
  // at its beginning.
  isProcessing_ = true;
  engine::StartRoutine(Refresh());
}

engine::Routine PreferenceManager::Refresh() {
  try {
    co_await Fetch();
  } catch (const std::exception& error) {
    // Catching here lets the lines below run after a failure too. Otherwise the flag would stay
    // set and block later refreshes.
    lastError_ = std::string("Exception: ") + error.what();
  }
  // Cleared before the event, so a handler can begin another refresh.
  isProcessing_ = false;
  OnPreferencesChanged();
}

engine::Task<> PreferenceManager::Fetch() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client) throw std::runtime_error("no web platform is chosen");
  const auto ask = [client] { return NewestList(*client); };
  const Reply<List> reply = co_await engine::StartJob(ask);
  // The answer belongs to the former platform, so it is dropped before any member changes and the
  // new one is asked.
  if (client != WebClientManager::Instance()) {  // another platform was chosen meanwhile
    co_await Fetch();
    co_return;
  }
  lastError_ = reply.Error;
  // If the former client is gone, lock() gives null, which also counts as another platform.
  const bool isOtherPlatform = client != client_.lock();
  client_ = client;
  if (!reply) {
    // Another platform's entries must not hold here. After a failed call to the same, enabled
    // platform the old ones stay.
    if (isOtherPlatform || !client->IsEnabled()) SetEntries({});
    VerboseDebug::Log("[Preferences] No Client Preferences are available");
    co_return;
  }
  Entries entries;
  // emplace keeps the first of several entries with one name: of Tools=true and Tools=false, true
  // holds.
  for (const Preference& preference : *reply.Result) entries.emplace(preference.Name, preference.Value);
  const size_t count = entries.size();
  SetEntries(std::move(entries));
  // Must follow SetEntries, as IsVerboseDebug reads the new entries. It takes the mutex too, so
  // the lock can't be held here.
  VerboseDebug::SetVerboseMode(IsVerboseDebug());
  VerboseDebug::Log("[Preferences] Obtained {} Client Preferences", count);
}

void PreferenceManager::SetEntries(Entries entries) {
  std::lock_guard lock(mutex_);
  preferences_ = std::move(entries);
}

// Gives a copy, which stays valid when a refresh replaces the map after the lock has ended.
std::optional<std::string> PreferenceManager::EntryValue(std::string_view name) const {
  std::lock_guard lock(mutex_);
  const auto found = preferences_.find(name);
  return found == preferences_.end() ? std::nullopt : std::optional(found->second);
}

bool PreferenceManager::BoolValue(std::string_view name, bool fallback) const {
  return engine::ParseBool(StringValue(name, "")).value_or(fallback);
}

float PreferenceManager::FloatValue(std::string_view name, float fallback) const {
  return engine::ParseFloat(StringValue(name, "")).value_or(fallback);
}

std::string PreferenceManager::StringValue(std::string_view name, const std::string& fallback) const {
  return EntryValue(name).value_or(fallback);
}

std::optional<engine::Color> PreferenceManager::ColorValue(std::string_view name,
                                                           std::optional<engine::Color> fallback) const {
  // The number sign may be left out: "FF0000" and "#FF0000" are read alike.
  const std::string text = StringValue(name, "");
  const std::optional<engine::Color> colour = ColorExtensions::FromHtml(text.starts_with('#') ? text : "#" + text);
  return colour ? colour : fallback;
}

bool PreferenceManager::UsePagedModelListing() const {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  // Kept entries may ask for paging while the client is off, hence the test of the client first.
  return client && client->IsEnabled() && IsTrue("UsePagedModelListing");
}

int PreferenceManager::ModelListingTimeoutSeconds() const {
  constexpr float kDay = 86400;
  const float seconds = FloatValue("ModelListingWebCallTimeoutSeconds", 0);
  // Limited before the cast, so that a huge value can't exceed an int: 100000 gives 86400 and 90.7
  // gives 90. Zero and negative values give 0.
  return seconds > 0 ? static_cast<int>(std::min(seconds, kDay)) : 0;
}

}  // namespace brindlow
