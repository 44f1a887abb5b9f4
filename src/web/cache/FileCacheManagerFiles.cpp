// Requests for single files.
#include <condition_variable>

#include "engine/core/Log.h"
#include "shell/Diagnostics.h"
#include "shell/MainThreadInvoker.h"
#include "web/cache/CacheFileName.h"
#include "web/cache/FileCacheManager.h"
#include "web/cache/IsUpToDate.h"
#include "web/cache/KeptListing.h"
#include "web/cache/PanoramaFolder.h"
#include "web/IsPlatformEnabled.h"

namespace brindlow {

namespace fs = std::filesystem;
using engine::DateTime;
using engine::Guid;
using engine::Log;

namespace {

// The comparison is exact: file times keep the 100 ns of the platform's dates.
bool IsFresh(const fs::path& file, const DateTime& date) {
  std::error_code missing;
  // A file that is missing or can't be read sets the error code instead of throwing, and so counts
  // as not fresh.
  const fs::file_time_type written = fs::last_write_time(file, missing);
  return !missing && DateTime::FromFile(written) == date;
}

// The error is dropped, so the date means nothing if the file is missing. TellOfKeptCopy checks
// that the file exists before it asks.
DateTime DateOf(const fs::path& file) {
  std::error_code missing;
  return DateTime::FromFile(fs::last_write_time(file, missing));
}

// A null client counts as no connection, like one that isn't answering. Request uses this to tell
// a lost connection from a refusal by the platform.
bool HasNoConnection() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  return !client || !client->IsAnswering();
}

// Sets the write time that IsFresh later compares with the platform's date. A failure is only
// logged: the file then keeps its own time and looks out of date to the next Fetch::IfNotFresh
// request.
void Stamp(const fs::path& file, const DateTime& date) {
  std::error_code error;
  fs::last_write_time(file, date.ToFile(), error);
  if (error) Log::Warning("[Cache] Exception setting date on file {}: {}", file.string(), error.message());
}

// An empty callback stays empty, so that TransferOnce adds no listener for it.
ProgressCallback OnMainThread(ProgressCallback progress) {
  if (!progress) return nullptr;
  // The inner lambda copies the callback and the value, as it may run after the transfer has
  // ended.
  return [progress = std::move(progress)](float value) { MainThreadInvoker::Invoke([=] { progress(value); }); };
}

// A folder that exists is taken as already unpacked. Failures are logged and not passed on, so
// RequestPanorama still returns the package.
void UnpackPanorama(const fs::path& package) {
  try {
    if (!fs::exists(PanoramaFolderOf(package))) ExtractPanorama(package);
  } catch (const std::exception& error) {
    Log::Error("The panorama {} can't be unpacked: {}", package.string(), error.what());
  }
}

}  // namespace

// A transfer that further requests for the same file wait for.
struct FileCacheManager::RunningTransfer {
  // Guards the listeners and the outcome. Where transfersMutex_ is held as well, that one is
  // locked first.
  std::mutex mutex;
  std::condition_variable ended;
  std::vector<ProgressCallback> listeners;
  // Empty while the transfer runs. A failed transfer fills it too, so the waiting threads wake in
  // either case.
  std::optional<Arrival> outcome;

  // Called without holding the mutex: on the main thread a listener runs at once, and may call back.
  void Report(float value) {
    std::unique_lock lock(mutex);
    // Another request can add its listener while the copied list is called. It then gets the
    // values from the next report on.
    const std::vector<ProgressCallback> all = listeners;
    lock.unlock();
    for (const ProgressCallback& listener : all) listener(value);
  }
};

