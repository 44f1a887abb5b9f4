// Background loaders of the model browser's whole listings: refreshed from the platform where needed,
// then read from the cache. While the user works offline nothing is fetched.
#pragma once

#include <memory>
#include <vector>

#include "web/BackgroundLoad.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

template <class Record>
class SelectionLoad : public BackgroundLoad {
 public:
  using Records = std::vector<std::shared_ptr<Record>>;
  explicit SelectionLoad(bool forceRefresh) : forceRefresh_(forceRefresh) {}
  const Records& Result() const { return records_; }

  // No caller yet.
  bool ReturnHomeError() const { return returnHomeError_; }  // nothing there, and no platform to ask

 protected:
  void Load() override;
  std::string FailurePrefix() const override;

 private:
  bool forceRefresh_;
  bool returnHomeError_ = false;
  Records records_;
};

using LoadModelSelection = SelectionLoad<CADFile>;
using LoadProjectSelection = SelectionLoad<ProjectFolder>;
using LoadGuideSelection = SelectionLoad<Guide>;
using LoadPanoramicSelection = SelectionLoad<PanoramicFile>;

extern template class SelectionLoad<CADFile>;
extern template class SelectionLoad<ProjectFolder>;
extern template class SelectionLoad<Guide>;
extern template class SelectionLoad<PanoramicFile>;

}  // namespace brindlow
