/*
 * Moves the user, not the scenery: a trigger press boxes the first scenery's first child and
 * teleports the user to a point in front of its centre. The release hides the box. Leaving the
 * mode does the same, so no box outlives it.
 */
#include "layout/editing/arrange/PositionBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/VQPlayerManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(PositionBehaviour, FIELD(boxMaterial_).Required())

namespace {

constexpr float kDistanceAhead = 2;  // metres, also before the table top

}  // namespace

void PositionBehaviour::OnStart() {
  LayoutBehaviour::Instance->SetTool(InteractionMode::SceneryPosition, this);
}

void PositionBehaviour::StartPositioning() {
  // Clears earlier handlers first; a second start would otherwise make one press teleport twice.
  StopPositioning();
  Pointer::Hand()->TriggerPressed.Add(this, &PositionBehaviour::BeginPositioning);
  Pointer::Hand()->TriggerReleased.Add(this, &PositionBehaviour::EndPositioning);
}

void PositionBehaviour::StopPositioning() {
  EndPositioning();
  if (!Pointer::Hand()) return;
  Pointer::Hand()->TriggerPressed.RemoveAll(this);
  Pointer::Hand()->TriggerReleased.RemoveAll(this);
}

void PositionBehaviour::BeginPositioning() {
  engine::SceneObject* scenery = BaseComponentManager::Instance->FirstScenery();
  if (!scenery || scenery->ChildCount() == 0 || Pointer::Ray()->IsOnUI()) return;
  boxed_ = ComponentInstance::EnsureComponentInstance(*scenery->Child(0), *scenery);
  boxed_->ShowBoundingBox(boxMaterial_);

  const VQPlayerManager& user = *VQPlayerManager::Instance;
  // The view direction is flattened, so looking up or down doesn't change the distance.
  const engine::Vec3 ahead = engine::Normalized(engine::ProjectOnPlane(user.HeadTransform()->Forward(), engine::kUp));
  // With the centre at (0, 1, 5) and ahead (0, 0, 1) this gives (0, 1, 3); the next line replaces
  // the height with that of the user's feet.
  engine::Vec3 feet = boxed_->WorldCentre() - ahead * kDistanceAhead;
  feet.y = user.GetPosition(PlayerPositioningType::FeetPosition).y;
  NavigationBehaviour::Instance->TeleportToPoint(PlayerPositioningType::FeetPosition, feet);
}

void PositionBehaviour::EndPositioning() {
  // Cleared as it is read, so a second call does nothing.
  if (ComponentInstance* boxed = std::exchange(boxed_, nullptr)) boxed->HideBoundingBox();
}

}  // namespace brindlow
