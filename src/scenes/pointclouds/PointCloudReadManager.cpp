/*
 * Works through a queue of scan loads in one routine. StartRead makes an anchor and appends a Read
 * with copies of the current properties; RunReads passes the front entry to Load, which downloads
 * the file if needed, has PointCloudFileReader parse it and PointCloudManager build the meshes.
 * Cancelling sets a flag or follows from the loss of the anchor, and the steps notice it by
 * testing IsWanted around their waits. state_ shows the current step to callers.
 */
#include "scenes/pointclouds/PointCloudReadManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "scenes/pointclouds/ILayoutPointClouds.h"
#include "scenes/pointclouds/PointCloudFileReader.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "scenes/pointclouds/PointCloudScalingManager.h"
#include "scenes/pointclouds/PointCloudUI.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "ui/menu/IMiscellaneousRow.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "web/cache/FileCacheManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(PointCloudReadManager, FIELD(manager_).Required(), FIELD(fileReader_).Required(), FIELD(componentsTransform_),
          FIELD(zIsUp_))

namespace {

constexpr int64_t kMebibyte = 1 << 20;
constexpr double kProgressSeconds = 0.1;
constexpr float kAlmostDone = 0.999f;  // 1 would close the progress panel
constexpr float kFarAway = 1000;       // metres

// Compares the size on disk with the record's, so a partial download counts as incomplete. A file
// that can't be examined sets the error code and counts as incomplete too.
bool IsComplete(const std::filesystem::path& file, const CADFile& scan) {
  std::error_code missing;
  return std::cmp_equal(std::filesystem::file_size(file, missing), scan.FileSize) && !missing;
}

void ShowProgress(const std::string& message, float progress) {
  PointCloudUI* panel = PointCloudUI::Instance;
  if (!panel) return;
  panel->SetProgressPanelMessage(message);
  panel->SetProgressPanelProgress(std::min(progress, kAlmostDone));
}

void OfferPointSize(bool isAvailable) {
  if (IMiscellaneousRow* row = IMiscellaneousRow::Instance) row->SetPointCloudScalingAvailability(isAvailable);
}

}  // namespace

void PointCloudReadManager::OnDestroy() {
  CancelAll();
  // Whoever was told that parsing began is told here that it is over, so that undo isn't left off.
  if (state_ == LoadState::ProcessingPoints) ReadingChanged(false);
  anchors_.clear();
  OfferPointSize(false);
}

void PointCloudReadManager::SetFile(std::shared_ptr<CADFile> scan, uint32_t readOneInEvery) {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  // Without a cache or a place in it the path is empty, which Load later reports as an invalid
  // file. The scan is read here, so it must not be null when there is a cache, and it may be moved
  // away only afterwards.
  SetPTSPath(cache ? cache->PlaceOf(CachedFileType::Scan, scan->Id, scan->Name).value_or("") : "");
  SetPTSFileContainer(std::move(scan));
  SetReadOneLineInEveryX(readOneInEvery);
}

SceneObject* PointCloudReadManager::StartRead(bool isNew, std::function<void()> onFailed) {
  SceneObject* anchor =
      World::Get().Create("PointCloudAnchor", componentsTransform_ ? componentsTransform_.Get() : &Owner());
  // Drops anchors that were destroyed since the last read, so the list doesn't grow with dead
  // entries.
  std::erase_if(anchors_, [](const Ref<SceneObject>& known) { return !known; });
  anchors_.emplace_back(anchor);
  reads_.push_back({PTSPath(), PTSFileContainer(), ReadOneLineInEveryX(), anchor, std::move(onFailed)});
  // A running routine finds the new entry by itself; a second one would work on the same front
  // entry.
  if (!running_) running_ = StartRoutine(RunReads());
  Confirmed(isNew, anchor, PTSFileContainer(), ReadOneLineInEveryX());
  return anchor;
}

void PointCloudReadManager::OnUpdate() {
  // Anchors can be destroyed elsewhere without notice, so their presence is compared frame by
  // frame and a change is passed on once.
  const bool hasClouds = HasClouds();
  if (hasClouds != std::exchange(hadClouds_, hasClouds) && PointCloudScalingManager::Instance)
    PointCloudScalingManager::Instance->UpdateAvailability();
}

bool PointCloudReadManager::HasClouds() const {
  return std::ranges::any_of(anchors_, [](const Ref<SceneObject>& anchor) { return static_cast<bool>(anchor); });
}

