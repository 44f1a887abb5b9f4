#include "web/ModelRecords.h"

#include "engine/core/Log.h"
#include "shell/ApplicationManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Log;

namespace {

engine::Task<AcquireCADFileResult> Fetch(engine::Guid id, bool includeThumbnail) {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client || !client->IsEnabled()) co_return AcquireCADFileResult{.Error = "not enabled"};
  const auto reply = co_await client->GetCADFileAsync(id, includeThumbnail);
  if (reply) co_return AcquireCADFileResult{.CADFile = *reply.Result};
  co_return AcquireCADFileResult{.Error = reply.Error.empty() ? "The web service has no such model." : reply.Error};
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
    if (std::shared_ptr<CADFile> known = Find(id)) co_return AcquireCADFileResult{.CADFile = std::move(known)};
    Log::Warning("In Paged Mode, CADFile missing: {}, attempting to obtain from Web...", id.ToText());
  }
  AcquireCADFileResult result = co_await Fetch(id, includeThumbnail);
  if (result.CADFile) Capture(result.CADFile);
  co_return result;
}

engine::Task<std::shared_ptr<CADFile>> ModelRecords::Refresh(engine::Guid id) {
  const AcquireCADFileResult result = co_await Fetch(id, false);
  if (result.CADFile)
    Changed(result.CADFile);
  else
    Log::Info("Updated CAD File not obtained, might be working offline");
  co_return result.CADFile;
}

}  // namespace brindlow
