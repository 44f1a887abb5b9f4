/*
 * Fits a panel's header, backing plates and size to each other. PanelResizeBehaviour works the
 * size out anew on each update, from a screen's scale or from the content's rectangle, and then
 * forces the plates to follow. The header and the plates also listen for resizes of their own
 * rectangles, so they work without it.
 */
#include "ui/panels/PanelParts.h"

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelHeader, FIELD(panelRoot_).Required(), FIELD(resizeable_), FIELD(bboxOffsetY_), FIELD(extraButtonSpace_),
          FIELD(colliderXOvverride_))
COMPONENT(PanelBackingPlateBehaviour, FIELD(plate_), FIELD(fullPanelRect_).Required(), FIELD(fullPanelPlateDepth_),
          FIELD(titlePanelRect_), FIELD(titlePanelPlateDepth_), FIELD(inset_))
COMPONENT(PanelResizeBehaviour, FIELD(headerBarHeight_), FIELD(contentRect_).Required(), FIELD(container_),
          FIELD(usingResolutionScalar_), FIELD(panelBackingPlate_), FIELD(headerPanel_), FIELD(screenContent_))

void PanelHeader::OnStart() {
  RectOf(Owner()).Resized.Add(this, &PanelHeader::FitGrabZone);
  // The first fit, so that the zone is there before any resize.
  FitGrabZone();
}

void PanelHeader::FitGrabZone() {
  if (resizeable_)
    interactionZone_.Fit(Owner(), RectOf(Owner()).Size(), static_cast<float>(extraButtonSpace_),
                         {colliderXOvverride_, bboxOffsetY_});
}

SceneObject* PanelBackingPlateBehaviour::Make(RectTransform& rect, const char* name) {
  SceneObject* made = plate_->Make(&rect.Owner());
  made->SetName(name);
  return made;
}

void PanelBackingPlateBehaviour::Fit(SceneObject& plate, const RectTransform& rect, float depth) const {
  constexpr float kBehind = 0.5f;
  // The inset is taken off at both ends: a rectangle of 400 by 300 with an inset of 5 gets a plate
  // of 390 by 290.
  plate.SetLocalScale({rect.Size() - Vec2(2 * inset_), depth});
  plate.SetLocalPosition({0, 0, depth * 0.5f + kBehind});
}

void PanelBackingPlateBehaviour::OnWake() {
  full_ = Make(*fullPanelRect_, "Full Panel Backing");
  fullPanelRect_->Resized.Add(this, &PanelBackingPlateBehaviour::UpdateFullPlate);
  // The title bar is optional. Without one title_ stays empty, and UpdateTitlePlate returns early.
  if (titlePanelRect_) {
    title_ = Make(*titlePanelRect_, "Title Bar Backing");
    titlePanelRect_->Resized.Add(this, &PanelBackingPlateBehaviour::UpdateTitlePlate);
  }
  ForcePanelBlackingPlateUpdate();
}

void PanelBackingPlateBehaviour::ForcePanelBlackingPlateUpdate() {
  UpdateFullPlate();
  UpdateTitlePlate();
}

void PanelBackingPlateBehaviour::UpdateFullPlate() {
  if (full_ && fullPanelRect_) Fit(*full_, *fullPanelRect_, fullPanelPlateDepth_);
}

void PanelBackingPlateBehaviour::UpdateTitlePlate() {
  if (!title_ || !titlePanelRect_) return;
  Fit(*title_, *titlePanelRect_, titlePanelPlateDepth_);
  Vec3 forward = titlePanelRect_->Owner().LocalPosition();
  // A fixed place and not a step forward, since this runs again and again and the bar would
  // otherwise creep towards the user. Its x and y are kept.
  forward.z = -titlePanelPlateDepth_;
  titlePanelRect_->Owner().SetLocalPosition(forward);
}

void PanelResizeBehaviour::OnWake() {
  thisRect_ = Owner().Get<RectTransform>();
}

void PanelResizeBehaviour::OnUpdate() {
  if (screenContent_)
    FollowScreen();
  else
    FollowContent();
  // Comes after the new sizes are set, so that the plates fit this update's size and not the last
  // one.
  if (panelBackingPlate_) panelBackingPlate_->ForcePanelBlackingPlateUpdate();
}

void PanelResizeBehaviour::FollowScreen() {
  Vec2 size = screenContent_->LocalScale();
  // A scale of 32000 by 18000 becomes 1600 by 900. With a header of 200 the panel is then 1600 by
  // 1100, while the content keeps 1600 by 900.
  if (usingResolutionScalar_) size /= PanelResolutionScalar;
  thisRect_->SetSize(size + Vec2(0, headerBarHeight_));
  contentRect_->SetSize(size);
}

void PanelResizeBehaviour::FollowContent() {
  // The x scale serves both directions, so the content has to be scaled evenly. Content of 1000 by
  // 500 at a scale of 0.5 under a header of 200 makes a panel of 500 by 450.
  const Vec2 size = contentRect_->Size() * contentRect_->Owner().LocalScale().x + Vec2(0, headerBarHeight_);
  thisRect_->SetSize(size);
  if (headerPanel_) headerPanel_->SetSize({size.x, headerBarHeight_});
  // Only the height follows, which is the panel without its header: 250 in the example above. The
  // width stays as it was.
  if (container_) container_->SetSize({container_->Size().x, size.y - headerBarHeight_});
}

}  // namespace brindlow
