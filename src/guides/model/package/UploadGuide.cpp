#include "guides/model/package/UploadGuide.h"

#include <random>
#include <thread>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Text.h"
#include "guides/model/package/GuideDataSaver.h"
#include "guides/model/package/GuideNeeds.h"
#include "guides/model/package/LoadGuideFile.h"
#include "guides/model/package/SaveGuide.h"
#include "shell/Managers.h"
#include "web/AskToSignIn.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectToSave.h"
#include "web/LatestRecord.h"

namespace brindlow {

using engine::Guid;

namespace {

constexpr size_t kLeastPackageBytes = 11;
constexpr const char* kNoPackage = "Error: Failed to save guide data.";
constexpr const char* kNotStored = "Error: failed to save guide.";
constexpr const char* kNotFetched = "The guide can't be fetched.";
constexpr int kMostAttempts = 20;  // each fails only if somebody else saves in the very moment, as a whole class may
constexpr int kMostFailures = 3;   // in putting back what an upload has replaced
constexpr double kLeastWait = 1;   // seconds

using Comments = std::vector<GuideXML::Comment>;
using Upload = engine::Job<std::optional<std::string>>;

std::vector<Guid> IdsOf(const Comments& comments) {
  std::vector<Guid> ids;
  for (const GuideXML::Comment& comment : comments) ids.push_back(comment.CommentId);
  return ids;
}

bool Contains(const std::vector<Guid>& ids, Guid id) {
  return std::ranges::find(ids, id) != ids.end();
}

// The platform's client answers a stored guide with its name, and a refused one with an empty text: the name must not
// be empty, or the two would look alike.
std::string UploadName(const GuideXML& guide, const Guide& listed, bool saveAsNew) {
  std::string name = listed.Name.empty() ? guide.Name.value_or("") : listed.Name;
  if (name.empty()) name = "Guide";
  return saveAsNew ? name + '_' + engine::DateText(engine::DateTime::Now(), "ddMMMyy-HHmmss") : name;
}

engine::DateTime LastSavedOf(const GuideXML& guide) {
  return guide.Version ? guide.Version->LastSaved : engine::DateTime();
}

// The platform doesn't tell the id of a new guide: its record is found by name and folder.
Guide FindNewGuide(Guide created, const std::string& name, size_t uploadedBytes) {
  created.Id = {};
  created.Name = name;
  created.ModifiedDate = {};
  const std::shared_ptr<Guide> listed = LatestRecordOf(created).Result.value_or(nullptr);
  return DateOfUpload(listed, uploadedBytes) ? *listed : created;
}

GuideSaveResult NotStored(const std::string& reason) {
  return {.Text = reason.empty() ? kNotStored : fmt::format("{}\n{}", kNotStored, reason)};
}

// The package gets the name that it is listed under.
GuideSaveResult PackAndSend(GuideXML& guide, const Guide& listed, bool saveAsNew,
                            const std::function<void(const Upload&)>& whileSending = nullptr) {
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
  Upload upload = client->ExportGuideAsync(listed.Id.ToText(), package, name, !saveAsNew, folderId, layoutId);
  if (whileSending) whileSending(upload);
  const std::string answer = upload.Result().value_or("");
  if (answer != name) return NotStored(answer);

  // With the old date, until the platform's newest copy has been seen: the next save looks at what has come since.
  if (const auto cache = Managers::Get<FileCacheManager>(); cache && !saveAsNew)
    cache->ReplaceKeptCopy(listed, package, NeedsOf(guide));
  return {.IsSaved = true,
          .Text = name,
          .Stored = {.Listed = std::make_shared<Guide>(saveAsNew ? FindNewGuide(listed, name, package.size()) : listed),
                     .Comments = IdsOf(guide.Comments)}};
}

// As it now is on the platform.
struct NewestGuide {
  std::shared_ptr<Guide> listed;
  std::optional<GuideXML> document;  // none: it can't be read
};

std::optional<NewestGuide> FetchNewest(const Guide& listed, std::string& failure) {
  NewestGuide newest{.listed = std::make_shared<Guide>(listed)};
  const auto cache = Managers::Get<FileCacheManager>();
  const auto fetch = [&] { return cache ? cache->RequestToChange(newest.listed) : std::nullopt; };
  const FileCacheManager::FilePath file = RequestForSave(fetch);
  if (!file) {
    failure = fmt::format("{}\n{}", kNotFetched, file.Arrival().Advice());
    return std::nullopt;
  }
  LoadGuideFile reader;
  std::string error;
  if (reader.LoadFromZip(*file, error)) newest.document = reader.TakeGuideXML();
  return newest;
}

// Adds the comments that are neither there nor in the opened copy, and gives them.
Comments AddNewComments(Comments& comments, const Comments& others, const std::vector<Guid>& opened) {
  const std::vector<Guid> known = IdsOf(comments);
  Comments added;
  for (const GuideXML::Comment& comment : others) {
    const Guid id = comment.CommentId;  // empty in older guides
    if (!id.IsEmpty() && !Contains(opened, id) && !Contains(known, id)) added.push_back(comment);
  }
  comments.insert(comments.end(), added.begin(), added.end());
  return added;
}

// False if `isOver`, or the program's end, cuts it short.
bool Wait(double seconds, const std::function<bool()>& isOver) {
  for (const engine::Stopwatch waited; waited.Seconds() < seconds;) {
    if (isOver() || engine::AreJobsEnding()) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  return true;
}

// By chance, or several who were overwritten together would go on overwriting each other.
void WaitForOthers(double leastSeconds) {
  static thread_local std::minstd_rand random(std::random_device{}());
  Wait(leastSeconds * std::uniform_real_distribution(1.0, 2.0)(random), [] { return false; });
}

// Makes `guide` the one of the two that an author has saved last, with the new comments of both. False: it was that.
bool Merge(GuideXML& guide, GuideXML other, const std::vector<Guid>& opened) {
  const bool isOlder = LastSavedOf(guide) < LastSavedOf(other);
  if (isOlder) std::swap(guide, other);
  return !AddNewComments(guide.Comments, other.Comments, opened).empty() || isOlder;
}

// Looks, until the upload ends, what others save: the upload replaces it. Gives it merged with what was sent, or none
// if that lacks nothing. Cancelling the upload is no way out: what has left the program may arrive all the same.
std::optional<GuideXML> WatchUpload(const Upload& upload, const GuideXML& sent, const Guide& listed,
                                    const std::vector<Guid>& opened) {
  GuideXML all = sent;
  bool isMore = false;
  double pause = kLeastWait;
  engine::DateTime seen = listed.ModifiedDate;
  while (Wait(pause, [&] { return upload.IsComplete(); })) {
    const engine::Stopwatch taken;
    const std::shared_ptr<Guide> latest = LatestRecordOf(listed).Result.value_or(nullptr);
    // What is newest now is the upload itself, or has been replaced by it.
    if (upload.IsComplete()) break;
    pause = std::max(4 * taken.Seconds(), kLeastWait);  // leaves a slow line to the upload
    if (!latest || latest->ModifiedDate == seen) continue;
    std::string ignored;
    std::optional<NewestGuide> newest = FetchNewest(*latest, ignored);
    if (!newest) continue;
    seen = newest->listed->ModifiedDate;
    if (newest->document) isMore |= Merge(all, std::move(*newest->document), opened);
  }
  return isMore ? std::optional(std::move(all)) : std::nullopt;
}

// The platform refuses no late upload: whoever had looked the guide up before this one arrived replaces it unseen. They
// need about as long as it took. If `holdsAll` misses something in the copy that is there after that time, it is a
// newer one.
GuideSaveResult LookAgain(GuideSaveResult result, const GuideXML& guide, const Guide& listed,
                          const engine::Stopwatch& taken, const std::function<bool(const GuideXML& copy)>& holdsAll) {
  if (!result.IsSaved) return result;
  WaitForOthers(std::max(taken.Seconds(), kLeastWait));
  std::string ignored;
  const std::optional<NewestGuide> newest = FetchNewest(listed, ignored);
  if (!newest) return result;
  if (!newest->document || !holdsAll(*newest->document))
    return {.Text = kNotStored, .NewerCopy = newest->listed->ModifiedDate};
  const bool isSame = LastSavedOf(*newest->document) == LastSavedOf(guide) &&
                      IdsOf(newest->document->Comments) == IdsOf(guide.Comments);
  if (isSame) result.Stored.Listed = newest->listed;  // else the next save takes along the comments that came with it
  return result;
}

bool ContainsAll(const Comments& comments, const Comments& wanted) {
  const std::vector<Guid> ids = IdsOf(comments);
  return std::ranges::all_of(wanted, [&](const GuideXML::Comment& one) { return Contains(ids, one.CommentId); });
}

// The user is asked before a newer version is overwritten, unless nothing but comments has come since.
GuideSaveResult SaveInPlace(GuideXML& guide, const GuideSaveOrder& order) {
  const auto holdsAll = [&](const GuideXML& copy) {
    return LastSavedOf(copy) == LastSavedOf(guide) && ContainsAll(copy.Comments, guide.Comments);
  };
  std::shared_ptr<Guide> replaced = order.Opened.Listed;
  Comments added;
  GuideSaveResult result;
  for (int i = 0; i < kMostAttempts; ++i) {
    const engine::Stopwatch taken;
    result = LookAgain(PackAndSend(guide, *replaced, false), guide, *replaced, taken, holdsAll);
    if (!result.NewerCopy) break;
    std::string failure;
    const std::optional<NewestGuide> newest = FetchNewest(*replaced, failure);
    if (!newest) return NotStored(failure);
    std::optional<size_t> content;
    if (newest->document) content = ContentOf(*newest->document);
    // One's own may be there already, from a save whose answer got lost.
    const bool isSameButComments =
        content == order.Opened.Content || content == order.Opened.Sent || content == ContentOf(guide);
    if (!isSameButComments && newest->listed->ModifiedDate > order.Overwritable)
      return {.Text = kNotStored, .NewerCopy = newest->listed->ModifiedDate};
    if (newest->document)
      std::ranges::move(AddNewComments(guide.Comments, newest->document->Comments, order.Opened.Comments),
                        std::back_inserter(added));
    replaced = newest->listed;
  }
  result.NewerCopy.reset();
  result.NewComments = std::move(added);
  return result;
}

// Puts back what the last upload has replaced, and leaves in `replaced` what this one has.
GuideSaveResult SendComments(const Comments& comments, const StoredGuide& opened, std::optional<GuideXML>& replaced) {
  std::string failure = kNotFetched;
  std::optional<NewestGuide> newest = FetchNewest(*opened.Listed, failure);
  if (!newest || !newest->document) return NotStored(failure);
  GuideXML& guide = *newest->document;
  if (replaced) Merge(guide, *replaced, opened.Comments);
  AddNewComments(guide.Comments, comments, {});
  const auto holdsAll = [&](const GuideXML& copy) { return ContainsAll(copy.Comments, comments); };
  std::optional<GuideXML> others;
  const auto watch = [&](const Upload& upload) {
    others = WatchUpload(upload, guide, *newest->listed, opened.Comments);
  };
  const engine::Stopwatch taken;
  GuideSaveResult result = PackAndSend(guide, *newest->listed, false, watch);
  if (!others) result = LookAgain(std::move(result), guide, *newest->listed, taken, holdsAll);
  if (result.IsSaved) replaced = std::move(others);
  if (newest->listed->ModifiedDate != opened.Listed->ModifiedDate)
    result.Stored.Listed = opened.Listed;  // the open guide lacks others' changes
  result.Stored.Comments = opened.Comments;
  std::ranges::copy(IdsOf(comments), std::back_inserter(result.Stored.Comments));
  result.Stored.Content = opened.Content;
  return result;
}

GuideSaveResult Guarded(const std::function<GuideSaveResult()>& save) {
  try {
    if (const std::optional<std::string> reason = ConnectToSave())
      return reason->empty() ? GuideSaveResult() : NotStored(*reason);
    return save();
  } catch (const std::exception&) {
    engine::Log::Failure("Saving a guide");
    return {.Text = kNoPackage};
  }
}

}  // namespace

size_t ContentOf(GuideXML guide) {
  guide.Comments.clear();
  guide.Version.reset();
  guide.Name.reset();
  size_t content = 0;
  const auto add = [&content](std::string_view piece) {
    content = content * 31 + std::hash<std::string_view>()(piece);
  };
  engine::WriteXml(guide, {}, add);
  return content;
}

GuideSaveResult UploadGuide(GuideDataSaver& saver, const GuideSaveOrder& order) {
  return Guarded([&] {
    GuideXML& guide = saver.GuideXML();
    GuideSaveResult result = order.AsNew ? PackAndSend(guide, *order.Opened.Listed, true) : SaveInPlace(guide, order);
    result.Stored.Content = ContentOf(guide);
    return result;
  });
}

GuideSaveResult UploadComments(GuideDataSaver& saver, const std::vector<Guid>& comments, const StoredGuide& opened) {
  Comments sent = saver.GuideXML().Comments;
  std::erase_if(sent, [&](const GuideXML::Comment& comment) { return !Contains(comments, comment.CommentId); });
  GuideSaveResult result;
  std::optional<GuideXML> replaced;
  int failures = 0;
  for (int i = 0; i < kMostAttempts && failures < kMostFailures && (i == 0 || result.NewerCopy || replaced); ++i) {
    if (failures > 0) WaitForOthers(kLeastWait);
    GuideSaveResult latest = Guarded([&] { return SendComments(sent, opened, replaced); });
    const bool hasFailed = !latest.IsSaved && !latest.NewerCopy;
    failures += hasFailed;
    if (!hasFailed || !result.IsSaved) result = std::move(latest);  // else the comments are there all the same
  }
  result.NewerCopy.reset();
  return result;
}

}  // namespace brindlow