// The first request for a path puts a RunningTransfer into running_ and does the transfer on its
// own thread. Requests that come meanwhile add their listener, block until the outcome is there
// and share it. Only the whenArrived of the request that does the transfer is called, so a waiting
// request relies on that one to stamp and record the file.
Arrival FileCacheManager::TransferOnce(const Path& file, const Download& download, const ProgressCallback& progress,
                                       const std::function<void()>& whenArrived,
                                       const std::function<bool()>& isNewest) {
  std::shared_ptr<RunningTransfer> running;
  bool isMine = false;
  {
    std::lock_guard lock(transfersMutex_);
    // The lookup adds a null entry for an unknown path, which marks this request as the first. The
    // reference may be used only under the lock, hence the copy in running.
    std::shared_ptr<RunningTransfer>& known = running_[file];
    if (!known) {
      known = std::make_shared<RunningTransfer>();
      isMine = true;
    }
    running = known;
    std::lock_guard listening(running->mutex);
    if (progress) running->listeners.push_back(progress);
  }
  if (!isMine) {
    std::unique_lock lock(running->mutex);
    // The condition is tested before sleeping, so an outcome that was set before this thread got
    // here isn't missed.
    running->ended.wait(lock, [&] { return running->outcome.has_value(); });
    const Arrival outcome = *running->outcome;
    lock.unlock();
    // The shared file may be older than this request needs. For example, a Fetch::Always request
    // that joined a transfer waits for it and then asks again. The second call passes no isNewest,
    // so it accepts what it gets and can't repeat without end. A failed outcome is shared as it
    // is, without another try.
    const bool isOlder = outcome && isNewest && !isNewest();
    return isOlder ? TransferOnce(file, download, progress, whenArrived) : outcome;
  }

  // The catch below lets a std::exception from the download or from whenArrived still reach the
  // decrement, so the count doesn't stay too high.
  ++transfers_;
  Arrival outcome;
  try {
    const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
    if (client) outcome = download(*client, file, [&](float value) { running->Report(value); }).Result();
    // This has to come before the waiting threads wake: their isNewest reads the date that
    // whenArrived stamps on the file. If it throws, the outcome is still that of the transfer.
    if (outcome && whenArrived) whenArrived();
  } catch (const std::exception& error) {
    Log::Error("[Cache] {} can't be fetched: {}", file.string(), error.what());
  }
  --transfers_;
  {
    // From here on a new request for the path starts its own transfer. Threads that already wait
    // hold the RunningTransfer through their shared pointer and still get its outcome. The lock is
    // released before the transfer's own mutex is taken.
    std::lock_guard lock(transfersMutex_);
    running_.erase(file);
  }
  std::lock_guard lock(running->mutex);
  running->outcome = outcome;
  running->ended.notify_all();
  return outcome;
}

// Tells whether the file at this path can be taken for the wanted one. Existence is enough if
// there is no id or the name starts with it. A file under another name could belong to a different
// record, so the server cache must list this very path for the id, and the entry must be up to
// date.
bool FileCacheManager::IsKept(const Path& file, CachedFileType type, Guid id) const {
  std::error_code ignored;
  if (!fs::exists(file, ignored)) return false;
  if (id.IsEmpty() || file.filename().string().starts_with(id.ToText())) return true;
  const std::shared_ptr<ServerCacheHandler> server = CurrentServerCache();
  const std::shared_ptr<CachedFile> entry = server ? server->GetCachedFileByID(type, id.ToText()) : nullptr;
  return entry && entry->FilePath == file && IsUpToDate(*entry);
}

// The common path of the requests in this file: return a kept copy if it will do, else transfer,
// stamp and record the file, else fall back on an older copy where the entry allows it. The
// lambdas and entries may hold references to the caller's locals, because they are used before
// this returns.
FileCacheManager::FilePath FileCacheManager::Request(const FilePath& file, DateTime date, Fetch fetch,
                                                     const Download& download, const ProgressCallback& progress,
                                                     const Entry& entry) {
  if (!file) return servers_->Failure();
  // A file with exactly the wanted date is accepted even if no record vouches for it.
  const bool isThere = IsKept(*file, entry.type, entry.id) || IsFresh(*file, date);
  // Fetch::IfMissing never finds a kept copy outdated, Fetch::IfNotFresh does if the dates differ,
  // and Fetch::Always does in any case.
  const bool isOutdated = fetch == Fetch::Always || (fetch == Fetch::IfNotFresh && !IsFresh(*file, date));
  // With the platform disabled an outdated copy will do: a kept file asked for with Fetch::Always
  // is returned here without a transfer.
  if (isThere && (!isOutdated || !IsPlatformEnabled())) {
    // Else the program had ended between the transfer and this step, or another program has fetched the file.
    const auto server = CurrentServerCache();
    const auto listed = server ? server->GetCachedFileByID(entry.type, entry.id.ToText()) : nullptr;
    if (!listed || !IsUpToDate(*listed)) Record(entry, Lookup::Kept);
    return file;
  }
  const auto keep = [&] {
    Stamp(*file, date);
    if (file->parent_path() == CachePath()) Record(entry);  // unless another platform was chosen meanwhile
  };
  // Used if another request was already transferring this file. Any copy satisfies
  // Fetch::IfMissing, one with the wanted date satisfies Fetch::IfNotFresh, and none satisfies
  // Fetch::Always, which leads to a transfer of its own.
  const auto isNewest = [&] {
    return fetch == Fetch::IfMissing || (fetch == Fetch::IfNotFresh && IsFresh(*file, date));
  };
  const Arrival arrival = TransferOnce(*file, download, OnMainThread(progress), keep, isNewest);
  if (arrival) {
    // The name is copied, as the main thread may get to it after this request has returned.
    MainThreadInvoker::Invoke([name = entry.name] { NewestArrived(name); });
    return file;
  }
  Log::Warning("[Cache] Failed to download file: {}", file->string());
  // What the platform refuses to send is a failure: an old copy would pass for the new one.
  if (!isThere || !entry.mayBeOlder || !HasNoConnection()) return arrival;
  // Reached only with a kept file, an entry that may be older and no connection. The request then
  // succeeds, and the listeners of KeptCopyUsed learn the date of the copy.
  TellOfKeptCopy(*file, entry.name);
  return file;
}

