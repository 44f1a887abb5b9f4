// Fetching and saving the package of an experience, to be awaited in a routine of the main thread.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Tasks.h"
#include "engine/data/Bytes.h"
#include "shell/IProgressIndicator.h"
#include "web/ExperienceLoading.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

class WebClientManager;

struct PackageRequest {
  engine::Guid ModelId;
  std::shared_ptr<brindlow::Experience> Experience;
  bool ForceDownload = false;

  engine::Ref<IProgressIndicator> Indicator;  // none: nothing is shown
  std::string Message;
  bool OpensPanel = true;  // else the progress shows only while the panel around the indicator is open
  bool CanCancel = false;
};

struct PackageResult {
  bool WasCancelled = false;
  std::string Error;            // for people
  engine::DateTime StoredDate;  // that the platform gives the copy which was read

  explicit operator bool() const { return !WasCancelled && Error.empty(); }
};

// Gets the package through the file cache and has the reader read it on a worker. ExperienceData stays as it is.
// Take nothing from the reader unless the result is true.
engine::Task<PackageResult> LoadPackage(std::shared_ptr<IExperienceFileLoader> reader, PackageRequest request);

struct PackageUpload {
  engine::Guid ModelId;
  std::string Kind;                      // for the error text: "Layout"
  std::function<engine::Bytes()> Write;  // makes the zip file; on a worker
  // One of the client's Export calls; on a worker.
  std::function<engine::Job<std::optional<SaveExperienceResponse>>(WebClientManager&, engine::Bytes)> Send;
  // What the package takes the place of, with the date of the copy that was opened. None: it is a new one.
  std::shared_ptr<const Experience> Replaces;
};

// Writes and uploads a package, then refreshes the model's record. The response has files only if the platform
// stored it; else it has an error text, where the cause is known. With `newerCopy` set the user must be asked: see
// ui/messages/NewerCopyQuestion.h. An upload that has begun goes on when the awaiting routine ends.
engine::Task<SaveExperienceResponse> SavePackage(PackageUpload upload);

}  // namespace brindlow
