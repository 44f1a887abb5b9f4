// The copies of what people change and save again.
#include "engine/core/Log.h"
#include "engine/data/File.h"
#include "web/cache/CacheFileName.h"
#include "web/cache/FileCacheManager.h"
#include "web/IsPlatformEnabled.h"
#include "web/LatestRecord.h"

namespace brindlow {

namespace fs = std::filesystem;
using engine::DateTime;
using engine::Guid;

namespace {

using FilePath = FileCacheManager::FilePath;

// Empty for no path and for a file that can't be read, so GiveLatest and ReplaceKeptCopy also use
// it to test whether a copy exists.
std::optional<DateTime> DateOf(const FilePath& file) {
  if (!file) return std::nullopt;
  std::error_code missing;
  const fs::file_time_type written = fs::last_write_time(*file, missing);
  return missing ? std::nullopt : std::optional(DateTime::FromFile(written));
}

// The caller's record stays as it is: other threads may read it.
template <class Record>
void SetDate(std::shared_ptr<Record>& record, const DateTime& date) {
  record = std::make_shared<Record>(*record);
  record->ModifiedDate = date;
}

bool IsAnswering() {
  return IsPlatformEnabled() && WebClientManager::Instance()->IsAnswering();
}

// On false the callers add no record for the package.
bool Write(const fs::path& file, const engine::Bytes& package, const DateTime& date) {
  try {
    engine::WriteFile(file, engine::AsText(package));
    // Writing leaves the current time on the file. Without the platform's date the next request
    // would see the copy as outdated and fetch it again.
    fs::last_write_time(file, date.ToFile());
    return true;
  } catch (const std::exception& error) {
    engine::Log::Warning("[Cache] {} stays as it was before the save: {}", file.string(), error.what());
    return false;
  }
}

}  // namespace

// `listed` is the platform's reply. If it answers without telling of the record, only a transfer is sure to bring the
// newest copy.
template <class Record>
FilePath FileCacheManager::GiveLatest(std::shared_ptr<Record>& record, const Reply<std::shared_ptr<Record>>& listed,
                                      const std::function<FilePath()>& kept,
                                      const std::function<FilePath(bool mustFetch)>& request) {
  // A reply can succeed and still hold a null record, which counts as not listed.
  const bool isListed = listed && *listed.Result;
  if (isListed) record = *listed.Result;
  // A kept copy is looked for only if the record isn't listed and the platform isn't answering. If
  // it answers without listing the record, request(true) forces a transfer. If the record is
  // listed, request(false) transfers only what its new date or the caller calls for.
  const FilePath copy = isListed || IsAnswering() ? std::nullopt : kept();
  const bool isKept = DateOf(copy).has_value();
  if (isKept) TellOfKeptCopy(*copy, record->Name);
  const FilePath file = isKept ? copy : request(!isListed);
  // Without a connection the file may be older than the record says, so the record takes the date
  // of the file that is really given.
  if (file && !IsAnswering()) SetDate(record, DateOf(file).value_or(record->ModifiedDate));
  return file;
}

FilePath FileCacheManager::RequestLatest(Guid modelID, std::shared_ptr<Experience>& experience, bool forceDownload) {
  // Both lambdas hold the experience by reference on purpose: GiveLatest may replace it with the
  // listed record before it calls request, which then uses the new name and date.
  const auto kept = [&]() -> FilePath {
    const FilePath file =
        PlaceOf(CachedFileType::Experience, experience->Id, PackageName(*experience), modelID.ToText());
    return file && IsKept(*file, CachedFileType::Experience, experience->Id) ? file : std::nullopt;
  };
  const auto request = [&](bool mustFetch) {
    // An experience without a name is requested by id and file name. That overload always asks for
    // a transfer, so mustFetch isn't needed there.
    return experience->Name.empty() ? RequestExperience(modelID, experience->Id, experience->File)
                                    : RequestExperience(modelID, PackageName(*experience), experience->Id,
                                                        experience->ModifiedDate, forceDownload || mustFetch, nullptr);
  };
  return GiveLatest<Experience>(experience, LatestRecordOf(modelID, *experience), kept, request);
}

FilePath FileCacheManager::RequestLatest(std::shared_ptr<Guide>& guide) {
  // The file is named by the id alone, so GiveLatest's test that it exists is enough.
  const auto kept = [&] { return FileInCache(guide->Id.ToText()); };
  const auto request = [&](bool mustFetch) { return RequestGuide(guide, nullptr, mustFetch); };
  return GiveLatest<Guide>(guide, LatestRecordOf(*guide), kept, request);
}

// Unlike RequestLatest, this fails with the platform's error if there is no reply, so that changes
// don't start from an older copy.
FilePath FileCacheManager::RequestToChange(std::shared_ptr<Guide>& guide) {
  const Reply<std::shared_ptr<Guide>> listed = LatestRecordOf(*guide);
  if (!listed) return Arrival{.Failure = listed.Error};
  const bool isListed = *listed.Result != nullptr;
  if (isListed) guide = *listed.Result;
  // Without a listed record the date at hand may be old, and a match with it would prove nothing,
  // so the guide is transferred anyway.
  return RequestGuide(guide, nullptr, /*forceDownload*/ !isListed, /*mayBeOlder*/ false);
}

// The platform may have given the package another name.
void FileCacheManager::ReplaceKeptCopy(Guid modelID, const Experience& uploaded, const engine::Bytes& package) {
  const std::shared_ptr<ServerCacheHandler> server = CurrentServerCache();
  const FilePath file = PlaceOf(CachedFileType::Experience, uploaded.Id, PackageName(uploaded), modelID.ToText());
  if (!server || !file) return;
  // The old record is read before the new one is added, as it holds the former path and model.
  const auto kept = std::dynamic_pointer_cast<ExperienceCachedFile>(
      server->GetCachedFileByID(CachedFileType::Experience, uploaded.Id.ToText()));
  // An upload replaces a copy but doesn't start one: with neither a record nor a kept file,
  // nothing is written.
  if ((!kept && !IsKept(*file, CachedFileType::Experience, uploaded.Id)) ||
      !Write(*file, package, uploaded.ModifiedDate))
    return;
  // If the uploaded experience has no model, the one from the old record is carried over.
  const std::shared_ptr<CADFile> model = uploaded.AssociatedCADFile();
  server->AddToCachedUnderstanding(std::make_shared<ExperienceCachedFile>(*file, std::make_shared<Experience>(uploaded),
                                                                          model || !kept ? model : kept->CADFile));
  // The file under the former name goes last, once the new one is written and recorded. With an
  // unchanged path it is the new file itself and must stay.
  if (kept && kept->FilePath != file->string()) kept->DeleteCachedFile();
}

void FileCacheManager::ReplaceKeptCopy(const Guide& uploaded, const engine::Bytes& package, PackageNeeds needs) {
  const std::shared_ptr<ServerCacheHandler> server = CurrentServerCache();
  const FilePath file = FileInCache(uploaded.Id.ToText());
  // The order of the tests matters: a guide that isn't kept is never written, and one that
  // couldn't be written gets no new record.
  if (server && DateOf(file) && Write(*file, package, uploaded.ModifiedDate))
    server->AddToCachedUnderstanding(
        std::make_shared<GuideCachedFile>(*file, std::make_shared<Guide>(uploaded), std::move(needs)));
}

}  // namespace brindlow