// Does nothing if the platform is disabled or the file is gone. The reason for the failure is
// passed on only if it lies with this computer, and is left empty otherwise.
void FileCacheManager::TellOfKeptCopy(const Path& file, const std::string& name, const Arrival& newest) {
  std::error_code ignored;
  if (!IsPlatformEnabled() || !fs::exists(file, ignored)) return;
  const StaleCopy copy{name, DateOf(file), newest.IsOfThisComputer ? newest.Failure : ""};
  MainThreadInvoker::Invoke([copy] { KeptCopyUsed(copy); });
}

// The entry's make is called only here, so a lookup that may ask the platform isn't done unless a
// record is to be added. A null record adds nothing.
void FileCacheManager::Record(const Entry& entry, Lookup lookup) {
  const std::shared_ptr<ServerCacheHandler> current = CurrentServerCache();
  if (!current || !entry.make) return;
  if (std::shared_ptr<CachedFile> made = entry.make(lookup)) current->AddToCachedUnderstanding(std::move(made));
}

FileCacheManager::Entry FileCacheManager::ExperienceEntry(Guid modelID, Guid experienceID, const FilePath& file,
                                                          const std::string& name) {
  const std::string plainName = name.ends_with(kPackageEnding) ? name.substr(0, name.rfind('.')) : name;
  // Without both ids no record can be made. The entry then has no make, and Record skips it.
  if (modelID.IsEmpty() || experienceID.IsEmpty()) return {.name = plainName};
  // Captured by value, as the entry outlives this call. The file is dereferenced only when Record
  // calls this, after Request has checked that there is a path.
  const auto make = [=, this](Lookup lookup) -> std::shared_ptr<CachedFile> {
    const std::shared_ptr<CADFile> model = RecordWith(modelID, experienceID, lookup);
    if (!model) return nullptr;
    return std::make_shared<ExperienceCachedFile>(*file, model->GetExperienceByID(experienceID), model);
  };
  return {CachedFileType::Experience, experienceID, make, plainName};
}

// The record of a kept model may be older than its experience.
std::shared_ptr<CADFile> FileCacheManager::RecordWith(Guid modelID, Guid experienceID, Lookup lookup) {
  const std::shared_ptr<ServerCacheHandler> server = CurrentServerCache();
  const auto ofFile = [&] { return server ? server->GetModelByID(modelID) : nullptr; };
  const auto ofPlatform = [&] { return lookup == Lookup::AskPlatform ? GetModel(modelID, true) : nullptr; };
  const auto ofListing = [&] { return server ? keptListing_->Find(server->ModelsFile(), modelID) : nullptr; };
  // The sources are tried in order: the server cache, the platform if the lookup allows it, then
  // the kept listing. A model that lacks the experience is passed over, so an outdated record
  // doesn't end the search.
  for (const std::function<std::shared_ptr<CADFile>()>& find : {std::function(ofFile), {ofPlatform}, {ofListing}})
    if (std::shared_ptr<CADFile> model = find(); model && model->GetExperienceByID(experienceID)) return model;
  return nullptr;
}

