/*
 * Holds the software list of the current web platform and words a warning when an entry's version
 * differs from the application's. BeginRefresh starts Refresh, which waits for Fetch and then
 * calls the action, whether or not the fetch succeeded. TakeCompatibilityWarning works on the list
 * held at that moment, so callers who need a fresh one ask from the action.
 */
#include "start/SoftwareVersionManager.h"

#include "engine/core/Log.h"
#include "shell/LogHeader.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Log;

SoftwareVersionManager& SoftwareVersionManager::Instance() {
  static SoftwareVersionManager instance;
  return instance;
}

void SoftwareVersionManager::BeginRefresh(std::function<void()> completeAction) {
  if (isProcessing_) return;
  isProcessing_ = true;
  hasShown_[0] = hasShown_[1] = false;
  engine::StartRoutine(Refresh(std::move(completeAction)));
}

// Catching the failure here lets isProcessing_ be reset; if it stayed true, every later refresh
// would be ignored. It is reset before the action runs, so the action may begin another refresh.
engine::Routine SoftwareVersionManager::Refresh(std::function<void()> completeAction) {
  error_.clear();
  try {
    co_await Fetch();
  } catch (const std::exception& error) {
    error_ = error.what();
    Log::Warning("Failed to obtain Server Software listing from current Ostrel");
  }
  isProcessing_ = false;
  if (!error_.empty()) Log::Error("RequestServerSoftware Error = {}", error_);
  if (completeAction) completeAction();
}

engine::Task<> SoftwareVersionManager::Fetch() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client) throw std::runtime_error("no web platform is chosen");
  Reply<ServerSoftwareDataList> reply = co_await client->GetServerSoftwareDataListAsync();
  // This reply describes the former platform and is dropped. The nested call asks the new one and
  // sets all the fields itself, so nothing may follow it here.
  if (client != WebClientManager::Instance()) {  // another platform was chosen meanwhile
    co_await Fetch();
    co_return;
  }
  // If the former client is gone, lock() gives null, which also counts as another platform.
  const bool isOtherPlatform = client != client_.lock();
  if (reply)
    entries_ = std::move(reply.Result->List);
  else if (isOtherPlatform)
    entries_.clear();
  client_ = client;
  error_ = reply.Error;
}

// The pointer leads into entries_ and is good only until a refresh replaces or clears the list.
const ServerSoftwareDataElement* SoftwareVersionManager::GetSoftwareDataByType(SoftwareType type) const {
  const std::string_view name = type == SoftwareType::Ostrel ? "WebApplication" : "Pelagon";
  for (const ServerSoftwareDataElement& entry : entries_)
    if (entry.Name == name) return &entry;
  return nullptr;
}

std::optional<std::string> SoftwareVersionManager::TakeCompatibilityWarning(SoftwareType type) {
  constexpr auto kDetail = VersionNumberData::DetailLevel::Release;
  // The enum value is the index: Ostrel is 0 and Pelagon 1. A further type would need a longer
  // array.
  bool& hasShown = hasShown_[static_cast<int>(type)];
  const std::optional<VersionNumberData> app = VersionNumberData::Create(ApplicationVersion());
  if (hasShown || !app) return std::nullopt;
  const ServerSoftwareDataElement* entry = GetSoftwareDataByType(type);
  const auto other = entry ? VersionNumberData::Create(entry->Version) : std::nullopt;
  if (!other || app->Compare(*other, kDetail) == 0) return std::nullopt;
  // Set only when a text is really returned: an unknown version doesn't use up the warning.
  hasShown = true;
  return GetCompatibilityWarningText(type, kDetail, *app, other);
}

std::string SoftwareVersionManager::GetCompatibilityWarningText(SoftwareType software,
                                                                VersionNumberData::DetailLevel detail,
                                                                const VersionNumberData& app,
                                                                const std::optional<VersionNumberData>& other) {
  const bool isPelagon = software == SoftwareType::Pelagon;
  return fmt::format(
      "This app and {} are of different version numbers.\nThis may result in compatibility problems.\n"
      "App version: {}\n{} version: {}",
      isPelagon ? "the Collaboration Software" : "the connected Ostrel", app.GetDisplayString(detail),
      isPelagon ? "Collaboration Software" : "Ostrel", other ? other->GetDisplayString(detail) : "Unknown");
}

}  // namespace brindlow
