#include "guides/model/package/UploadGuide.h"

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "guides/model/package/GuideDataSaver.h"
#include "guides/model/package/SaveGuide.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/records/Guide.h"

namespace brindlow {

namespace {

constexpr size_t kLeastPackageBytes = 11;
constexpr const char* kNoPackage = "Error: Failed to save guide data.";
constexpr const char* kNotStored = "Error: failed to save guide.";

// The platform's client answers a stored guide with its name, and a refused one with an empty text: the name must not
// be empty, or the two would look alike.
std::string UploadName(const GuideXML& guide, const Guide& listed, bool saveAsNew) {
  std::string name = guide.Name.value_or("");
  if (name.empty()) name = listed.Name.empty() ? "Guide" : listed.Name;
  return saveAsNew ? name + '_' + engine::DateText(engine::DateTime::Now(), "ddMMMyy-HHmmss") : name;
}

GuideSaveResult PackAndSend(const GuideXML& guide, const Guide& listed, bool saveAsNew) {
  engine::Bytes package = SaveGuide::SaveToZipBytes(guide);
  if (package.size() < kLeastPackageBytes) return {.Text = kNoPackage};
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client) return {.Text = kNotStored};

  const std::string name = UploadName(guide, listed, saveAsNew);
  const std::string folderId = saveAsNew ? listed.FolderId.ToText() : "";
  const std::string layoutId = saveAsNew ? listed.ProductionLayoutId.ToText() : "";
  const std::string answer =
      client->ExportGuideAsync(listed.Id.ToText(), std::move(package), name, !saveAsNew, folderId, layoutId)
          .Result()
          .value_or("");
  if (answer != name) return {.Text = answer.empty() ? kNotStored : fmt::format("{}\n{}", kNotStored, answer)};

  // The cache compares its copy with the listed date, which is from before this save: the old copy would pass as fresh.
  if (const auto cache = Managers::Get<FileCacheManager>(); cache && !saveAsNew)
    cache->DeleteCachedFileByID(CachedFileType::Guide, listed.Id);
  return {.IsSaved = true, .Text = name};
}

}  // namespace

GuideSaveResult UploadGuide(GuideDataSaver& saver, const Guide& listed, bool saveAsNew) {
  try {
    return PackAndSend(saver.GuideXML(), listed, saveAsNew);
  } catch (const std::exception&) {
    engine::Log::Failure("Saving a guide");
    return {.Text = kNoPackage};
  }
}

}  // namespace brindlow
