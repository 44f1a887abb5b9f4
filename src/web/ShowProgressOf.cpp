/*
 * Polls started work once a frame from a coroutine and mirrors it on an indicator until the work
 * ends or the user cancels. The overloads for a load and a record only wrap their object in a
 * WorkInProgress, whose lambdas keep it alive meanwhile.
 */
#include "web/ShowProgressOf.h"

#include "web/BackgroundLoad.h"
#include "web/records/ICacheableData.h"

namespace brindlow {

namespace {

constexpr float kAlmostDone = 0.999f;  // 1 would close the indicator

struct IndicatorCloser {
  engine::Ref<IProgressIndicator> indicator;
  ~IndicatorCloser() {
    if (indicator) indicator->SetProgress(1);
  }
};

}  // namespace

engine::Task<bool> ShowProgressOf(WorkInProgress work, engine::Ref<IProgressIndicator> indicator, std::string message) {
  // Shared rather than local, because the indicator may still hold the cancel callback after this
  // routine has ended.
  const auto wasCancelled = std::make_shared<bool>(false);
  std::function<void()> cancel;
  if (work.cancel)
    cancel = [wasCancelled, stop = work.cancel] {
      *wasCancelled = true;
      stop();
    };
  // Stands before ShowProgress, so that its destructor closes the indicator even if something
  // below throws or the routine is dropped while it waits.
  const IndicatorCloser closer{indicator};
  if (indicator) indicator->ShowProgress(message, cancel, work.opensPanel);
  while (!*wasCancelled && !work.isComplete()) {
    if (indicator && work.progress) indicator->SetProgress(std::clamp(work.progress(), 0.0f, kAlmostDone));
    co_await engine::NextFrame();
  }
  co_return !*wasCancelled;
}

engine::Task<bool> ShowProgressOf(std::shared_ptr<BackgroundLoad> load, engine::Ref<IProgressIndicator> indicator,
                                  std::string message) {
  return ShowProgressOf({.isComplete = [load] { return load->IsComplete(); },
                         .progress = &BackgroundLoad::Progress,
                         .cancel = [load] { load->CancelLoad(); }},
                        indicator, std::move(message));
}

engine::Task<bool> ShowProgressOf(std::shared_ptr<ICacheableData> record, engine::Ref<IProgressIndicator> indicator,
                                  std::string message) {
  // Complete means only that no download is running, so a record whose download never started ends
  // the wait at once with true.
  return ShowProgressOf({.isComplete = [record] { return !record->IsDownloadingToCache(); },
                         .progress = [record] { return record->DownloadToCacheProgress(); }},
                        indicator, std::move(message));
}

}  // namespace brindlow
