/*
 * Keeps the object that holds the model in front of the user's head until a button press ends it.
 * Being enabled is the mode itself: enabling connects the buttons and starts a routine that waits
 * for the model and sizes the box, each update follows the head, and the button handlers disable
 * the component again. A drop to the floor outlives the disabling. Both ways of placing finish in
 * ModelPlaced, but Cancel does not.
 */
#include "viewer/PositionModelBehaviour.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "manipulation/Pointer.h"
#include "model/tree/MeshNodeViewModel.h"
#include "viewer/ModelMoves.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(PositionModelBehaviour, FIELD(boxMaterial_).Required())

namespace {

void ModelPlaced() {
  RefreshNavigationMesh();
  RefreshMinimap();
}

}  // namespace

void PositionModelBehaviour::OnWake() {
  box_ = Owner().World().CreateInactive("BoundingBox", &Owner());
  auto* renderer = box_->Add<engine::MeshRenderer>();
  renderer->Show(engine::shapes::SharedBox(), boxMaterial_);
  renderer->SetCastsShadows(false);
}

void PositionModelBehaviour::OnEnable() {
  // A drop still under way would set the height each frame against FollowHead.
  drop_.Stop();
  if (GestureHandler* hand = Pointer::Hand()) {
    hand->TriggerPressed.Add(this, &PositionModelBehaviour::TriggerHandler);
    hand->TouchPressed.Add(this, &PositionModelBehaviour::TouchpadHandler);
  }
  sizing_ = StartRoutine(ResizeBoundingBox());
}

void PositionModelBehaviour::OnUpdate() {
  FollowHead();
}

void PositionModelBehaviour::OnDisable() {
  if (GestureHandler* hand = Pointer::Hand()) {
    hand->TriggerPressed.RemoveAll(this);
    hand->TouchPressed.RemoveAll(this);
  }
  sizing_.Stop();
  // Otherwise the next placing would begin at the distance of the previous model, before the new
  // one is measured.
  distance_ = 0;
  if (!box_) return;
  box_->SetActive(false);
  if (box_->Parent() != &Owner()) box_->SetParent(&Owner());
}

void PositionModelBehaviour::OnDestroy() {
  if (box_) Owner().World().Destroy(box_);
}

void PositionModelBehaviour::Cancel() {
  drop_.Stop();
  SetEnabled(false);
}

// Expects a box that already has the padding in its scale once. Under a parent at scale 0.5 it
// adds 0.01 / 0.5 - 0.01 = 0.01, and the local padding of 0.02 is then 0.01 in the world.
void PositionModelBehaviour::SetBoxParent(SceneObject& parent) {
  // The padding stays a centimetre in the world, whatever the parent's scale.
  box_->SetLocalScale(box_->LocalScale() + (kPadding / parent.WorldScale().x - kPadding));
  box_->SetParent(&parent, engine::KeepPose::Local);
  box_->SetLocalRotation(engine::kNoRotation);
}

void PositionModelBehaviour::SetMaterial(std::shared_ptr<engine::Material> material) {
  boxMaterial_ = std::move(material);
  if (box_) box_->Get<engine::MeshRenderer>()->SetSharedMaterial(boxMaterial_);
}

engine::Routine PositionModelBehaviour::ResizeBoundingBox() {
  const auto hasModel = [this] { return Owner().GetBelow<MeshNodeViewModel>() != nullptr; };
  co_await engine::Until(hasModel);
  const MeshNodeViewModel& model = *Owner().GetBelow<MeshNodeViewModel>();
  const Vec3 size = model.RendererBounds().Size() * model.Owner().WorldScale().x + kPadding;
  // The longest side, but at least a metre: a model of 0.5 by 3 by 1 floats 3.01 away, a small one
  // 1.
  distance_ = std::max({1.0f, size.x, size.y, size.z});
  box_->SetLocalScale(size);
  box_->SetRotation(model.Owner().Rotation());
  box_->SetActive(true);
  FollowHead();
}

void PositionModelBehaviour::FollowHead() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || distance_ <= 0) return;
  const Vec3 position = camera->Owner().Position() + camera->Owner().Forward() * distance_;
  if (position != Owner().Position()) Owner().SetPosition(position);
}

// A box that is only partly sunk, say from -0.5 to 1, stays where it is. Only one whose top is
// below 0 is dropped.
void PositionModelBehaviour::TriggerHandler() {
  if (const GazeRayHandler* ray = Pointer::Ray(); ray && ray->IsOnUI()) return;  // the press is the panel's
  // Below the floor, where a look down takes a large model, nobody would find it.
  if (box_->Get<engine::MeshRenderer>()->WorldBounds().max.y < 0) return TouchpadHandler();
  SetEnabled(false);
  ModelPlaced();
}

void PositionModelBehaviour::TouchpadHandler() {
  // Started before disabling, so that IsPlacing stays true from one to the other. OnDisable stops
  // the sizing but not the drop.
  drop_ = StartRoutine(Drop());
  SetEnabled(false);
}

engine::Routine PositionModelBehaviour::Drop() {
  co_await DropToFloor(&Owner());
  ModelPlaced();
}

}  // namespace brindlow
