/*
 * Colours the mark and places it along its parent by anchors alone.
 */
#include "pathanalysis/ui/PathAnalysisPlaybackDurationIndicator.h"

#include "engine/data/Fields.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiImage.h"

namespace brindlow {

COMPONENT(PathAnalysisPlaybackDurationIndicator, FIELD(indicatorImage_).Required())

void PathAnalysisPlaybackDurationIndicator::SetIndicatorColor(const engine::Color& colour) {
  indicatorImage_->SetColor(colour);
}

void PathAnalysisPlaybackDurationIndicator::PositionIndicator(double pathDurationRatio) {
  const auto x = static_cast<float>(pathDurationRatio);
  // Both anchors share x, so 0.25 pins the mark a quarter of the way along, while 0 to 1 spans the
  // full height.
  engine::RectOf(Owner()).SetAnchors({x, 0}, {x, 1});
}

}  // namespace brindlow
