#include "web/cache/FetchNeeds.h"

#include "web/cache/CacheFileName.h"
#include "web/PlainFiles.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

using engine::Guid;

namespace {

enum class Outcome { Arrived, Failed, UnknownToPlatform };

Outcome OutcomeOf(const FileCacheManager::FilePath& file) {
  return file ? Outcome::Arrived : Outcome::Failed;
}

template <class Record>
std::shared_ptr<Record> Find(const std::vector<std::shared_ptr<Record>>& records, Guid id) {
  const auto found = std::ranges::find_if(records, [&](const auto& record) { return record->Id == id; });
  return found == records.end() ? nullptr : *found;
}

// As these are asked for when the model opens.
FileCacheManager::FilePath RequestAddition(FileCacheManager& cache, Guid modelId, const Experience& addition) {
  return cache.RequestExperience(modelId, addition.Id, addition.File);
}

class NeedFetcher {
 public:
  NeedFetcher(FileCacheManager& cache, CachedFileType type)
      : cache_(cache), isForGuide_(type == CachedFileType::Guide) {}

  Outcome Fetch(const PackageNeed& need) {
    if (need.Kind == PackageNeedKind::Scan) return FetchScan(need);
    if (need.Kind == PackageNeedKind::Media) return FetchMedia(need);
    const Reply<std::shared_ptr<CADFile>> reply =
        cache_.FindRecord(need.Kind == PackageNeedKind::Model ? need.Id : need.ModelId);
    if (!reply) return Outcome::Failed;
    return *reply.Result ? FetchOfModel(need, *reply.Result) : Outcome::UnknownToPlatform;
  }

 private:
  Outcome FetchOfModel(const PackageNeed& need, const std::shared_ptr<CADFile>& model) {
    if (need.Kind == PackageNeedKind::Model) {
      const Outcome outcome = OutcomeOf(cache_.RequestCADModel(model->Id, model->ModifiedDate, nullptr));
      return isForGuide_ && !FetchAccompanying(cache_, *model) ? Outcome::Failed : outcome;  // which it may animate
    }
    if (need.Kind == PackageNeedKind::Output) {
      const std::shared_ptr<Output> output = Find(model->Outputs, need.Id);
      if (!output) return Outcome::UnknownToPlatform;
      return OutcomeOf(cache_.RequestOutput(output->MakeCADFile(model), output->ModifiedDate, false, nullptr));
    }
    const std::shared_ptr<Experience> experience = model->GetExperienceByID(need.Id);
    if (!experience) return Outcome::UnknownToPlatform;
    if (need.Kind == PackageNeedKind::Addition) return OutcomeOf(RequestAddition(cache_, model->Id, *experience));
    const bool isThere = cache_.RequestCADModel(model->Id, model->ModifiedDate, nullptr) &&
                         cache_.RequestExperience(model->Id, PackageName(*experience), experience->Id,
                                                  experience->ModifiedDate, false, nullptr) &&
                         FetchAccompanying(cache_, *model) &&
                         FetchNeeds(cache_, CachedFileType::Experience, experience->Id, nullptr);
    return isThere ? Outcome::Arrived : Outcome::Failed;
  }

  Outcome FetchScan(const PackageNeed& need) {
    if (!scans_) scans_ = FetchPlainFiles(kScanListing, AdditionalFileKinds::ExpNameScanData);
    const std::shared_ptr<CADFile> scan = Find(*scans_, need.Id);
    return scan ? OutcomeOf(cache_.RequestScan(scan, scan->ModifiedDate, nullptr)) : UnlessNone(*scans_);
  }

  Outcome FetchMedia(const PackageNeed& need) {
    if (!media_) {
      media_ = FetchPlainFiles(kMediaListing, kGuideMediaType);
      const CADFiles videos = ReadPlainFiles(cache_.CachePath() / kMediaListing, kPathVideoType);
      media_->insert(media_->end(), videos.begin(), videos.end());
    }
    const std::shared_ptr<CADFile> file = Find(*media_, need.Id);
    return file ? OutcomeOf(cache_.RequestGuideMedia(need.Id, need.Name, file->ModifiedDate)) : UnlessNone(*media_);
  }

  // An empty list may be one that could not be fetched.
  static Outcome UnlessNone(const CADFiles& listed) {
    return listed.empty() ? Outcome::Failed : Outcome::UnknownToPlatform;
  }

  FileCacheManager& cache_;
  const bool isForGuide_;
  std::optional<CADFiles> scans_, media_;
};

}  // namespace

bool FetchNeeds(FileCacheManager& cache, CachedFileType type, Guid id, const ProgressCallback& report) {
  const std::shared_ptr<ServerCacheHandler> server = cache.CurrentServerCache();
  const auto package =
      server ? std::dynamic_pointer_cast<ExperienceCachedFile>(server->GetCachedFileByID(type, id.ToText())) : nullptr;
  if (!package) return false;
  NeedFetcher fetcher(cache, type);
  bool isWhole = true;
  for (size_t i = 0; i < package->Needs.size(); ++i) {
    const PackageNeed& need = package->Needs[i];
    const Outcome outcome = server->Has(need) ? Outcome::Arrived : fetcher.Fetch(need);
    if (outcome == Outcome::UnknownToPlatform) server->DropNeed(type, id.ToText(), need);
    isWhole &= outcome != Outcome::Failed;
    if (report) report(static_cast<float>(i + 1) / static_cast<float>(package->Needs.size()));
  }
  return isWhole;
}

bool FetchAccompanying(FileCacheManager& cache, const CADFile& model) {
  using namespace AdditionalFileKinds;
  bool isWhole = true;
  for (const std::shared_ptr<Experience>& experience : model.Experiences) {
    if (experience->IsUserSelectable() || cache.GetExperienceCachedStatus(*experience)) continue;
    const std::string& type = experience->Type;
    const bool isAddition = type == ExpNameAnimation || type == ExpNamePMI || type == ExpNameSwapConfiguration;
    const auto file = isAddition ? RequestAddition(cache, model.Id, *experience)
                                 : cache.RequestExperience(model.Id, PackageName(*experience), experience->Id,
                                                           experience->ModifiedDate, false, nullptr);
    isWhole &= file.has_value();
  }
  return isWhole;
}

}  // namespace brindlow
