/*
 * Runs a button that downloads a record to the cache or removes it, according to the state it last
 * read. UpdateCachedStatus turns the state of the kept copy into isCached_ and from that picks
 * prompt, icons and tone; OnButtonPressed acts on the same flag. A download runs in a routine of
 * its own that reports failure, while a monitor that belongs to the button shows the progress and
 * reads the state again at the end.
 */
#include "browser/tiles/FileCacheStatusIndicatorButton.h"

#include "browser/KeptCopy.h"
#include "browser/listing/ListedName.h"
#include "browser/listing/ListingManager.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiText.h"
#include "shell/ApplicationManager.h"
#include "web/IsPlatformEnabled.h"
#include "web/ShowProgressOf.h"

namespace brindlow {

COMPONENT(FileCacheStatusIndicatorButton, FIELD(cachedStatusTextLabel_).Required(),
          FIELD(hoverDisplayTooltip_).Required(), FIELD(progressPanel_).Required(), FIELD(downloadIcon_),
          FIELD(deleteIcon_), FIELD(cachedIcon_), FIELD(downloadPromptString_), FIELD(deletePromptString_),
          FIELD(refreshPromptString_), METHOD(OnButtonPressed))

namespace {

std::string NameOf(const ModelListingSelectable& record) {
  if (const auto* file = dynamic_cast<const CADFile*>(&record)) return DisplayName(file->Name);
  if (const auto* guide = dynamic_cast<const Guide*>(&record)) return DisplayName(guide->Name);
  if (const auto* panorama = dynamic_cast<const PanoramicFile*>(&record)) return DisplayName(panorama->Name);
  // Whatever is none of the three types above must be a ModelAdditionalFile, since a failed cast
  // to a reference throws std::bad_cast.
  return DisplayName(dynamic_cast<const ModelAdditionalFile&>(record).Name);
}

// Not the button's routine: by then it may show another record, or the browser may be closed.
engine::Routine TellIfItFails(std::string name, engine::Job<Arrival> download) {
  // Name and job are parameters held by value, so they outlast the button's change to another
  // record.
  const Arrival arrival = co_await download;
  IErrorDisplay* display = ApplicationManager::Instance().ErrorDisplay();
  if (!arrival && display)
    display->ShowError("Download", fmt::format("\"{}\" could not be downloaded.\n{}", name, arrival.Advice()));
}

}  // namespace

// A model also comes into the cache with its experiences, and leaves it in the cache manager.
void FileCacheStatusIndicatorButton::OnWake() {
  ListingManager::Instance().CachedFilesChanged.Add(this, &FileCacheStatusIndicatorButton::UpdateCachedStatus);
}

void FileCacheStatusIndicatorButton::OnEnable() {
  UpdateCachedStatus();
  if (followsRunningDownload_) FollowDownload();
}

void FileCacheStatusIndicatorButton::SetRecord(std::shared_ptr<ModelListingSelectable> record,
                                               bool followsRunningDownload) {
  // Compared before record_ is overwritten. Setting the same record again leaves its running
  // progress display alone.
  if (record != record_) monitor_.Stop();
  record_ = std::move(record);
  // Null for no record and for one that can't be cached; either way the button is hidden.
  cacheable_ = std::dynamic_pointer_cast<ICacheableData>(record_);
  followsRunningDownload_ = followsRunningDownload;
  Owner().SetActive(cacheable_ != nullptr);
  // Called directly, so that the state is read again even when the object was active all along.
  OnEnable();
}

void FileCacheStatusIndicatorButton::UpdateCachedStatus() {
  const KeptState state = record_ ? KeptCopy::Of(*record_).State : KeptState::None;
  // Offline there is nothing better to be had.
  isCached_ = state == KeptState::Current || (state != KeptState::None && !IsPlatformEnabled());
  // An outdated copy, for example, gets the refresh prompt and the warning tone online, but
  // offline it counts as cached and gets the delete prompt and the good tone.
  const bool isOutdated = !isCached_ && state == KeptState::Outdated;
  const std::string& promptToFetch = isOutdated ? refreshPromptString_ : downloadPromptString_;
  cachedStatusTextLabel_->SetText(isCached_ ? deletePromptString_ : promptToFetch);
  // A cached record changes from the cached icon to the delete icon under the pointer; otherwise
  // both sprites are the download icon.
  hoverDisplayTooltip_->SetSprites(isCached_ ? cachedIcon_ : downloadIcon_, isCached_ ? deleteIcon_ : downloadIcon_,
                                   isCached_    ? engine::Tone::Good
                                   : isOutdated ? engine::Tone::Warning
                                                : engine::Tone::TextMuted);
}

void FileCacheStatusIndicatorButton::OnButtonPressed() {
  // During a download a press does nothing, so it neither starts a second one nor deletes what is
  // arriving.
  if (!cacheable_ || cacheable_->IsDownloadingToCache()) return;
  if (!isCached_) {
    // DownloadToCache is called before FollowDownload, which does nothing unless the record
    // reports a running download.
    engine::StartRoutine(TellIfItFails(NameOf(*record_), cacheable_->DownloadToCache(nullptr)));
    return FollowDownload();
  }
  const std::shared_ptr<ICacheableData> record = cacheable_;  // the page may be redrawn meanwhile
  record->RemoveFromCache();
  UpdateCachedStatus();
  // Raised last, when isCached_ is up to date, because a listener may refresh the page and give
  // this button another record.
  Deleted();
}

void FileCacheStatusIndicatorButton::FollowDownload() {
  // At most one monitor runs for each button. An inactive button starts none, and OnEnable tries
  // again when it is shown.
  if (cacheable_ && cacheable_->IsDownloadingToCache() && !monitor_.IsRunning() && IsActiveAndEnabled())
    monitor_ = StartRoutine(MonitorDownloadToCache());
}

engine::Routine FileCacheStatusIndicatorButton::MonitorDownloadToCache() {
  co_await ShowProgressOf(cacheable_, progressPanel_.Get(), "");
  UpdateCachedStatus();  // the download may have failed
}

}  // namespace brindlow
