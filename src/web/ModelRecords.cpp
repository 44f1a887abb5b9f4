/*
 * Keeps the model records seen so far, by id, and fetches those that are missing. Acquire answers
 * from the map or else through the file cache manager, while Refresh goes straight to the web
 * client. A change of connection empties the map, so records of one platform or user are not
 * served to the next.
 */
#include "web/ModelRecords.h"

#include "engine/core/Log.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Log;

namespace {

// As it now stands on the platform.
engine::Task<std::shared_ptr<CADFile>> FetchLatest(engine::Guid id) {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client || !client->IsEnabled()) co_return nullptr;
  const auto reply = co_await client->GetCADFileAsync(id, false);
  // A failed request and a model that is not listed both end as null.
  co_return reply.Result.value_or(nullptr);
}

}  // namespace

ModelRecords& ModelRecords::Instance() {
  static ModelRecords& records = *new ModelRecords;  // never destroyed: thumbnails must not outlive the renderer
  return records;
}

// A change of the platform or user invalidates the known records.
ModelRecords::ModelRecords() {
  ApplicationManager::Instance().OstrelConnectionChanged.Add(this, &ModelRecords::Clear);
}

std::shared_ptr<CADFile> ModelRecords::Find(engine::Guid id) const {
  const auto found = records_.find(id);
  return found == records_.end() ? nullptr : found->second;
}

// The first record for an id stays: emplace does not replace one that is already there.
void ModelRecords::Capture(const std::shared_ptr<CADFile>& file) {
  if (file)
    records_.emplace(file->Id, file);
  else
    Log::Error("In EnsureCADFileCapturedInPagedCache, CADFile was null");
}

engine::Task<AcquireCADFileResult> ModelRecords::Acquire(engine::Guid id, bool includeThumbnail,
                                                         bool forceAcquisition) {
  if (forceAcquisition) {
    Log::Info("In Paged Mode, forceAcquisition True, CADFile: {}, attempting to obtain from Web...", id.ToText());
  } else {
    // A known record is returned without any request, whatever includeThumbnail says.
    if (std::shared_ptr<CADFile> known = Find(id)) co_return AcquireCADFileResult{.CADFile = std::move(known)};
    Log::Warning("In Paged Mode, CADFile missing: {}, attempting to obtain from Web...", id.ToText());
  }
  const auto find = [cache = Managers::Get<FileCacheManager>(), id, includeThumbnail] {
    return cache ? cache->FindRecord(id, includeThumbnail) : Reply<std::shared_ptr<CADFile>>{{}, kWorkingOffline};
  };
  const Reply<std::shared_ptr<CADFile>> reply = co_await engine::StartJob(find);
  // Three outcomes follow: no result is a failure, a null result means there is no such model, and
  // a record may still come with an error text. In that last case it is returned along with the
  // text but not captured, so callers must look at Error even when they get a file.
  if (!reply) co_return AcquireCADFileResult{.Error = reply.Error};
  if (!*reply.Result) co_return AcquireCADFileResult{.Error = "The web service has no such model."};
  if (reply.Error.empty()) Capture(*reply.Result);  // one that was kept may be out of date
  co_return AcquireCADFileResult{.CADFile = *reply.Result, .Error = reply.Error};
}

// If nothing could be fetched, the known record is left as it is and the caller gets null.
engine::Task<std::shared_ptr<CADFile>> ModelRecords::Refresh(engine::Guid id) {
  const std::shared_ptr<CADFile> latest = co_await FetchLatest(id);
  if (latest)
    Changed(latest);
  else
    Log::Info("Updated CAD File not obtained, might be working offline");
  co_return latest;
}

}  // namespace brindlow
