// How listing records fetch their files into the cache and remove them.
#include "engine/core/Log.h"
#include "shell/MainThreadInvoker.h"
#include "shell/Managers.h"
#include "web/cache/CacheFileName.h"
#include "web/cache/FetchNeeds.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

using engine::Guid;
using engine::Job;

namespace {

// Looked up anew at each call and never null: a missing cache throws.
std::shared_ptr<FileCacheManager> Cache() {
  std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  if (!cache) throw std::runtime_error("no file cache is registered");
  return cache;
}

// Runs the request on a worker. The record's progress follows the reports. Its final value is set by the outcome, which
// is queued behind all reports.
template <class Record, class Ask>
Job<Arrival> Fetch(const std::shared_ptr<Record>& record, std::function<void(float)> callback, Ask ask) {
  // Taken before the job starts, so a missing cache throws to the caller at once. The job holds
  // the pointer, which keeps the cache alive until it is done.
  const std::shared_ptr<FileCacheManager> cache = Cache();
  record->SetDownloadToCacheProgress(0);
  // A transfer reports 1 before its file is in the bookkeeping, and also when it has failed.
  const ProgressCallback report = [record, callback](float value) {
    // The record sees at most 0.999 and at least 0, so a report of 1 can't pass for a finished
    // download and -1 can't pass for an outcome. The callback gets the value as it was reported.
    record->SetDownloadToCacheProgress(std::clamp(value, 0.0f, 0.999f));
    if (callback) callback(value);
  };
  return engine::StartJob([record, callback, cache, report, ask = std::move(ask)] {
    Arrival arrival;
    // An exception is logged and goes no further. The Arrival made above is then what the record,
    // the callback and the job's result are given.
    try {
      arrival = ask(*cache, report);
    } catch (const std::exception& error) {
      engine::Log::Error("[Cache] A request failed: {}", error.what());
    }
    // The callback's last value is 1 for a file that arrived and -1 for one that didn't. It may
    // have heard 1 from a report before, so only this last value tells the outcome.
    MainThreadInvoker::Invoke([record, callback, isThere = arrival.HasArrived] {
      record->OverrideDownloadToCacheProgress(isThere);
      if (callback) callback(isThere ? 1.0f : -1.0f);
    });
    return arrival;
  });
}

// A CADFile record may represent a scan or an output.
CachedFileType KindInCache(const CADFile& file) {
  // The base model is tested first, so a record that has one is an output whatever else it looks
  // like.
  if (file.BaseModelCADFile) return CachedFileType::Output;
  return AdditionalFileKinds::IsScan(file) ? CachedFileType::Scan : CachedFileType::Model;
}

FileCacheManager::FilePath RequestFile(const std::shared_ptr<CADFile>& file, engine::DateTime date,
                                       FileCacheManager& cache, const ProgressCallback& report) {
  switch (KindInCache(*file)) {
    case CachedFileType::Output:
      return cache.RequestOutput(file, date, false, report);
    case CachedFileType::Scan:
      return cache.RequestScan(file, date, report);
    default:
      return cache.RequestCADModel(file->Id, date, report, /*isRefreshed*/ true);
  }
}

// The id of the first model in the cached listing that passes; empty when none does.
Guid IdOfModel(auto test) {
  // Without a cached listing the loop runs over an empty one, and the result is the empty id.
  for (const std::shared_ptr<CADFile>& model : Cache()->RequestModels().value_or(CADFiles()))
    if (test(*model)) return model->Id;
  return {};
}

}  // namespace

// The job holds the record itself, so it may leave the listing meanwhile. ModifiedDate is copied
// at the call, and a later change to the record doesn't reach the request.
Job<Arrival> CADFile::DownloadToCache(std::function<void(float)> progressCallback) {
  return Fetch(Self(), std::move(progressCallback),
               [self = Self(), date = ModifiedDate](FileCacheManager& cache, const ProgressCallback& report) {
                 const bool isModel = KindInCache(*self) == CachedFileType::Model;
                 // First, as the model's own file is what counts as kept: a download that breaks off can be repeated.
                 const Arrival accompanying = isModel ? FetchAccompanying(cache, *self) : Arrival{true};
                 const Arrival file = RequestFile(self, date, cache, report).Arrival();
                 // The file is requested even if the accompanying files failed, but the whole only
                 // counts as arrived when both did. If the file itself failed, its own Arrival is
                 // the one returned.
                 return file ? accompanying : file;
               });
}

