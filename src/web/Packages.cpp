/*
 * Moves experience packages between the platform, the file cache and a reader. LoadPackage runs a
 * reader as a background load and waits for it with a progress display. SavePackage has
 * WriteAndSend make, compare and upload a package on a worker, then refreshes the model's record
 * and has a second job bring the kept copy up to date. UndatedUploads links the two: bytes are
 * noted under the replaced copy's date before sending, consulted when the platform lists a newer
 * copy, and forgotten once the upload's date is known or a copy of that date has been loaded.
 */
#include "web/Packages.h"

#include "engine/core/Log.h"
#include "engine/data/File.h"
#include "shell/HasFileSize.h"
#include "shell/Managers.h"
#include "web/AskToSignIn.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectToSave.h"
#include "web/LatestRecord.h"
#include "web/ModelRecords.h"
#include "web/ShowProgressOf.h"
#include "web/UndatedUploads.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace {

// A package below this size counts as not made, which includes the empty one that is left when
// Write throws.
constexpr size_t kLeastPackageBytes = 11;

// Keeps the bytes beside the answer, since SavePackage still needs their size and content after
// the upload. The early returns of WriteAndSend leave both the files and the package empty.
struct Sent {
  SaveExperienceResponse response;
  engine::Bytes package;
};

// The key under which an upload is noted and forgotten. A package that replaces nothing has the
// default date.
engine::DateTime ReplacedDate(const PackageUpload& upload) {
  return upload.Replaces ? upload.Replaces->ModifiedDate : engine::DateTime();
}

// Whether what the platform lists has nothing that is missing here, though it has a newer date: it was sent from this
// computer, which could not learn that date, in this run or before the program ended. With an error it can't be told.
bool IsSameAsOpened(WebClientManager& client, const Experience& opened, const Experience& listed, std::string& error) {
  const auto cache = Managers::Get<FileCacheManager>();
  const std::shared_ptr<ServerCacheHandler> server = cache ? cache->CurrentServerCache() : nullptr;
  if (!server) return false;
  const std::shared_ptr<CachedFile> kept = server->GetCachedFileByID(CachedFileType::Experience, listed.Id.ToText());
  std::error_code ignored;
  // The kept file stands for the opened copy only if its size is the listed one and its file time
  // equals the opened date.
  const bool isKept = kept && HasFileSize(kept->FilePath, listed.FileSize) &&
                      engine::DateTime::FromFile(std::filesystem::last_write_time(kept->FilePath, ignored)) ==
                          opened.ModifiedDate;  // else it was fetched since
  // With neither a matching kept file nor an upload noted under that date there is nothing to
  // compare with, so the download is spared.
  if (!isKept && !UndatedUploads::HasAny(opened.ModifiedDate)) return false;
  // A new name for each download keeps it from overwriting the kept file, which is compared with
  // it below. It is removed again as soon as it has been read.
  const std::filesystem::path newest = server->CachePath() / (engine::Guid::New().ToText() + kPartFileEnding);
  const Arrival arrival = client.DownloadExperienceAsync(listed.Id, newest, nullptr, nullptr).Result();
  // After a failed download the returned value has no meaning: the caller must look at the error
  // first.
  if (!arrival) error = "Nothing was saved, as the newest version can't be fetched.\n" + arrival.Advice();
  const std::string package = arrival ? engine::ReadFile(newest) : "";
  std::filesystem::remove(newest, ignored);
  // The bytes decide, not the dates: equal content means that replacing the listed copy loses
  // nothing.
  return UndatedUploads::Has(opened.ModifiedDate, package) || (isKept && package == engine::ReadFile(kept->FilePath));
}

// Blocks on the platform's answers, so it belongs on a worker. Nothing is uploaded unless the
// connection, the writing and the comparison with the latest record have all succeeded.
Sent WriteAndSend(const PackageUpload& upload) {
  // An empty reason means that the user declined, so the response then has the flag but no error
  // text.
  if (const std::optional<std::string> reason = ConnectToSave())
    return {{.error = *reason, .wasDeclined = reason->empty()}, {}};
  engine::Bytes package;
  try {
    package = upload.Write();
  } catch (const std::exception&) {
    // The exception ends here: the package is still empty and the size check below turns that into
    // the error text.
    engine::Log::Failure("Writing a package");
  }
  if (package.size() < kLeastPackageBytes) return {{.error = "Error: Failed to create " + upload.Kind + " data."}, {}};
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (upload.Replaces) {
    const auto latest = [&] { return LatestRecordOf(upload.ModelId, *upload.Replaces); };
    const auto listed = RequestForSave(latest);
    CopyToReplace stored = CompareWithLatest(*upload.Replaces, listed);
    // The download happens only if there is a newer copy. It can also set the error, so the error
    // has to be tested after this line and before isNewer is used.
    const bool isNewer = stored.NewerCopy && !IsSameAsOpened(*client, *upload.Replaces, **listed.Result, stored.Error);
    if (!stored.Error.empty()) return {{.error = stored.Error}, {}};
    if (isNewer) return {{.newerCopy = stored.NewerCopy}, {}};
  }
  UndatedUploads::Add(ReplacedDate(upload), engine::AsText(package));  // before the answer, which may get lost
  // A call without a response becomes an empty one, which has no files and so counts as not
  // stored.
  SaveExperienceResponse response = upload.Send(*client, package).Result().value_or(SaveExperienceResponse());
  // SavePackage takes a response with files as stored, so an error must not leave any in it.
  if (!response.error.empty()) response.files.clear();
  return {std::move(response), std::move(package)};
}

