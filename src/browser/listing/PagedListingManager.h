#pragma once

#include <functional>
#include <map>
#include <memory>

#include "web/LoadListingPage.h"

namespace brindlow {

// Runs the page requests of the browsers, at most one for each. The model records that paged browsing needs by id
// are kept by ModelRecords. Main thread.
class PagedListingManager {
 public:
  static PagedListingManager& Instance();

  // Replaces the request of `query->Requester` that is under way. A failure is a result with an Error.
  void AcquireListingPageAsync(std::shared_ptr<BaseListingPageQuery> query,
                               std::function<void(const ListingPageResult&)> onComplete);
  bool HasActiveQueryForRequester(const engine::Object& requester) const;
  bool IsQueryCurrentlyBeingProcessed(const BaseListingPageQuery& query) const;
  void CancelRequestForRequester(const engine::Object& requester) { Cancel(requester.Key()); }

 private:
  void Cancel(uint64_t requester);
  ListingPageResult EndRequest(uint64_t requester, const LoadListingPage::Result& result);

  std::map<uint64_t, std::shared_ptr<LoadListingPage>> currentPageRequests_;  // by the requester's key
};

}  // namespace brindlow
