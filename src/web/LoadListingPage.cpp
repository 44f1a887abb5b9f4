/*
 * Runs a listing query to its end and delivers the page. Load waits for the client's download and
 * keeps the answer in result_; Finished then passes it to the callback by way of the main thread.
 */
#include "web/LoadListingPage.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "web/ConnectionValidationManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

LoadListingPage::LoadListingPage(std::shared_ptr<BaseListingPageQuery> pageQuery,
                                 std::function<void(Result)> onComplete)
    : query_(std::move(pageQuery)), onComplete_(std::move(onComplete)) {
  query_->EscapeSearchTerm();  // here, since the browser compares queries while they are under way
}

std::string LoadListingPage::FailurePrefix() const {
  return "The model selection is not available at this time.\n\n";
}

void LoadListingPage::Load() {
  if (ConnectionValidationManager::Instance().IsWorkingOffline())
    engine::Log::Warning("Working offline, might need to do something different here");
  SetProcessing();
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client) throw std::runtime_error("no web platform is chosen");
  // Stored before the error is looked at, so the result with its Error text is kept for PageResult
  // and the callback.
  result_ = std::make_shared<ListingPageResult>(client->DownloadSelectableDataPageAsync(query_).Result());
  if (!result_->Error.empty())
    Fail(client->IsEnabled() ? "No Models are available.\n\nPlease try again later."
                             : "No Models are available in the Cache");
}

void LoadListingPage::Finished() {
  if (WasCancelled() || !onComplete_) return;
  // The queued call holds the load alive until it has run. Cancelling is checked again there, as
  // it may happen while the call waits.
  const auto self = std::static_pointer_cast<LoadListingPage>(shared_from_this());
  engine::OnMainThread([self, result = result_] {
    if (!self->WasCancelled()) self->onComplete_(result);
  });
}

}  // namespace brindlow