// On a worker. Without a date of its own, the kept copy keeps the old one: it is fetched again when that is possible.
void ReplaceKeptCopy(engine::Guid modelId, engine::Guid id, const std::shared_ptr<Experience>& saved,
                     const engine::Bytes& package) {
  const auto cache = Managers::Get<FileCacheManager>();
  if (!cache) return;
  // With the platform's record the kept copy gets the new date along with the new bytes.
  if (saved) return cache->ReplaceKeptCopy(modelId, *saved, package);
  const std::shared_ptr<ServerCacheHandler> server = cache->CurrentServerCache();
  const auto kept = server ? std::dynamic_pointer_cast<ExperienceCachedFile>(
                                 server->GetCachedFileByID(CachedFileType::Experience, id.ToText()))
                           : nullptr;
  // Without that record the one in the cache serves again. If no copy was kept, nothing is
  // written.
  if (kept) cache->ReplaceKeptCopy(modelId, *kept->Experience, package);
}

}  // namespace

engine::Task<PackageResult> LoadPackage(std::shared_ptr<IExperienceFileLoader> reader, PackageRequest request) {
  // Shared with the callbacks below, so the load lives as long as one of them may still ask for
  // its state.
  const auto load = std::make_shared<ExperienceFileLoaded>(std::move(reader), request.ModelId, request.Experience.get(),
                                                           request.ForceDownload);
  load->LoadInBackground();
  WorkInProgress work{.isComplete = [load] { return load->IsComplete(); },
                      .progress = &BackgroundLoad::Progress,
                      .opensPanel = request.OpensPanel};
  if (request.CanCancel) work.cancel = [load] { load->CancelLoad(); };
  const bool hasEnded = co_await ShowProgressOf(std::move(work), request.Indicator, request.Message);
  // The load has not ended in this case, so neither its error nor its experience may be looked at.
  if (!hasEnded) co_return PackageResult{.WasCancelled = true};
  if (load->IsError()) co_return PackageResult{.Error = load->Error()};
  const engine::DateTime date = load->LoadedExperience()->ModifiedDate;
  UndatedUploads::Forget(date);  // what was sent in place of this copy may have changes that are missing in it
  co_return PackageResult{.StoredDate = date};
}

engine::Task<SaveExperienceResponse> SavePackage(PackageUpload upload) {
  // The job has its own copy of the upload, so it doesn't depend on this routine's frame.
  const auto send = [upload] { return WriteAndSend(upload); };
  Sent sent = co_await engine::StartJob(send);
  // Covers a declined sign-in, an error and a newer copy alike: nothing was stored, so the record
  // and the cache stay as they are.
  if (sent.response.files.empty()) co_return sent.response;

  const std::shared_ptr<CADFile> model = co_await ModelRecords::Instance().Refresh(upload.ModelId);
  // An id that can't be parsed becomes the default one, by which the lookup below is then made.
  const engine::Guid id = engine::Guid::Parse(sent.response.files.front().id).value_or(engine::Guid());
  const std::shared_ptr<Experience> saved = model ? model->GetExperienceByID(id) : nullptr;
  const std::optional<engine::DateTime> date = DateOfUpload(saved, sent.package.size());
  // Without a known date the caller goes on with the replaced one, under which the upload is still
  // noted. A later save can thus recognise its own bytes.
  sent.response.storedDate = date.value_or(ReplacedDate(upload));
  sent.response.isDateMissing = !saved;
  if (date) UndatedUploads::Forget(ReplacedDate(upload));
  // Three cases: with a date the copy is replaced under the new record, without a record it is
  // replaced under the old date, and with a record but no date it is left alone.
  if (date || !saved)  // else the platform has somebody's newer one
    co_await engine::StartJob([modelId = upload.ModelId, id, saved, package = std::move(sent.package)] {
      ReplaceKeptCopy(modelId, id, saved, package);
    });
  co_return sent.response;
}

}  // namespace brindlow
