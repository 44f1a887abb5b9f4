// From a chosen tile to the event ModelSelected.
#include "browser/overlays/LayoutSelectOutput.h"
#include "browser/overlays/SelectedModelOverlay.h"
#include "browser/SelectModelViewModel.h"
#include "engine/core/Log.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "scenes/pointclouds/PointCloudUI.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "start/PanoramaKioskManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "web/ModelRecords.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/records/PanoramicRecords.h"

namespace brindlow {

namespace {

// Builds a record from the name alone, so that a cached panorama can be loaded without fetching
// the listing. Its single experience is what LaunchPanoramaInKioskMode passes on.
std::shared_ptr<CADFile> CachedKioskPanorama(const std::string& name) {
  auto file = std::make_shared<CADFile>();
  file->Name = name;
  file->FileSize = 1;
  file->ModifiedDate = engine::DateTime::Now();
  file->Experiences = {std::make_shared<Experience>(name)};
  file->Experiences.front()->Type = AdditionalFileKinds::ExpNamePanoramicImageGroup;
  return file;
}

engine::Job<CADFiles> PanoramicImageFiles(std::shared_ptr<FileCacheManager> cache) {
  // The job owns a reference to the cache until it ends. The download comes first, so that the
  // request after it can return what was fetched.
  return engine::StartJob([cache = std::move(cache)] {
    cache->DownloadPanoramics(true);
    return cache->RequestImages();
  });
}

void OfferToLoadScan(const std::shared_ptr<CADFile>& scan) {
  PointCloudReadManager* reads = PointCloudReadManager::Instance;
  // Without the reader or its panel nothing happens, and the scan isn't loaded another way.
  if (!reads || !PointCloudUI::Instance) return;
  // Passes the reader's present line spacing back in, so choosing another scan keeps that setting.
  reads->SetFile(scan, reads->ReadOneLineInEveryX());
  PointCloudUI::Instance->SetPointCloudOverlayPanelActive(true);
}

}  // namespace

void SelectModelViewModel::LoadModel(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience) {
  ModelSelected(std::move(file), std::move(experience), true, nullptr);
}

// The first case that fits wins. Experiences and Cintoo files load at once, and a scan goes to its
// own panel even if it has outputs and an overlay exists. Only a file that no overlay takes
// reaches AskBeforeLoading.
void SelectModelViewModel::TileSelected(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience) {
  if (dataViewMode_ == EDataViewMode::Experiences) return LoadModel(file, experience);
  if (dataViewMode_ == EDataViewMode::Cintoo) return LoadModel(file, nullptr);
  if (dataViewMode_ == EDataViewMode::Points || AdditionalFileKinds::IsScan(*file)) return OfferToLoadScan(file);
  if (selectedModelOverlay_) return selectedModelOverlay_->Display(file);
  // A file without an output to choose from skips this overlay and goes on to the questions.
  if (layoutOutputSelectOverlay_ && !AdditionalFileKinds::GetUserSelectableOutputs(file->Outputs).empty())
    return layoutOutputSelectOverlay_->Display(file);
  AskBeforeLoading(file, experience);
}

void SelectModelViewModel::AskBeforeLoading(const std::shared_ptr<CADFile>& file,
                                            const std::shared_ptr<Experience>& experience) {
  using Buttons = QuestionDialogViewModel::Buttons;
  // The answer may come after the browser is gone, so the reference is tested when the answer
  // arrives, and the records are held by the lambda.
  const auto load = [browser = engine::Ref(this), file, experience] {
    if (browser) browser->LoadModel(file, experience);
  };
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  // With no dialog to ask through, the file loads without a question. So does one of exactly
  // kLargeFileSize, 100 * 1024 * 1024 = 104857600, since only larger ones are asked about.
  QuestionDialogViewModel* dialog = menu ? menu->QuestionDlg() : nullptr;
  if (dialog && !file->ArrBlobSasUrl.empty())  // there is no remote renderer: either answer loads the file itself
    dialog->Show("Remote Rendering\nDo you want to load this model remotely?", Buttons::All, load, load);
  else if (dialog && file->FileSize > kLargeFileSize)
    dialog->Show("Large Model Selected(> 100MB), are you sure you want to load this?", Buttons::YesCancel, load);
  else
    load();
}

void SelectModelViewModel::GuideTileSelected(const std::shared_ptr<Guide>& guide) {
  // Stops a guide that is still being prepared, so that after two quick choices only the second
  // one loads.
  guideChoice_.Stop();
  guideChoice_ = StartRoutine(LoadGuide(guide));
}

// Takes the guide by value: the routine outlives the call, and a reference could dangle once it
// has been suspended.
engine::Routine SelectModelViewModel::LoadGuide(std::shared_ptr<Guide> guide) {
  const auto makeRecord = [guide] { return CADFile::FromGuide(guide); };
  const std::shared_ptr<CADFile> file = co_await engine::StartJob(makeRecord);
  LoadModel(file, file->Experiences.back());  // the guide, after the layout that it runs in
}

void SelectModelViewModel::PanoramicTileSelected(const PanoramicFile& panoramic) {
  const std::shared_ptr<CADFile> file = CADFileFromPanoramic(panoramic);
  // Relies on the record having at least one experience, as front() of an empty list is undefined.
  LoadModel(file, file->Experiences.front());
}

void SelectModelViewModel::SelectedModelLoaded(const std::shared_ptr<CADFile>& loadedFile) {
  engine::StartRoutine(UpdateLoadedFile(loadedFile->Id));  // not this component's: the browser is hidden by now
}

// Wraps the task in a routine that can be started without a caller waiting for it; the returned
// record is dropped.
engine::Routine SelectModelViewModel::UpdateLoadedFile(engine::Guid modelID) {
  co_await UpdateIndividualCADFile(modelID);
}

engine::Task<std::shared_ptr<CADFile>> SelectModelViewModel::UpdateIndividualCADFile(engine::Guid modelID) {
  if (usingPagedMode_) {
    engine::Log::Warning("Skipping call to UpdateIndividualCADFile, as using Paged Mode");
    co_return nullptr;
  }
  const std::shared_ptr<CADFile> file = co_await ModelRecords::Instance().Refresh(modelID);
  // Relists even if Refresh returned no record.
  RelistFromFirstPage();
  co_return file;
}

// Loads the panorama named by the kiosk manager. An empty name, a missing cache or no file of that
// name ends in the error message and leaves kiosk mode.
engine::Routine SelectModelViewModel::LaunchPanoramaInKioskMode() {
  ApplicationManager& hub = ApplicationManager::Instance();
  const std::string name = PanoramaKioskManager::Instance ? PanoramaKioskManager::Instance->PanoramaKioskFile() : "";
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  if (cache && !name.empty()) {
    // If cached, the record made from the name is used as it is. Otherwise the platform's
    // panoramas are fetched, which suspends the routine, and those with another name are dropped.
    const bool isCached = cache->GetGenericIDCachedStatus(name);
    CADFiles files{CachedKioskPanorama(name)};
    if (!isCached) files = co_await PanoramicImageFiles(cache);
    std::erase_if(files, [&](const auto& file) { return file->Name != name; });
    for (const std::shared_ptr<CADFile>& file : files) {
      // Set before LoadModel, so that whoever handles ModelSelected can already read it.
      hub.SetFoundPanoramaInCache(isCached);
      LoadModel(file, file->Experiences.front());
    }
    if (!files.empty()) co_return;
  }
  const std::string message = fmt::format("Could not access panorama named: {}, Check file permissions", name);
  engine::Log::Info("{}", message);
  ShowError("Could not access Panorama", message);
  // Otherwise the next browser to start would try the same panorama again in OnStart.
  hub.SetIsInPanoramicKioskMode(false);
}

}  // namespace brindlow
