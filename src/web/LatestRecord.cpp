/*
 * Asks the current platform client for one experience or guide and decides whether two dates mean
 * the same saved version. Both lookups wait for the client's answer and pass its error on without
 * a result, so a record that is gone, which is a null result, stays distinct from a failed call.
 */
#include "web/LatestRecord.h"

#include <algorithm>
#include <cstdlib>

#include "web/WebClientManager.h"

namespace brindlow {

Reply<std::shared_ptr<Experience>> LatestRecordOf(engine::Guid modelId, const Experience& known) {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client || !client->IsEnabled()) return {{}, kWorkingOffline};
  const Reply<std::shared_ptr<CADFile>> model = client->GetCADFileAsync(modelId, /*includeThumbnail*/ false).Result();
  if (!model) return {{}, model.Error};
  const std::shared_ptr<Experience> found = known.Id.IsEmpty() ? (*model.Result)->GetExperienceByName(known.Name)
                                                               : (*model.Result)->GetExperienceByID(known.Id);
  // Copied, so the caller's record is separate from the one the fetched model holds.
  return {found ? std::make_shared<Experience>(*found) : nullptr, ""};
}

Reply<std::shared_ptr<Guide>> LatestRecordOf(const Guide& known) {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client || !client->IsEnabled()) return {{}, kWorkingOffline};
  const Reply<std::vector<std::shared_ptr<Guide>>> guides = client->GetGuidesAsync().Result();
  if (!guides) return {{}, guides.Error};
  const auto found = std::ranges::find_if(*guides.Result, [&](const std::shared_ptr<Guide>& guide) {
    return known.Id.IsEmpty() ? guide->Name == known.Name && guide->FolderId == known.FolderId : guide->Id == known.Id;
  });
  return {found == guides.Result->end() ? nullptr : *found, ""};
}

// Compares whole seconds. If `own` names no zone, a gap that two time zones can explain passes
// too: a multiple of 900 s, up to the 26 hours between UTC-12 and UTC+14. So 5 h 30 min (19800 s,
// 22 quarters) is the same version and 19801 s is not.
bool AreSameVersion(engine::DateTime own, engine::DateTime shared) {
  constexpr int64_t kQuarterHour = 15 * 60, kFarthestZones = 26 * 60 * 60;
  const int64_t seconds =
      std::abs(own.UtcTicks() / engine::DateTime::kSecond - shared.UtcTicks() / engine::DateTime::kSecond);
  const bool namesZone = own.GetZone() != engine::DateTime::Zone::Unknown;
  return namesZone ? seconds == 0 : seconds % kQuarterHour == 0 && seconds <= kFarthestZones;
}

}  // namespace brindlow
