#pragma once

#include "layoutmodel/paths/Path.h"
#include "pathanalysis/ui/PathAnalysisDetailsRow.h"

namespace engine {
class UiText;
}  // namespace engine

namespace brindlow {

class UITooltipBehaviour;

// The head path or a component's path of the recording on show: its times and its length.
class PathOverviewObjectDetailsRow : public PathAnalysisDetailsRow {
  RECORD(PathOverviewObjectDetailsRow);

 public:
  void SetLinkedContent(Path& path);  // which is on display; it gets the default colour if it has none

  void OnShowHidePathDisplayButtonPressed() override;
  void UpdatePathDisplayColor(const engine::Color& colour) override;
  void StoreColor(const engine::Color& colour) override;
  void UpdateShowHidePathDisplayButtonTooltip(bool isShown);

  // No caller yet.
  PathDisplay* LinkedPathDisplay() const { return linkedPathDisplay_; }

 private:
  void ShowIcon(const Path& path);
  void ShowDistance();

  engine::Ref<engine::UiText> nameText_, startTimeText_, endTimeText_, distanceText_;
  engine::Ref<engine::UiImage> iconImage_;
  std::shared_ptr<engine::Sprite> typeIconUser_, typeIconComponent_;
  engine::Ref<UITooltipBehaviour> showHidePathDisplayButtonTooltip_;
  engine::Ref<PathDisplay> linkedPathDisplay_;
};

}  // namespace brindlow