void PointCloudReadManager::CancelDownload() {
  // In this state the queue has a front entry, the one being downloaded. The state also covers the
  // size question, which is then withdrawn.
  if (state_ == LoadState::Downloading) reads_.front().isCancelled = true;
}

void PointCloudReadManager::CancelAll() {
  // The entries stay queued. RunReads takes them out one by one, so their failure actions still
  // run where the anchor is alive.
  for (Read& read : reads_) read.isCancelled = true;
}

void PointCloudReadManager::OnError(const std::string& errorName, const std::string& errorMessage) const {
  if (PointCloudUI* panel = PointCloudUI::Instance) panel->ShowError(errorName, errorMessage);
}

// The steps of a read -----------------------------------------------------------------------------------

Routine PointCloudReadManager::RunReads() {
  while (!reads_.empty()) {
    state_ = LoadState::LoadingFile;
    co_await NextFrame();  // the caller has registered the anchor by then
    // Load keeps a reference to the front entry across its waits. That holds because StartRead
    // adds at the back of a deque, which leaves references to its elements valid, and the entry is
    // removed only after Load.
    const bool isShown = co_await Load(reads_.front());
    // Taken out of the queue before the callbacks below, so that onFailed can call StartRead
    // again.
    const Read read = std::move(reads_.front());
    reads_.pop_front();
    state_ = LoadState::Waiting;
    if (PointCloudUI* panel = PointCloudUI::Instance) panel->OnReadEnded();
    if (isShown) continue;
    // A failed read's anchor no longer counts in HasClouds, even if its object lives on.
    std::erase(anchors_, read.anchor);
    if (read.anchor && read.onFailed) read.onFailed();
  }
}

Task<bool> PointCloudReadManager::Load(Read& read) {
  if (!read.IsWanted()) co_return false;
  if (!read.scan || read.path.empty()) {
    OnError("Invalid File", "The scan was not found.");
    co_return false;
  }
  // The caller's record may be older than the file on the platform.
  const std::shared_ptr<CADFile> listed = co_await manager_->GetPointCloudFile(read.scan->Id);
  // The listed record supplies the size that the checks below rely on. If the scan isn't listed,
  // the caller's record is used.
  if (listed) read.scan = listed;

  if (!IsComplete(read.path, *read.scan)) {
    state_ = LoadState::Downloading;
    if (!co_await ConfirmLargeDownload(read) || !co_await DownloadPTSFile(read)) co_return false;
  }
  std::vector<MeshData> blocks;
  if (!co_await Parse(read, blocks)) co_return false;
  co_await Render(read, std::move(blocks));
  co_return true;
}

Task<bool> PointCloudReadManager::ConfirmLargeDownload(const Read& read) {
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  const Ref<QuestionDialogViewModel> dialog = menu ? menu->QuestionDlg() : nullptr;
  // Goes ahead without asking when the file is small enough, questions are switched off, no layout
  // is open or there is no dialog. The limit is 100 << 20 = 104857600 bytes, and a file of exactly
  // that size isn't asked about.
  if (read.scan->FileSize <= LARGE_FILE_SIZE || !mayAskAboutSize_ || !ILayoutPointClouds::Instance || !dialog)
    co_return true;

  // Shared with the dialog's action. While the dialog holds the action the count is 2; once it
  // lets go the count falls to 1, which ends the wait below.
  const auto isConfirmed = std::make_shared<bool>(false);
  dialog->Show("Large Model Selected(> 100MB), are you sure you want to load this?",
               QuestionDialogViewModel::Buttons::YesCancel, [isConfirmed] { *isConfirmed = true; });
  // Another question may replace this one; the dialog then lets go of the action.
  const auto isOpen = [&] { return dialog && dialog->Owner().IsActive() && isConfirmed.use_count() > 1; };
  while (isOpen() && read.IsWanted()) co_await NextFrame();
  // Still open here means that the read was cancelled, so the question is taken back.
  if (isOpen()) dialog->Cancel();
  co_return *isConfirmed;
}

