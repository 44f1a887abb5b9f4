#include "web/LoadListingPage.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "shell/MainThreadDispatcher.h"
#include "web/ConnectionValidationManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

LoadListingPage::LoadListingPage(std::shared_ptr<BaseListingPageQuery> pageQuery,
                                 std::function<void(Result)> onComplete)
    : query_(std::move(pageQuery)), onComplete_(std::move(onComplete)) {}

void LoadListingPage::LoadInBackground() {
  engine::StartJob([self = shared_from_this()] { self->Load(); });
}

void LoadListingPage::CancelLoad() {
  wasCancelled_ = true;
  isComplete_ = true;
}

void LoadListingPage::Load() {
  if (ConnectionValidationManager::Instance().IsWorkingOffline())
    engine::Log::Warning("Working offline, might need to do something different here");
  try {
    const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
    if (!client) throw std::runtime_error("no web platform is chosen");
    result_ = std::make_shared<ListingPageResult>(client->DownloadSelectableDataPageAsync(query_).Result());
    if (!result_->Error.empty())
      error_ = client->IsEnabled() ? "No Models are available.\n\nPlease try again later."
                                   : "No Models are available in the Cache";
  } catch (const std::exception& error) {
    error_ = std::string("The model selection is not available at this time.\n\n") + error.what();
  }
  isComplete_ = true;
  if (wasCancelled_ || !onComplete_) return;
  MainThreadDispatcher::Call<Result>(
      [self = shared_from_this()](const Result& result) {
        if (!self->wasCancelled_) self->onComplete_(result);
      },
      result_);
}

}  // namespace brindlow
