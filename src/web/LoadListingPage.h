#pragma once

#include <functional>
#include <memory>

#include "web/BackgroundLoad.h"
#include "web/ListingPageQuery.h"

namespace brindlow {

// Fetches one page for the model browser. `onComplete` runs on the main thread, unless the load was
// cancelled; it is given none when the request itself failed.
class LoadListingPage : public BackgroundLoad {
 public:
  using Result = std::shared_ptr<const ListingPageResult>;
  LoadListingPage(std::shared_ptr<BaseListingPageQuery> pageQuery, std::function<void(Result)> onComplete);

  const std::shared_ptr<BaseListingPageQuery>& Query() const { return query_; }
  const Result& PageResult() const { return result_; }

 protected:
  void Load() override;
  std::string FailurePrefix() const override;
  void Finished() override;

 private:
  std::shared_ptr<BaseListingPageQuery> query_;
  std::function<void(Result)> onComplete_;
  Result result_;
};

}  // namespace brindlow