Task<bool> PointCloudReadManager::DownloadPTSFile(const Read& read) {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  Arrival arrival;
  if (client && read.IsWanted()) {
    if (PointCloudUI* panel = PointCloudUI::Instance) panel->OnDownloadStarted();
    // The job may still be running when the loop below leaves on a cancel. The callbacks therefore
    // own what they use: a shared fraction, a clone of the scan and a copy of the path.
    const auto fraction = std::make_shared<std::atomic<float>>(0.0f);
    const auto addToCache = [scan = read.scan->Clone(), path = read.path] {
      const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
      if (cache && IsComplete(path, *scan)) cache->AddScanToCache(scan, path);
    };
    Job<Arrival> download = client->DownloadScanModelAsync(read.scan->Id, read.path, addToCache,
                                                           [fraction](float part) { *fraction = part; });
    // Whole mebibytes: a file of 300 << 20 bytes that is half loaded shows 150/300MB.
    const int64_t total = read.scan->FileSize / kMebibyte;
    while (!download.IsComplete() && read.IsWanted()) {
      co_await RealSeconds(kProgressSeconds);
      const float part = *fraction;
      ShowProgress(fmt::format("Downloading: {}/{}MB", static_cast<int64_t>(part * total), total), part);
    }
    if (download.IsComplete()) arrival = download.Result();
  }
  // A cancel is just logged, since the user asked for it. A missing client leaves the arrival
  // empty and is reported like a failed download.
  if (!read.IsWanted())
    Log::Warning("CheckDownload while loop was cancelled");
  else if (!arrival)
    OnError("Download Failed", fmt::format("{} could not be downloaded.\n{}", read.scan->Name, arrival.Advice()));
  co_return arrival&& read.IsWanted();
}

Task<bool> PointCloudReadManager::Parse(const Read& read, std::vector<MeshData>& blocks) {
  if (PointCloudUI* panel = PointCloudUI::Instance) panel->ShowProgressPanel("Processing...");
  state_ = LoadState::ProcessingPoints;
  ReadingChanged(true);
  auto parse = fileReader_->StartFileRead(read.path, {.readOneInX = read.readOneInEvery, .zIsUp = zIsUp_});
  while (!parse.IsComplete()) {
    // The loop goes on after the cancel until the job has ended. Leaving earlier would let the
    // next read replace the reader's progress and stop source while this job still runs.
    if (!read.IsWanted()) fileReader_->CancelFileParse();
    co_await NextFrame();
    ShowReadProgress(read.readOneInEvery);
  }
  state_ = LoadState::Rendering;
  ReadingChanged(false);
  if (PointCloudUI* panel = PointCloudUI::Instance) panel->SetProgressPanelProgress(1);

  PointCloudFileReader::Result result = parse.Result();
  if (!result.error.empty()) OnError("Invalid File", result.error);
  blocks = std::move(result.blocks);
  // A cancelled parse has no error text, so IsWanted must be tested as well.
  co_return result.error.empty() && read.IsWanted();
}

void PointCloudReadManager::ShowReadProgress(uint32_t readOneInEvery) const {
  const int64_t good = fileReader_->GoodLinesRead();
  // With 1000000 lines and one in 10 read, 100000 points are expected, and 25000 good ones give
  // 0.25. Both divisions are guarded, as the sampling can be 0 and the expected count is 0 while
  // the number of lines is unknown.
  const int64_t expected = readOneInEvery == 0 ? 0 : fileReader_->NoOfLinesToRead() / readOneInEvery;
  ShowProgress(fmt::format("{} / {} Points Read", good, expected),
               expected == 0 ? 0 : static_cast<float>(good) / static_cast<float>(expected));
}

Task<> PointCloudReadManager::Render(const Read& read, std::vector<MeshData> blocks) {
  Log::Info("In StartRenderProcess");
  // Before the meshes, which appear over several frames and would jump.
  if (const ILayoutPointClouds* layout = ILayoutPointClouds::Instance)
    read.anchor->SetLocalPosition(layout->SceneryOffset());
  co_await manager_->CreateMeshes(read.anchor, std::move(blocks));
  const Bounds& bounds = manager_->PCBounds();
  // The anchor may have gone during the build, and a cloud without points has no size to report.
  if (!read.anchor || bounds.IsEmpty()) co_return;
  ApplicationManager::Instance().ModelLoaded(glm::length(bounds.Size()));
  const float metre = read.anchor->WorldScale().x;  // a table top is smaller
  // Measured from the anchor to the nearest part of the cloud, and divided by the anchor's scale
  // to give metres of the layout: 5 units at a scale of 0.01 are 500 m. The message is a warning;
  // the cloud stays.
  const float distance = glm::distance(Closest(bounds, read.anchor->Position()), read.anchor->Position()) / metre;
  if (distance > kFarAway)
    OnError("The scan is far away",
            fmt::format(
                "{} lies {:.0f} km from here: its coordinates are those of a survey, or aren't metres. Export it again "
                "in metres, counted from the layout's own origin.",
                read.scan->Name, distance / 1000));
}

}  // namespace brindlow
