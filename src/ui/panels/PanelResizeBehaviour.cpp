/*
 * In each frame, sizes the panel's rectangle to its content plus the header bar, taking the
 * content's size from a screen object's scale if there is one and from the content rectangle
 * otherwise, and then has the backing plate updated.
 */
#include "ui/panels/PanelResizeBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/ui/RectTransform.h"
#include "ui/panels/PanelBackingPlateBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelResizeBehaviour, FIELD(headerBarHeight_), FIELD(contentRect_).Required(), FIELD(container_),
          FIELD(usingResolutionScalar_), FIELD(panelBackingPlate_), FIELD(headerPanel_), FIELD(screenContent_))

void PanelResizeBehaviour::OnWake() {
  thisRect_ = Owner().Get<RectTransform>();
}

void PanelResizeBehaviour::OnUpdate() {
  if (screenContent_)
    FollowScreen();
  else
    FollowContent();
  if (panelBackingPlate_) panelBackingPlate_->ForcePanelBlackingPlateUpdate();
}

void PanelResizeBehaviour::FollowScreen() {
  Vec2 size = screenContent_->LocalScale();
  if (usingResolutionScalar_) size /= PanelResolutionScalar;
  thisRect_->SetSize(size + Vec2(0, headerBarHeight_));
  contentRect_->SetSize(size);
}

void PanelResizeBehaviour::FollowContent() {
  // The x scale serves for both directions. Content of 1000 by 500 at scale 0.5 under a header of
  // 200 gives 500 by 450, of which the container gets 250 in height.
  const Vec2 size = contentRect_->Size() * contentRect_->Owner().LocalScale().x + Vec2(0, headerBarHeight_);
  thisRect_->SetSize(size);
  if (headerPanel_) headerPanel_->SetSize({size.x, headerBarHeight_});
  if (container_) container_->SetSize({container_->Size().x, size.y - headerBarHeight_});
}

}  // namespace brindlow
