/*
 * Makes a plate under the panel's rectangle, and one under the title bar's if that is given, and
 * keeps them fitted. OnWake builds them and subscribes to the Resized event of each rectangle;
 * other code can force the same update.
 */
#include "ui/panels/PanelBackingPlateBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelBackingPlateBehaviour, FIELD(plate_), FIELD(fullPanelRect_).Required(), FIELD(fullPanelPlateDepth_),
          FIELD(titlePanelRect_), FIELD(titlePanelPlateDepth_), FIELD(inset_))

SceneObject* PanelBackingPlateBehaviour::Make(RectTransform& rect, const char* name) {
  SceneObject* made = plate_->Make(&rect.Owner());
  made->SetName(name);
  return made;
}

void PanelBackingPlateBehaviour::Fit(SceneObject& plate, const RectTransform& rect, float depth) const {
  constexpr float kBehind = 0.5f;
  plate.SetLocalScale({rect.Size() - Vec2(2 * inset_), depth});
  // For a plate centred on its origin, half the depth brings the front face to 0.5. At a depth of
  // 10 the centre lies at 5.5 and the plate runs from 0.5 to 10.5.
  plate.SetLocalPosition({0, 0, depth * 0.5f + kBehind});
}

void PanelBackingPlateBehaviour::OnWake() {
  full_ = Make(*fullPanelRect_, "Full Panel Backing");
  fullPanelRect_->Resized.Add(this, &PanelBackingPlateBehaviour::UpdateFullPlate);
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
  // With a depth of 5 the bar stands at -5 and its plate runs from -4.5 to 0.5 in the parent's
  // space. If the bar is an unscaled child of the panel, that is just where the panel's plate
  // begins.
  forward.z = -titlePanelPlateDepth_;
  titlePanelRect_->Owner().SetLocalPosition(forward);
}

}  // namespace brindlow
