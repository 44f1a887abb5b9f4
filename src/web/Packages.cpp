#include "web/Packages.h"

#include "engine/core/Log.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/ModelRecords.h"
#include "web/ShowProgressOf.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace {

constexpr size_t kLeastPackageBytes = 11;

SaveExperienceResponse WriteAndSend(const PackageUpload& upload) {
  engine::Bytes bytes;
  try {
    bytes = upload.Write();
  } catch (const std::exception&) {
    engine::Log::Failure("Writing a package");
  }
  if (bytes.size() < kLeastPackageBytes) return {.error = "Error: Failed to create " + upload.Kind + " data."};
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client) return {};
  SaveExperienceResponse response = upload.Send(*client, std::move(bytes)).Result().value_or(SaveExperienceResponse());
  if (!response.error.empty()) response.files.clear();
  return response;
}

// The cache decides by a listing's date whether its copy is fresh, and that date may be older than this save. A user
// who then opened and saved the old copy would undo the save.
void DropCachedCopies(const SaveExperienceResponse& response) {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  for (const SaveExperienceFileResponse& file : response.files)
    if (const std::optional<engine::Guid> id = engine::Guid::Parse(file.id); id && cache)
      cache->DeleteCachedFileByID(CachedFileType::Experience, *id);
}

}  // namespace

engine::Task<PackageResult> LoadPackage(std::shared_ptr<IExperienceFileLoader> reader, PackageRequest request) {
  const auto load = std::make_shared<ExperienceFileLoaded>(std::move(reader), request.ModelId, request.Experience.get(),
                                                           request.ForceDownload);
  load->LoadInBackground();
  WorkInProgress work{.isComplete = [load] { return load->IsComplete(); },
                      .progress = &BackgroundLoad::Progress,
                      .opensPanel = request.OpensPanel};
  if (request.CanCancel) work.cancel = [load] { load->CancelLoad(); };
  const bool hasEnded = co_await ShowProgressOf(std::move(work), request.Indicator, request.Message);
  if (!hasEnded) co_return PackageResult{.WasCancelled = true};
  co_return PackageResult{.Error = load->IsError() ? load->Error() : ""};
}

engine::Task<SaveExperienceResponse> SavePackage(PackageUpload upload) {
  const auto save = [upload] {
    const SaveExperienceResponse response = WriteAndSend(upload);
    DropCachedCopies(response);
    return response;
  };
  const SaveExperienceResponse response = co_await engine::StartJob(save);
  if (!response.files.empty()) co_await ModelRecords::Instance().Refresh(upload.ModelId);
  co_return response;
}

}  // namespace brindlow