void CADFile::RemoveFromCache() {
  // The kind is worked out by the same function as for the download, so the entry is looked for
  // under the kind it was requested as.
  Cache()->DeleteCachedFileByID(KindInCache(*this), Id);
  progress_ = -1;
}

// Makes a model record out of a guide: Id is that of the layout's model, while the guide's own id
// goes to GuideId. The cached listing then fills in what the guide doesn't know.
std::shared_ptr<CADFile> CADFile::FromGuide(const std::shared_ptr<brindlow::Guide>& guide) {
  auto file = std::make_shared<CADFile>();
  file->Id = guide->ProductionLayoutModelId;
  file->GuideId = guide->Id;
  file->Name = guide->Name;
  file->FileSize = guide->FileSize;
  file->ModifiedDate = guide->ModifiedDate;
  file->Folder = guide->Folder;
  file->FolderId = guide->FolderId;
  file->Guide = guide;
  // The layout has to come first, because its File is set through front() below. A layout named
  // "Hall" is listed as "Hall.exp".
  file->Experiences = {
      std::make_shared<Experience>(guide->ProductionLayoutId, guide->ProductionLayoutName + ".exp",
                                   std::string(AdditionalFileKinds::ExpNameProductionLayoutLEGACY), guide->ModifiedDate,
                                   ""),
      std::make_shared<Experience>(guide->Id, guide->Name, std::string(AdditionalFileKinds::ExpNameGuides),
                                   guide->ModifiedDate, "")};
  const std::shared_ptr<CADFile> model = Cache()->GetModel(file->Id, false);
  // The record is still usable when the model isn't listed; it just lacks the renderer
  // recommendations and the layout's file name.
  if (!model) {
    engine::Log::Error("Unable to locate match Model File with ID = {}", file->Id.ToText());
    return file;
  }
  file->RendererRecommendations = model->RendererRecommendations;
  // PackageName prefers File to the listed name, so setting it decides under which name the layout
  // is looked for.
  if (const std::shared_ptr<Experience> layout = model->GetExperienceByID(guide->ProductionLayoutId))
    file->Experiences.front()->File = layout->File;  // under this name it may be kept here
  return file;
}

float ModelAdditionalFile::DownloadToCacheProgress() const {
  const std::shared_ptr<CADFile> file = AssociatedCADFile();
  // -1 must not be averaged: with a finished model, (-1 + 1) / 2 would give 0 and look like a
  // download that has just begun.
  if (progress_ == -1 || !file) return progress_;
  const CADFile& model = file->BaseModelCADFile ? *file->BaseModelCADFile : *file;
  if (model.DownloadToCacheProgress() < 0) return progress_;  // the model failed or was deleted
  // The package and its model count half each: 0.5 for the package and 1 for the model show as
  // 0.75.
  return (progress_ + model.DownloadToCacheProgress()) / 2;
}

