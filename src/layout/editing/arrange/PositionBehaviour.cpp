#include "layout/editing/arrange/PositionBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(PositionBehaviour, FIELD(boxMaterial_).Required())

namespace {

constexpr float kDistanceAhead = 2;  // metres at full scale

}  // namespace

void PositionBehaviour::OnStart() {
  LayoutBehaviour::Instance->SetTool(InteractionMode::SceneryPosition, this);
}

void PositionBehaviour::StartPositioning() {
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
  const BaseComponentManager& registry = *BaseComponentManager::Instance;
  engine::SceneObject* scenery = registry.FirstScenery();
  if (!scenery || scenery->ChildCount() == 0 || Pointer::Ray()->IsOnUI()) return;
  boxed_ = ComponentInstance::EnsureComponentInstance(*scenery->Child(0), *scenery);
  boxed_->ShowBoundingBox(boxMaterial_);

  const engine::SceneObject& head = engine::Camera::Main()->Owner();
  const engine::Vec3 ahead = engine::Normalized(engine::ProjectOnPlane(head.Forward(), engine::kUp));
  const engine::Vec3 target = head.Position() + ahead * (kDistanceAhead * registry.WorldScale());
  scenery->SetPosition(scenery->Position() + engine::ProjectOnPlane(target - boxed_->WorldCentre(), engine::kUp));
  SceneUpdates::MeshesMoved(boxed_->Owner());
  SceneUpdates::RenderMinimap();
}

void PositionBehaviour::EndPositioning() {
  if (ComponentInstance* boxed = std::exchange(boxed_, nullptr)) boxed->HideBoundingBox();
}

}  // namespace brindlow
