#pragma once

#include <memory>
#include <string>

#include "browser/tiles/ModelButtonIconTooltip.h"
#include "engine/core/Event.h"
#include "ui/messages/ProgressPanelViewModel.h"

namespace brindlow {

class ICacheableData;
class ModelListingSelectable;

// The cache button of a tile or row: shows whether a record's file is in the cache, whole and as new as the platform's,
// fetches it or deletes it, and shows the progress of its download. A download belongs to the record, and goes on when
// the button shows another.
class FileCacheStatusIndicatorButton : public engine::Component {
  RECORD(FileCacheStatusIndicatorButton);

 public:
  engine::Event<> Deleted;  // by this button

  // None hides the button. With `followsRunningDownload` also one that was begun before shows its progress.
  void SetRecord(std::shared_ptr<ModelListingSelectable> record, bool followsRunningDownload = true);
  void UpdateCachedStatus();  // asks the file cache again
  bool IsCached() const { return isCached_; }

  void OnButtonPressed();

 protected:
  void OnWake() override;
  void OnEnable() override;

 private:
  void FollowDownload();
  engine::Routine MonitorDownloadToCache();

  engine::Ref<engine::UiText> cachedStatusTextLabel_;
  engine::Ref<ModelButtonIconTooltip> hoverDisplayTooltip_;
  engine::Ref<ProgressPanelViewModel> progressPanel_;
  std::shared_ptr<engine::Sprite> downloadIcon_, deleteIcon_, cachedIcon_;
  std::string downloadPromptString_, deletePromptString_, refreshPromptString_;

  std::shared_ptr<ModelListingSelectable> record_;
  std::shared_ptr<ICacheableData> cacheable_;  // the same record
  bool followsRunningDownload_ = true;
  bool isCached_ = false;
  engine::RoutineHandle monitor_;
};

}  // namespace brindlow
