/*
 * Takes an object out of its place in the scene for one move and puts it back afterwards. The
 * constructor notes parent, sibling index and scale before anything changes, and Carry hangs the
 * object under the holder once a subclass has posed that. Release sets the object down, gives it
 * back to its parent, and only then commits the move for undo.
 */
#include "guides/hands/GuideGrab.h"

#include "engine/core/World.h"
#include "engine/physics/Collider.h"
#include "guides/model/GuidesManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/Pointer.h"
#include "model/MeshVisibility.h"

namespace brindlow {

GuideGrab::GuideGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance)
    : hand_(hand),
      instance_(&instance),
      holder_(engine::World::Get().Create("GrabbedComponentHolder")),
      recorder_(instance),
      previousParent_(instance.Owner().Parent()),
      siblingIndex_(instance.Owner().SiblingIndex()),
      localScale_(instance.Owner().LocalScale()) {
  scope_.TakeOver(*Pointer::Hand(), &GestureHandler::TriggerPressed);
  UndoManager::Instance().SetState(false, false);
}

void GuideGrab::Carry() {
  // Each mesh is kept by reference, so that GiveBack shows exactly those hidden here and skips any
  // destroyed in between.
  for (const auto* collider : instance_->Owner().GetAllBelow<engine::Collider>()) {
    MeshVisibility::Hide(collider->Owner(), MeshVisibility::Carried);
    carriedMeshes_.emplace_back(&collider->Owner());
  }
  instance_->Owner().SetParent(holder_);
  instance_->SetTracking(true);
}

void GuideGrab::Release() {
  // Object or holder may have gone while held. The tool scope and the undo record are still closed
  // then.
  if (instance_ && holder_) {
    SetDown();
    GiveBack();
  }
  if (GuidesManager::Instance && GuidesManager::Instance->IsAuthorMode()) UndoManager::Instance().SetState(true, false);
  recorder_.Commit();
  OnReleased();
  scope_.End();
  if (holder_) engine::World::Get().Destroy(holder_);
}

// Parts are found by their place among their siblings, so that is restored too.
void GuideGrab::GiveBack() {
  engine::SceneObject& object = instance_->Owner();
  object.SetParent(previousParent_);
  if (previousParent_) {
    object.SetLocalScale(localScale_);
    // Siblings may have left in the meantime: index 4 under a parent that now has 3 children, this
    // one included, becomes 2.
    object.SetSiblingIndex(std::min(siblingIndex_, previousParent_->ChildCount() - 1));
  }
  instance_->SetTracking(false);
  for (engine::SceneObject* mesh : carriedMeshes_)
    if (mesh) MeshVisibility::Show(*mesh, MeshVisibility::Carried);
}

}  // namespace brindlow