// Fetches the package and, if needed, its model beside it, as two jobs. An output's model is its
// base model. The result includes the model's only if this call started that download.
Job<Arrival> ModelAdditionalFile::DownloadToCache(std::function<void(float)> progressCallback) {
  const auto self = std::static_pointer_cast<ModelAdditionalFile>(shared_from_this());
  const std::shared_ptr<CADFile> file = AssociatedCADFile();
  std::optional<Job<Arrival>> modelDownload;
  if (file) {
    const std::shared_ptr<CADFile> model = file->BaseModelCADFile ? file->BaseModelCADFile : file;
    // A model that is already cached has its progress set to done, as DownloadToCacheProgress
    // averages it in. One that is being downloaded is left to the job that does so, and its
    // outcome isn't waited for here.
    if (Cache()->GetFileCachedStatus(*model))
      model->OverrideDownloadToCacheProgress(true);
    else if (!model->IsDownloadingToCache())
      modelDownload = model->DownloadToCache(nullptr);
  }
  Job<Arrival> download = Fetch(self, std::move(progressCallback),
                                [self, file, date = ModifiedDate, name = PackageName(*this)](
                                    FileCacheManager& cache, const ProgressCallback& report) {
                                  // An output needs neither accompanying files nor package needs,
                                  // so its own file is the whole request.
                                  if (file && file->BaseModelCADFile)
                                    return cache.RequestOutput(file, date, false, report).Arrival();
                                  // Without an associated record the model is searched for in the
                                  // cached listing, and the id may stay empty.
                                  const Guid model = file ? file->Id : self->GetLinkedModelGUID();
                                  Arrival arrival =
                                      cache.RequestExperience(model, name, self->Id, date, false, nullptr).Arrival();
                                  if (arrival && file) arrival = FetchAccompanying(cache, *file);
                                  if (!arrival) return arrival;
                                  // Comes last and only for a package that has arrived, since the
                                  // needs are read out of the package file.
                                  return FetchNeeds(cache, CachedFileType::Experience, self->Id, report);
                                });
  if (!modelDownload) return download;
  // The model's failure takes precedence, so the package counts as arrived only when its model did
  // too.
  return download.Then([modelDownload = *modelDownload](Arrival arrival) mutable {
    const Arrival model = modelDownload.Result();
    return model ? arrival : model;
  });
}

void ModelAdditionalFile::RemoveFromCache() {
  const bool isOutput = SelectableType() == EModelListingSelectableType::Output;
  Cache()->DeleteCachedFileByID(isOutput ? CachedFileType::Output : CachedFileType::Experience, Id);
  progress_ = -1;
}

Guid Experience::GetLinkedModelGUID() const {
  if (const std::shared_ptr<CADFile> file = AssociatedCADFile()) return file->Id;
  // Finds the model by asking each listed one for an experience with this id.
  return IdOfModel([&](const CADFile& model) { return model.GetExperienceByID(Id) != nullptr; });
}

Guid Output::GetLinkedModelGUID() const {
  if (const std::shared_ptr<CADFile> file = AssociatedCADFile()) return file->Id;
  return IdOfModel([&](const CADFile& model) {
    return std::ranges::any_of(model.Outputs, [&](const auto& output) { return output->Id == Id; });
  });
}

Job<Arrival> Guide::DownloadToCache(std::function<void(float)> progressCallback) {
  const auto self = std::static_pointer_cast<Guide>(shared_from_this());
  return Fetch(self, std::move(progressCallback), [self](FileCacheManager& cache, const ProgressCallback& report) {
    // The package comes first and without progress, as for experiences. If it fails, its Arrival
    // is returned and no needs are fetched.
    const Arrival package = cache.RequestGuide(self, nullptr).Arrival();
    return package ? FetchNeeds(cache, CachedFileType::Guide, self->Id, report) : package;
  });
}

void Guide::RemoveFromCache() {
  Cache()->DeleteCachedFileByID(CachedFileType::Guide, Id);
  progress_ = -1;
}

Job<Arrival> PanoramicFile::DownloadToCache(std::function<void(float)> progressCallback) {
  const auto self = std::static_pointer_cast<PanoramicFile>(shared_from_this());
  return Fetch(self, std::move(progressCallback), [self](FileCacheManager& cache, const ProgressCallback& report) {
    return cache.RequestPanorama(self, false, report).Arrival();
  });
}

void PanoramicFile::RemoveFromCache() {
  // Has to be asked before the deletion, which takes away the entry that tells the place.
  const FileCacheManager::FilePath package = Cache()->PlaceOf(CachedFileType::Panoramic, Id, Name + kPackageEnding);
  Cache()->DeleteCachedFileByID(CachedFileType::Panoramic, Id);
  // "Hall.exp" is unpacked to "Hall", hence the stem. If no place is known, there is no directory
  // name to go by and this step is skipped.
  if (package) Cache()->DeleteCachedDirectory(package->stem());  // the unpacked panorama
  progress_ = -1;
}

}  // namespace brindlow
