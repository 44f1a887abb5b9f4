/*
 * Works through the needs noted with a kept package and requests those that aren't in the cache
 * yet. FetchNeeds hands a missing need to a NeedFetcher, which finds the model record or listing
 * that the need belongs to and makes the matching request. A need that the platform doesn't have
 * is dropped, while one that failed makes the whole fetch fail. A needed layout leads back into
 * FetchNeeds, for what its own package names.
 */
#include "web/cache/FetchNeeds.h"

#include "web/cache/CacheFileName.h"
#include "web/PlainFiles.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

using engine::Guid;

namespace {

// UnknownToPlatform stands apart from Failed because FetchNeeds drops such a need, so it must rest
// on a current record or listing.
enum class Outcome { Arrived, Failed, UnknownToPlatform };

template <class Record>
std::shared_ptr<Record> Find(const std::vector<std::shared_ptr<Record>>& records, Guid id) {
  const auto found = std::ranges::find_if(records, [&](const auto& record) { return record->Id == id; });
  return found == records.end() ? nullptr : *found;
}

// As these are asked for when the model opens.
FileCacheManager::FilePath RequestAddition(FileCacheManager& cache, Guid modelId, const Experience& addition) {
  // This overload downloads even when a copy is there, so both ways to it look for a kept copy
  // beforehand.
  return cache.RequestExperience(modelId, addition.Id, addition.File);
}

// Serves one FetchNeeds call: a listing is read at its first use and then reused, and the last
// failed request is remembered.
class NeedFetcher {
 public:
  NeedFetcher(FileCacheManager& cache, CachedFileType type)
      : cache_(cache), isForGuide_(type == CachedFileType::Guide) {}

  Outcome Fetch(const PackageNeed& need) {
    if (need.Kind == PackageNeedKind::Scan) return FetchListed(need, scans_);
    if (need.Kind == PackageNeedKind::Media) return FetchListed(need, media_);
    // An output, addition or layout is found through its model's record, hence ModelId; for a
    // model, need.Id is itself the record's id.
    const Reply<std::shared_ptr<CADFile>> reply =
        cache_.FindRecord(need.Kind == PackageNeedKind::Model ? need.Id : need.ModelId);
    if (!reply) return Outcome::Failed;
    const Outcome outcome = *reply.Result ? FetchOfModel(need, *reply.Result) : Outcome::UnknownToPlatform;
    // FindRecord may answer with an older, kept record and an error text. What such a record lacks
    // counts as Failed, so the need stays for another try.
    return outcome == Outcome::UnknownToPlatform ? IfNewest(reply.Error.empty()) : outcome;
  }
  const Arrival& LastFailure() const { return failure_; }

 private:
  // Of the platform's files that it keeps as they are.
  struct Listing {
    const char* name;
    std::vector<std::string_view> types;
    std::optional<CADFiles> files = {};
    bool isNewest = false;
  };

  Outcome FetchOfModel(const PackageNeed& need, const std::shared_ptr<CADFile>& model) {
    if (need.Kind == PackageNeedKind::Model) {
      const Outcome outcome = OutcomeOf(cache_.RequestCADModel(model->Id, model->ModifiedDate, nullptr));
      // Runs even if the model failed, but the model's failure wins: Failed with the packages
      // Arrived gives Failed.
      const Outcome animated = isForGuide_ ? OutcomeOf(FetchAccompanying(cache_, *model)) : outcome;
      return outcome == Outcome::Arrived ? animated : outcome;
    }
    if (need.Kind == PackageNeedKind::Output) {
      const std::shared_ptr<Output> output = Find(model->Outputs, need.Id);
      if (!output) return Outcome::UnknownToPlatform;
      return OutcomeOf(cache_.RequestOutput(output->MakeCADFile(model), output->ModifiedDate, false, nullptr));
    }
    const std::shared_ptr<Experience> experience = model->GetExperienceByID(need.Id);
    if (!experience) return Outcome::UnknownToPlatform;
    if (need.Kind == PackageNeedKind::Addition) return OutcomeOf(RequestAddition(cache_, model->Id, *experience));
    // The steps stop at the first failure, and `layout` then carries its reason. FetchNeeds comes
    // last because it looks the package up among the kept files, where RequestExperience has to
    // put it first.
    Arrival layout = cache_.RequestCADModel(model->Id, model->ModifiedDate, nullptr).Arrival();
    if (layout)
      layout = cache_
                   .RequestExperience(model->Id, PackageName(*experience), experience->Id, experience->ModifiedDate,
                                      false, nullptr)
                   .Arrival();
    if (layout) layout = FetchAccompanying(cache_, *model);
    if (layout) layout = FetchNeeds(cache_, CachedFileType::Experience, experience->Id, nullptr);
    return OutcomeOf(layout);
  }

