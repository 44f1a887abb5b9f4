/*
 * Sets up a label in the space of the model's root and undoes its effect on the parts when it is
 * destroyed. File positions are converted to left-handed vectors and multiplied by the model's
 * scale. Initialise is meant to run once: it turns the text, places the label, draws the leader
 * from that final place and then outlines the parts.
 */
#include "experiences/snapshots/annotations/AnnotationViewModel.h"

#include <ranges>

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiText.h"
#include "experiences/snapshots/annotations/IMeshNodeLookup.h"
#include "experiences/snapshots/SnapshotData.h"
#include "model/ModelScale.h"
#include "model/outline/OutlineExt.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/StringExtensions.h"

namespace brindlow {

using engine::Vec3;

COMPONENT(AnnotationViewModel, FIELD(canvasRT_).Required(), FIELD(text_).Required(), FIELD(keepAboveFloor_))

void AnnotationViewModel::Initialise(const IMeshNodeLookup& lookup, const SnapshotAnnotation& annotation) {
  constexpr float kLeastHeight = 0.15f;
  // Before it is placed, so that all labels of a stage face the same way.
  if (const engine::Camera* camera = engine::Camera::Main())
    Owner().Child(0)->SetRotation(engine::LookRotation(Owner().Position() - camera->Owner().Position()));
  text_->SetText(annotation.Text);
  text_->SetFontSize(static_cast<float>(annotation.GetFontSize()));

  const float unitScale = TransformExtensions::GetModelScale(&Owner());
  Owner().SetLocalPosition(StringExtensions::ToLHVector3(annotation.GetPositionValue()) * unitScale);
  // The limit is a world height, so it is applied after the local placement: a y of -0.4 becomes
  // 0.15. The leader must be drawn later, or it would start from the old place.
  if (const Vec3 place = Owner().Position(); keepAboveFloor_ && place.y < kLeastHeight)
    Owner().SetPosition({place.x, kLeastHeight, place.z});
  DrawLeader(StringExtensions::ToLHVector3(annotation.GetAnchorPositionValue()) * unitScale);
  OutlineParts(lookup, annotation);
}

// The text lies on the side of the line's end that faces away from the anchor.
void AnnotationViewModel::DrawLeader(Vec3 anchor) {
  // Relative to the label: an anchor at (1, 2, 0) and a label at (1, 3, 0) give (0, -1, 0). This
  // needs a label without a turn or scale of its own, which is why Initialise turns the child
  // instead.
  const Vec3 points[] = {anchor - Owner().LocalPosition(), Vec3(0)};
  Owner().Get<engine::LineRenderer>()->SetPoints(points);
  // Compared in world space, as the model may be tilted. A pivot of 1 hangs the text below the
  // line's end, and 0 stands it on top.
  const bool isAnchorAbove = Owner().ToWorld(points[0]).y > Owner().Position().y;
  canvasRT_->SetPivot({canvasRT_->Pivot().x, isAnchorAbove ? 1 : 0});
  canvasRT_->Owner().SetLocalPosition(Vec3(0));
}

void AnnotationViewModel::OutlineParts(const IMeshNodeLookup& lookup, const SnapshotAnnotation& annotation) {
  constexpr float kOutlineWidth = 10;
  for (const AnnotationAssociation& association : annotation.Associations) {
    MeshNodeViewModel* part =
        lookup.TryGetMeshNodeForInstance(SnapshotData::PrepareNameForInstanceLookup(association.anchor_instance_name));
    OutlineExt* outline = part ? part->Outline() : nullptr;
    if (!outline) continue;
    // Read before the change. If a part of width 4 is referred to twice, the entries hold 4 and
    // 10; undone in reverse, they set 10 and then 4. Forward order would leave it at 10.
    const float formerWidth = outline->OutlineWidth();
    outline->SetOutlineWidth(kOutlineWidth);
    associationLinkedParts_.push_back({ScopedOutline(part), formerWidth});
  }
}

void AnnotationViewModel::OnDestroy() {
  // Widths go back before the scoped outlines are released. A part may be gone by now, so its
  // target is checked.
  for (const LinkedPart& linked : std::views::reverse(associationLinkedParts_))
    if (IOutlinable* part = linked.outline.Target(); part && part->Outline())
      part->Outline()->SetOutlineWidth(linked.formerWidth);
  associationLinkedParts_.clear();
}

}  // namespace brindlow
