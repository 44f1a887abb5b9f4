// The record of something that people open, change and save again, as the platform lists it now. Both calls block: for
// workers. The reply has no record when the platform no longer lists it, and no result when it did not say.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "web/records/Guide.h"
#include "web/records/ModelAdditionalFile.h"
#include "web/Reply.h"

namespace brindlow {

// Found by the id; without one an experience by its name, and a guide by name and folder.
Reply<std::shared_ptr<Experience>> LatestRecordOf(engine::Guid modelId, const Experience& known);
Reply<std::shared_ptr<Guide>> LatestRecordOf(const Guide& known);

// By the platform's date, as two programs read it: where it names no zone, each takes it for its own local time.
bool AreSameVersion(engine::DateTime own, engine::DateTime shared);

// Looked at before `opened` is saved in its place.
struct CopyToReplace {
  std::optional<engine::DateTime> NewerCopy;  // somebody has saved one since: the user must be asked
  std::string Error;                          // it can't be told, so nothing may be replaced
};

template <class Record>
CopyToReplace CompareWithLatest(const Record& opened, const Reply<std::shared_ptr<Record>>& latest) {
  if (!latest) return {.Error = "Nothing was saved, as the newest version can't be looked up.\n" + latest.Error};
  const std::shared_ptr<Record>& listed = *latest.Result;
  if (!listed) return {};
  // A session's presenter may have told the open copy's date from another time zone.
  using Zone = engine::DateTime::Zone;
  const bool isTold = listed->ModifiedDate.GetZone() == Zone::Unknown && opened.ModifiedDate.GetZone() != Zone::Unknown;
  const bool isNewer =
      isTold ? !AreSameVersion(listed->ModifiedDate, opened.ModifiedDate) : listed->ModifiedDate > opened.ModifiedDate;
  return isNewer ? CopyToReplace{.NewerCopy = listed->ModifiedDate} : CopyToReplace();
}

// The date that the platform gives the package that was just uploaded; none if somebody has saved another one since.
template <class Record>
std::optional<engine::DateTime> DateOfUpload(const std::shared_ptr<Record>& listed, size_t uploadedBytes) {
  const bool isMine = listed && listed->FileSize == static_cast<int64_t>(uploadedBytes);
  return isMine ? std::optional(listed->ModifiedDate) : std::nullopt;
}

}  // namespace brindlow
