/*
 * Loads listing pages in the background, with at most one request at a time for each requester. A
 * new request cancels the requester's former one, is entered in currentPageRequests_ and then
 * started; its completion takes it out again and passes the page, or an error, to the caller.
 */
#include "browser/listing/PagedListingManager.h"

#include "engine/core/Log.h"

namespace brindlow {

PagedListingManager& PagedListingManager::Instance() {
  static PagedListingManager manager;
  return manager;
}

void PagedListingManager::AcquireListingPageAsync(std::shared_ptr<BaseListingPageQuery> query,
                                                  std::function<void(const ListingPageResult&)> onComplete) {
  // Read now, since the query is moved into the loader below.
  const uint64_t requester = query->Requester.Key();
  Cancel(requester);
  // The request ends before its requester hears of it, which may send the next one.
  const auto complete = [this, requester, onComplete = std::move(onComplete)](const LoadListingPage::Result& result) {
    const ListingPageResult page = EndRequest(requester, result);
    if (onComplete) onComplete(page);
  };
  const auto load = std::make_shared<LoadListingPage>(std::move(query), complete);
  // Entered before the start, because the completion looks for it here.
  currentPageRequests_[requester] = load;
  load->LoadInBackground();
}

ListingPageResult PagedListingManager::EndRequest(uint64_t requester, const LoadListingPage::Result& result) {
  // Needs an entry for the requester, as an empty node has no mapped value. The local pointer
  // keeps the loader alive after it has left the map, so its error can still be read.
  const std::shared_ptr<LoadListingPage> load = currentPageRequests_.extract(requester).mapped();
  engine::Log::Warning("In PagedListingManager, can see Page Load Complete. Result has {} models",
                       result ? result->Selectables.size() : 0);
  return result ? *result : ListingPageResult{.Error = load->Error()};
}

bool PagedListingManager::HasActiveQueryForRequester(const engine::Object& requester) const {
  return currentPageRequests_.contains(requester.Key());
}

bool PagedListingManager::IsQueryCurrentlyBeingProcessed(const BaseListingPageQuery& query) const {
  // Only the same requester's request is compared; an equal query from another browser doesn't
  // count.
  const auto found = currentPageRequests_.find(query.Requester.Key());
  if (found == currentPageRequests_.end()) return false;
  // Queries count as equal whatever they list, but the first page of guides is not the first page of models.
  const BaseListingPageQuery& running = *found->second->Query();
  return running.Equals(query) && running.Mode == query.Mode &&
         running.GetEndpointStartFromType() == query.GetEndpointStartFromType();
}

void PagedListingManager::Cancel(uint64_t requester) {
  const auto request = currentPageRequests_.extract(requester);
  if (!request) return;
  // The cast gives null when the requester is gone, and the log then falls back on the fixed text.
  const auto* browser = dynamic_cast<const engine::Component*>(request.mapped()->Query()->Requester.Get());
  engine::Log::Warning("Cancelling Paged Listing request for {}",
                       browser ? browser->Owner().Name() : "a closed browser");
  // Already out of the map by now, while the node in `request` keeps the loader alive through the
  // call.
  request.mapped()->CancelLoad();
}

}  // namespace brindlow