  Outcome FetchListed(const PackageNeed& need, Listing& listing) {
    if (!listing.files) Read(listing);
    const std::shared_ptr<CADFile> file = Find(*listing.files, need.Id);
    if (!file) return IfNewest(listing.isNewest);
    return OutcomeOf(need.Kind == PackageNeedKind::Scan
                         ? cache_.RequestScan(file, file->ModifiedDate, nullptr)
                         : cache_.RequestGuideMedia(need.Id, need.Name, file->ModifiedDate));
  }

  void Read(Listing& listing) const {
    listing.isNewest = FetchPlainListing(listing.name);
    // Set even when nothing can be read, so that the next need of this kind doesn't fetch the
    // listing again.
    listing.files.emplace();
    for (const std::string_view type : listing.types)
      std::ranges::move(ReadPlainFiles(cache_.CachePath() / listing.name, type), std::back_inserter(*listing.files));
  }

  Outcome OutcomeOf(const FileCacheManager::FilePath& file) { return OutcomeOf(file.Arrival()); }
  Outcome OutcomeOf(const Arrival& arrival) {
    if (!arrival) failure_ = arrival;
    return arrival ? Outcome::Arrived : Outcome::Failed;
  }

  // What an older record or listing lacks, the platform may have.
  static Outcome IfNewest(bool isNewest) { return isNewest ? Outcome::UnknownToPlatform : Outcome::Failed; }

  FileCacheManager& cache_;
  const bool isForGuide_;
  Listing scans_{kScanListing, {AdditionalFileKinds::ExpNameScanData}};
  Listing media_{kMediaListing, {kGuideMediaType, kPathVideoType}};
  Arrival failure_;
};

}  // namespace

Arrival FetchNeeds(FileCacheManager& cache, CachedFileType type, Guid id, const ProgressCallback& report) {
  const std::shared_ptr<ServerCacheHandler> server = cache.CurrentServerCache();
  // The cast also takes guides, whose entries derive from ExperienceCachedFile.
  const auto package =
      server ? std::dynamic_pointer_cast<ExperienceCachedFile>(server->GetCachedFileByID(type, id.ToText())) : nullptr;
  if (!package) return {};
  NeedFetcher fetcher(cache, type);
  bool isWhole = true;
  for (size_t i = 0; i < package->Needs.size(); ++i) {
    const PackageNeed& need = package->Needs[i];
    // A model that was kept for a layout may lack what a guide animates.
    const bool isThere = server->Has(need) && !(type == CachedFileType::Guide && need.Kind == PackageNeedKind::Model);
    const Outcome outcome = isThere ? Outcome::Arrived : fetcher.Fetch(need);
    // Dropping leaves `isWhole` alone: with two needs Arrived and one UnknownToPlatform the result
    // is still a success.
    if (outcome == Outcome::UnknownToPlatform) server->DropNeed(type, id.ToText(), need);
    isWhole &= outcome != Outcome::Failed;
    // Counts needs, not bytes, and failed ones too: four needs give 0.25, 0.5, 0.75 and 1.
    if (report) report(static_cast<float>(i + 1) / static_cast<float>(package->Needs.size()));
  }
  return isWhole ? Arrival{true} : fetcher.LastFailure();
}

Arrival FetchAccompanying(FileCacheManager& cache, const CADFile& model) {
  using namespace AdditionalFileKinds;
  // One failure doesn't stop the others, and the last one is returned. A model without such
  // packages gives a success.
  Arrival whole{true};
  for (const std::shared_ptr<Experience>& experience : model.Experiences) {
    // A kept copy will do here whatever its date, as no date is compared.
    if (experience->IsUserSelectable() || cache.GetExperienceCachedStatus(*experience)) continue;
    const std::string& type = experience->Type;
    const bool isAddition = type == ExpNameAnimation || type == ExpNamePMI || type == ExpNameSwapConfiguration;
    const auto file = isAddition ? RequestAddition(cache, model.Id, *experience)
                                 : cache.RequestExperience(model.Id, PackageName(*experience), experience->Id,
                                                           experience->ModifiedDate, false, nullptr);
    if (!file) whole = file.Arrival();
  }
  return whole;
}

}  // namespace brindlow
