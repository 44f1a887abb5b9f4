/*
 * Decides whether a panorama's package on disk can be used as it is, fetches it if not, and hands
 * the path to PanoramicManager. ForceStart runs this as a routine; a failure ends in
 * PanoramicManager::FailToOpen and never reaches the processing step.
 */
#include "experiences/panoramas/PanoramicDownloadManager.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "experiences/panoramas/PanoramicManager.h"
#include "shell/ApplicationManager.h"
#include "shell/HasFileSize.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/records/PanoramicRecords.h"
#include "web/ShowProgressOf.h"

namespace brindlow {

namespace fs = std::filesystem;

COMPONENT(PanoramicDownloadManager)

namespace {

// Gets the package. The transfer goes on into the cache if the scene closes meanwhile.
engine::Task<Arrival> Download(std::shared_ptr<CADFile> container, bool isOutdated) {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  // An empty Arrival counts as a failure for the caller, just like a transfer that throws.
  if (!cache) co_return Arrival();
  // Shared, because the transfer can outlive this routine and still report its progress.
  const auto progress = std::make_shared<float>(0.0f);  // written on the main thread
  const auto request = [cache, file = PanoramicFileFromCADFile(*container), isOutdated, progress] {
    return cache->RequestPanorama(file, isOutdated, [progress](float value) { *progress = value; }).Arrival();
  };
  engine::Job<Arrival> transfer = engine::StartJob(request);
  const WorkInProgress work{.isComplete = [transfer] { return transfer.IsComplete(); },
                            .progress = [progress] { return *progress; }};
  co_await ShowProgressOf(work, ApplicationManager::Instance().ProgressIndicator(), "Downloading " + container->Name);
  try {
    co_return transfer.Result();
  } catch (const std::exception& failure) {
    engine::Log::Warning("The panorama {} can't be downloaded: {}", container->Name, failure.what());
    co_return Arrival();
  }
}

}  // namespace

void PanoramicDownloadManager::ForceStart(fs::path packagePath, std::shared_ptr<CADFile> container) {
  // A newer request replaces one that is still waiting, so only the last panorama asked for gets
  // opened.
  StopAllRoutines();
  StartRoutine(OpenPanoramicPackageFile(std::move(packagePath), std::move(container)));
}

engine::Routine PanoramicDownloadManager::OpenPanoramicPackageFile(fs::path packagePath,
                                                                   std::shared_ptr<CADFile> container) {
  ApplicationManager& hub = ApplicationManager::Instance();
  const bool isKioskPackage = hub.FoundPanoramaInCache();  // its record has no true size
  // Cleared as soon as it is read, so that the flag covers this one opening and the next package
  // has its size checked again.
  hub.SetFoundPanoramaInCache(false);
  if (!isKioskPackage && !HasFileSize(packagePath, container->FileSize)) {
    std::error_code ignored;
    // A file that exists here has the wrong size, so it is requested as outdated; a missing one is
    // a plain first download.
    const Arrival arrival = co_await Download(container, fs::exists(packagePath, ignored));
    if (!arrival)
      co_return PanoramicManager::FailToOpen(
          fmt::format("{} could not be downloaded.\n\n{}", container->Name, arrival.Advice()));
  }
  engine::Log::Info("In OnFileReadCompleted");
  if (PanoramicManager::Instance) PanoramicManager::Instance->ProcessPanoramicPackage(packagePath);
}

}  // namespace brindlow
