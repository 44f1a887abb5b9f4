/*
 * Collects the package files of one or several experiences and gives them to a reader on a worker.
 * The constructors fill either a list of paths or a list of experiences; Load calls Fetch only
 * when there are no paths yet, and Fetch turns experiences into paths through the file cache. What
 * goes wrong ends as the error of the base class, whether it is reported or thrown.
 */
#include "web/ExperienceLoading.h"

#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

ExperienceFileLoaded::ExperienceFileLoaded(std::shared_ptr<IExperienceFileLoader> loader, bool forceDownload,
                                           std::filesystem::path expPath)
    : loader_(std::move(loader)), modelId_(ExperienceData::ModelId), forceDownload_(forceDownload) {
  // A given file makes Load skip the cache, so forceDownload has no effect on it. Without one the
  // current experience is copied, and a null stays in the list until Fetch throws for it.
  if (!expPath.empty())
    zipFiles_.push_back(std::move(expPath));
  else
    experiences_.push_back(ExperienceData::Experience ? std::make_shared<Experience>(*ExperienceData::Experience)
                                                      : nullptr);
}

ExperienceFileLoaded::ExperienceFileLoaded(std::shared_ptr<IExperienceFileLoader> loader, engine::Guid modelId,
                                           std::vector<std::shared_ptr<Experience>> experienceFiles)
    : loader_(std::move(loader)), modelId_(modelId), experiences_(std::move(experienceFiles)), isSeveral_(true) {}

ExperienceFileLoaded::ExperienceFileLoaded(std::shared_ptr<IExperienceFileLoader> loader, engine::Guid modelId,
                                           const Experience* experience, bool forceDownload)
    : loader_(std::move(loader)),
      modelId_(modelId),
      experiences_{experience ? std::make_shared<Experience>(*experience) : nullptr},
      forceDownload_(forceDownload) {}

GuideFileLoader::GuideFileLoader(std::shared_ptr<IExperienceFileLoader> loader,
                                 const std::optional<std::filesystem::path>& zipFile)
    : ExperienceFileLoaded(std::move(loader), zipFile ? std::vector{*zipFile} : std::vector<std::filesystem::path>()) {}

std::string ExperienceFileLoaded::FailurePrefix() const {
  return "The experience file is not available at this time.\n\n";
}

void ExperienceFileLoaded::Fetch() {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  if (!cache) throw std::runtime_error("no file cache is registered");
  for (std::shared_ptr<Experience>& experience : experiences_) {
    if (!experience) throw std::runtime_error("no experience is chosen");
    const FileCacheManager::FilePath file = isSeveral_
                                                ? cache->RequestExperience(modelId_, experience->Id, experience->File)
                                                : cache->RequestLatest(modelId_, experience, forceDownload_);
    // A missing package doesn't stop the loop: of three with the second missing, the other two go
    // to the reader.
    if (file)
      zipFiles_.push_back(*file);
    else
      failure_ = file.Arrival();
  }
}

void ExperienceFileLoaded::Load() {
  SetProcessing();
  if (zipFiles_.empty()) Fetch();
  // Reached with no path at all, which is also how a guide without a package fails, as both its
  // lists are empty.
  if (zipFiles_.empty()) return Fail(FailurePrefix() + failure_.Advice());
  std::string error;
  const bool isRead =
      isSeveral_ ? loader_->LoadFromZips(zipFiles_, error) : loader_->LoadFromZip(zipFiles_.front(), error);
  if (!isRead) Fail(error.empty() ? "The experience file could not be loaded." : error);
}

}  // namespace brindlow
