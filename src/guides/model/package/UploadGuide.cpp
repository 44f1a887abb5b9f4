#include "guides/model/package/UploadGuide.h"

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "guides/model/package/GuideDataSaver.h"
#include "guides/model/package/GuideNeeds.h"
#include "guides/model/package/LoadGuideFile.h"
#include "guides/model/package/SaveGuide.h"
#include "shell/Managers.h"
#include "web/AskToSignIn.h"
#include "web/cache/FileCacheManager.h"
#include "web/LatestRecord.h"

namespace brindlow {

using engine::Guid;

namespace {

constexpr size_t kLeastPackageBytes = 11;
constexpr const char* kNoPackage = "Error: Failed to save guide data.";
constexpr const char* kNotStored = "Error: failed to save guide.";

// The platform's client answers a stored guide with its name, and a refused one with an empty text: the name must not
// be empty, or the two would look alike.
std::string UploadName(const GuideXML& guide, const Guide& listed, bool saveAsNew) {
  std::string name = listed.Name.empty() ? guide.Name.value_or("") : listed.Name;
  if (name.empty()) name = "Guide";
  return saveAsNew ? name + '_' + engine::DateText(engine::DateTime::Now(), "ddMMMyy-HHmmss") : name;
}

// None if somebody has saved again since.
std::shared_ptr<Guide> TakeOverUpload(const Guide& saved, const GuideXML& guide, const engine::Bytes& package) {
  const std::shared_ptr<Guide> listed = LatestRecordOf(saved).Result.value_or(nullptr);
  if (!DateOfUpload(listed, package.size())) return nullptr;
  if (const auto cache = Managers::Get<FileCacheManager>()) cache->ReplaceKeptCopy(*listed, package, NeedsOf(guide));
  return listed;
}

GuideSaveResult NotStored(const std::string& reason) {
  return {.Text = reason.empty() ? kNotStored : fmt::format("{}\n{}", kNotStored, reason)};
}

// The package gets the name that it is listed under.
GuideSaveResult PackAndSend(GuideXML& guide, const Guide& listed, bool saveAsNew) {
  const std::string name = UploadName(guide, listed, saveAsNew);
  guide.Name = name;
  engine::Bytes package = SaveGuide::SaveToZipBytes(guide);
  if (package.size() < kLeastPackageBytes) return {.Text = kNoPackage};
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client) return {.Text = kNotStored};
  if (!saveAsNew) {
    const CopyToReplace stored = CompareWithLatest(listed, RequestForSave([&] { return LatestRecordOf(listed); }));
    if (!stored.Error.empty()) return NotStored(stored.Error);
    if (stored.NewerCopy) return {.Text = kNotStored, .NewerCopy = stored.NewerCopy};
  }

  const std::string folderId = saveAsNew ? listed.FolderId.ToText() : "";
  const std::string layoutId = saveAsNew ? listed.ProductionLayoutId.ToText() : "";
  const std::string answer =
      client->ExportGuideAsync(listed.Id.ToText(), package, name, !saveAsNew, folderId, layoutId).Result().value_or("");
  if (answer != name) return NotStored(answer);
  return {.IsSaved = true, .Text = name, .Listed = saveAsNew ? nullptr : TakeOverUpload(listed, guide, package)};
}

// The newest guide with this one's new comments, and without those that were deleted here.
GuideSaveResult SendComments(const std::vector<GuideXML::Comment>& comments, const Guide& listed,
                             const std::vector<Guid>& opened) {
  auto latest = std::make_shared<Guide>(listed);
  const auto cache = Managers::Get<FileCacheManager>();
  const auto fetch = [&] { return cache ? cache->RequestLatest(latest) : std::nullopt; };
  const FileCacheManager::FilePath file = RequestForSave(fetch);
  LoadGuideFile reader;
  std::string error = "The guide can't be fetched.";
  if (!file || !reader.LoadFromZip(*file, error)) return NotStored(error);

  GuideXML guide = *reader.TakeGuideXML();
  const auto has = [](const auto& list, Guid id) {
    return std::ranges::find(list, id, &GuideXML::Comment::CommentId) != list.end();
  };
  std::erase_if(guide.Comments, [&](const GuideXML::Comment& stored) {
    return std::ranges::find(opened, stored.CommentId) != opened.end() && !has(comments, stored.CommentId);
  });
  for (const GuideXML::Comment& comment : comments)
    if (std::ranges::find(opened, comment.CommentId) == opened.end() && !has(guide.Comments, comment.CommentId))
      guide.Comments.push_back(comment);
  GuideSaveResult result = PackAndSend(guide, *latest, false);
  if (latest->ModifiedDate != listed.ModifiedDate) result.Listed = nullptr;  // the open guide lacks others' changes
  return result;
}

GuideSaveResult Guarded(const std::function<GuideSaveResult()>& save) {
  try {
    return save();
  } catch (const std::exception&) {
    engine::Log::Failure("Saving a guide");
    return {.Text = kNoPackage};
  }
}

}  // namespace

GuideSaveResult UploadGuide(GuideDataSaver& saver, const Guide& listed, bool saveAsNew) {
  return Guarded([&] { return PackAndSend(saver.GuideXML(), listed, saveAsNew); });
}

GuideSaveResult UploadComments(GuideDataSaver& saver, const Guide& listed, const std::vector<Guid>& opened) {
  constexpr int kMostAttempts = 5;  // each fails only if somebody else saves in the very moment
  GuideSaveResult result;
  for (int i = 0; i < kMostAttempts && (i == 0 || result.NewerCopy); ++i)
    result = Guarded([&] { return SendComments(saver.GuideXML().Comments, listed, opened); });
  result.NewerCopy.reset();
  return result;
}

}  // namespace brindlow