FileCacheManager::FilePath FileCacheManager::RequestCADModel(Guid id, DateTime date, ProgressCallback progressCallback,
                                                             bool isRefreshed) {
  const FilePath file = FileInCache(id.ToText());
  std::error_code missing;
  // The date is read here for the log alone. Request decides for itself whether the file will do.
  const fs::file_time_type written = file ? fs::last_write_time(*file, missing) : fs::file_time_type();
  if (file && !missing) {
    if (IsFresh(*file, date))
      VerboseDebug::Log("File cached: {}", file->string());
    else
      VerboseDebug::Log("File out of date: {} ({} != {}).", file->string(), DateTime::FromFile(written).ToText(),
                        date.ToUtc().ToText());
  } else if (file) {
    Log::Info("File not in cache: {}", file->string());
  }
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    return client.DownloadCADModelAsync(id, to, nullptr, report);
  };
  const auto make = [&](Lookup lookup) -> std::shared_ptr<CachedFile> {
    // After a transfer the platform is asked for the record. For a file that was already there the
    // kept record is used, which needs no connection.
    const std::shared_ptr<CADFile> model = lookup == Lookup::AskPlatform ? GetModel(id, true) : KeptRecord(id);
    return model ? std::make_shared<ModelCachedFile>(*file, model) : nullptr;
  };
  const std::shared_ptr<CADFile> kept = isRefreshed ? KeptRecord(id) : nullptr;  // which may have to do
  // Without isRefreshed a kept model will do whatever its date.
  const FilePath result = Request(file, date, isRefreshed ? Fetch::IfNotFresh : Fetch::IfMissing, download,
                                  progressCallback, {CachedFileType::Model, id, make, kept ? kept->Name : ""});
  // The last value tells the end: 1 for success, -1 for failure. It is also sent if a kept file
  // was returned and no transfer has reported anything.
  if (progressCallback) OnMainThread(progressCallback)(result ? 1.0f : -1.0f);
  return result;
}

FileCacheManager::FilePath FileCacheManager::RequestExperience(Guid modelID, const std::string& experienceName,
                                                               Guid experienceID, DateTime date, bool forceDownload,
                                                               ProgressCallback progressCallback) {
  if (experienceName.empty()) return std::nullopt;  // the file would have the model's name
  const FilePath file = PlaceOf(CachedFileType::Experience, experienceID, experienceName, modelID.ToText());
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    // Without an experience id the platform finds the package by model and name.
    return experienceID.IsEmpty() ? client.DownloadExperienceAsync(modelID, experienceName, to, nullptr, report)
                                  : client.DownloadExperienceAsync(experienceID, to, nullptr, report);
  };
  return Request(file, date, forceDownload ? Fetch::Always : Fetch::IfNotFresh, download, progressCallback,
                 ExperienceEntry(modelID, experienceID, file, experienceName));
}

FileCacheManager::FilePath FileCacheManager::RequestExperience(Guid modelID, Guid id, const std::string& name) {
  // The file name starts with the id, so IsKept accepts the file because it exists, without a
  // record.
  const FilePath file = FileInCache(id.ToText() + name);
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    return client.DownloadExperienceAsync(id, to, nullptr, report);
  };
  Entry entry = ExperienceEntry(modelID, id, file, name);
  // Without a model a lost connection makes the request fail, even if an older copy is kept.
  entry.mayBeOlder = !modelID.IsEmpty();
  // What opens with a model has a name that nobody sees.
  const std::shared_ptr<ServerCacheHandler> server = modelID.IsEmpty() ? nullptr : CurrentServerCache();
  const std::shared_ptr<CADFile> model = server ? server->GetModelByID(modelID) : nullptr;
  if (!modelID.IsEmpty()) entry.name = model ? model->Name : "";
  // No platform date is known here, so the file is stamped with the current time and fetched on
  // each call while the platform is enabled.
  return Request(file, DateTime::UtcNow(), Fetch::Always, download, nullptr, entry);
}

FileCacheManager::FilePath FileCacheManager::RequestOutput(const std::shared_ptr<CADFile>& outputCADFile, DateTime date,
                                                           bool forceDownload, ProgressCallback progressCallback) {
  const FilePath file = FileInCache(outputCADFile->Id.ToText());
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    return client.DownloadOutputAsync(outputCADFile->Id, to, nullptr, report);
  };
  return Request(
      file, date, forceDownload ? Fetch::Always : Fetch::IfNotFresh, download, progressCallback,
      {CachedFileType::Output, outputCADFile->Id,
       [&](Lookup) { return std::make_shared<OutputCachedFile>(*file, outputCADFile); }, outputCADFile->Name});
}

FileCacheManager::FilePath FileCacheManager::RequestScan(const std::shared_ptr<CADFile>& scanFile, DateTime date,
                                                         ProgressCallback progressCallback) {
  const FilePath file = PlaceOf(CachedFileType::Scan, scanFile->Id, scanFile->Name);
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    return client.DownloadScanModelAsync(scanFile->Id, to, nullptr, report);
  };
  return Request(
      file, date, Fetch::IfNotFresh, download, progressCallback,
      {CachedFileType::Scan, scanFile->Id, [&](Lookup) { return std::make_shared<ScanCachedFile>(*file, scanFile); }});
}

