#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>

#include "web/ListingPageQuery.h"

namespace brindlow {

// Fetches one page for the model browser. `onComplete` runs on the main thread, unless the load was
// cancelled; it is given none when the request itself failed.
class LoadListingPage : public std::enable_shared_from_this<LoadListingPage> {
 public:
  using Result = std::shared_ptr<const ListingPageResult>;
  LoadListingPage(std::shared_ptr<BaseListingPageQuery> pageQuery, std::function<void(Result)> onComplete);

  void LoadInBackground();  // once
  void CancelLoad();

  bool IsComplete() const { return isComplete_; }  // once true, the others hold the outcome
  bool WasCancelled() const { return wasCancelled_; }
  bool IsError() const { return !error_.empty(); }
  const std::string& Error() const { return error_; }
  const std::shared_ptr<BaseListingPageQuery>& Query() const { return query_; }
  const Result& PageResult() const { return result_; }

 private:
  void Load();

  std::shared_ptr<BaseListingPageQuery> query_;
  std::function<void(Result)> onComplete_;
  Result result_;
  std::string error_;
  std::atomic<bool> isComplete_ = false;
  std::atomic<bool> wasCancelled_ = false;
};

}  // namespace brindlow