FileCacheManager::FilePath FileCacheManager::RequestTemplate(Guid id, const std::string& name,
                                                             bool isTemplateInstanceRequest) {
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    return isTemplateInstanceRequest ? client.DownloadTemplateInstanceFileAsync(id, to, report)
                                     : client.DownloadTemplateOriginalFileAsync(id, to, report);
  };
  // There is no make, so nothing is recorded. Without a connection an original may come from an
  // older copy, while the request for an instance fails.
  return Request(FileInCache(id.ToText() + name), DateTime::UtcNow(), Fetch::Always, download, nullptr,
                 {.name = "Checklist", .mayBeOlder = !isTemplateInstanceRequest});
}

FileCacheManager::FilePath FileCacheManager::RequestGuide(const std::shared_ptr<Guide>& guide,
                                                          ProgressCallback progressCallback, bool forceDownload,
                                                          bool mayBeOlder) {
  const FilePath file = FileInCache(guide->Id.ToText());
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    return client.DownloadGuideAsync(guide->Id, to, nullptr, report);
  };
  // RequestToChange passes false for mayBeOlder, so that a lost connection fails there instead of
  // giving an older guide.
  return Request(file, guide->ModifiedDate, forceDownload ? Fetch::Always : Fetch::IfNotFresh, download,
                 progressCallback,
                 {CachedFileType::Guide, guide->Id,
                  [&](Lookup) { return std::make_shared<GuideCachedFile>(*file, guide); }, guide->Name, mayBeOlder});
}

FileCacheManager::FilePath FileCacheManager::RequestGuideMedia(Guid id, const std::string& name, DateTime date) {
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    return client.DownloadNonProcMediaAsync(id, to, report);
  };
  return Request(FileInCache(id.ToText() + name), date, Fetch::IfNotFresh, download, nullptr, {.name = name});
}

FileCacheManager::FilePath FileCacheManager::RequestPanorama(const std::shared_ptr<PanoramicFile>& file,
                                                             bool forceDownload, ProgressCallback progressCallback) {
  // A panorama without a name gets no place, and Request returns a failure before the package is
  // dereferenced.
  const FilePath package =
      file->Name.empty() ? std::nullopt : PlaceOf(CachedFileType::Panoramic, file->Id, file->Name + kPackageEnding);
  // Becomes true only if this call's own download arrives. It stays false for a kept package and
  // for one that another request has transferred, and those are unpacked below if their folder is
  // missing.
  bool isFetched = false;
  const auto download = [&](WebClientManager& client, const Path& to, const ProgressCallback& report) {
    return client.DownloadPanoramaPackageAsync(file->Id, to, nullptr, report).Then([&](Arrival arrival) {
      isFetched = arrival;
      return arrival;
    });
  };
  const FilePath result = Request(
      package, file->ModifiedDate, forceDownload ? Fetch::Always : Fetch::IfNotFresh, download, progressCallback,
      {CachedFileType::Panoramic, file->Id,
       [&](Lookup) { return std::make_shared<PanoramicCachedFile>(*package, file); }, file->Name});
  if (result && !isFetched) UnpackPanorama(*result);
  return result;
}

engine::Job<std::optional<ItemData>> FileCacheManager::RequestItemDataAsync(Guid id, std::string itemName) {
  return engine::StartJob([this, id, itemName = std::move(itemName)]() -> std::optional<ItemData> {
    const auto client = WebClientManager::Instance();
    if (!client) return std::nullopt;
    ++transfers_;
    Reply<ItemData> reply = client->RequestItemDataAsync(id, itemName).Result();
    // Counted down before the throw, so that a failed reply leaves the count right.
    --transfers_;
    // The failure reaches the caller as an exception from the job, while a missing client gives an
    // empty result.
    if (!reply) throw std::runtime_error(reply.Error);
    return std::move(reply.Result);
  });
}

void FileCacheManager::AddScanToCache(const std::shared_ptr<CADFile>& scanFile, const Path& file) {
  if (!fs::exists(file)) return;
  // With the scan's own date on the file, a later RequestScan that finds it at its place sees it
  // as fresh.
  Stamp(file, scanFile->ModifiedDate);
  Record(
      {CachedFileType::Scan, scanFile->Id, [&](Lookup) { return std::make_shared<ScanCachedFile>(file, scanFile); }});
}

}  // namespace brindlow
