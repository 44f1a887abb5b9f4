/*
 * Follows the pointer's focus and turns it into a target, with a box, outlines and controller
 * overlay to match. Update does the costly part, Focus, only when the focused object changes or a
 * refresh was asked for. Focus clears the old marks first, then finds the target, from which the
 * box material and the outlines are chosen. The grab code reads the same target, so it has to be
 * current before a button press is handled.
 */
#include "guides/hands/GuideHover.h"

#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/HighlightedObjectOutlineEffectManager.h"
#include "guides/objects/Toolbox.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "manipulation/Pointer.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/AssemblyDictionary.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

using engine::SceneObject;
using AuthorOutline = HighlightedObjectOutlineEffectManager;

namespace {

constexpr engine::Color kGreen{0, 1, 0, 1};
constexpr float kOutlineWidth = 2;

bool IsAuthor() {
  return GuidesManager::Instance->IsAuthorMode();
}

}  // namespace

void GuideHover::Update() {
  const GazeRayHandler& ray = *Pointer::Ray();
  SceneObject* focused = ray.IsOnUI() || GestureManager::Instance->OverlayMenuActive() ? nullptr : ray.FocusedObject();
  // The exchange stands first so that a refresh is used up in this frame whatever the keys say.
  // Key 0 stands for no focus.
  if (std::exchange(isStale_, false) || (focused ? focused->Key() : 0) != focusedObject_.Key()) Focus(focused);
  // Runs even if the focus is unchanged, since a tool may have been equipped or put away.
  ShowOverlay();
}

void GuideHover::Clear() {
  Focus(nullptr);
  sceneryOverlay_.End();
}

void GuideHover::HideBoundingBoxes() {
  // The target stays as it is, so that a grab can hide the marks and go on using what was hovered.
  box_.reset();
  activeOutlineEffects_.clear();
}

void GuideHover::Focus(SceneObject* focused) {
  using enum GuideTarget::Role;
  AuthorOutline::ClearCurrentlyHoveredObject();
  HideBoundingBoxes();
  focusedObject_ = focused;
  target_ = {};
  if (!focused) return;

  target_ = GuideTarget::At(*focused, IsAuthor() ? Author : hand_.SelectModeEnabled() ? Selector : Operator);
  if (const auto material = BoxMaterial()) box_.emplace(*target_.Instance, material, GrabHighlight::Style::Box);
  IsAuthor() ? OutlineForAuthor() : OutlineForOperator();
}

// Null means no box. A material is returned only for a target with an instance, which Focus relies
// on when it builds the box.
std::shared_ptr<engine::Material> GuideHover::BoxMaterial() const {
  if (!target_.Instance) return nullptr;
  if (!target_.IsMovable()) {
    if (target_.IsInScenery) return nullptr;
    // A record surely exists here, as IsMovable is true for an instance without one.
    const bool isLocked = target_.Instance->LinkedLayoutData()->Type == LayoutComponent::ComponentType::Locked;
    return isLocked ? hand_.BoxLockedMaterial() : hand_.BoxRigidMaterial();
  }
  if (!IsAuthor()) return target_.IsHandHeldCamera() ? hand_.BoxMoveMaterial() : nullptr;
  if (target_.IsUndetachedNode) return nullptr;
  if (hand_.DeleteModeOn()) return hand_.BoxRigidMaterial();
  // Nodes and groups get no move box, in line with the author's grab, which refuses them.
  if (!target_.Object || target_.Object->IsAssemblyNode() || target_.Object->IsGroup()) return nullptr;
  return target_.Instance->GuidesLockOn() ? hand_.BoxLockedMaterial() : hand_.BoxMoveMaterial();
}

void GuideHover::OutlineForAuthor() const {
  if (GuidesObject* object = target_.Object)
    AuthorOutline::SetCurrentlyHoveredObject(object->ActiveTransform(), object);
  else if (target_.IsUndetachedNode)
    AuthorOutline::SetCurrentlyHoveredObject(focusedObject_, AssemblyDictionary::Instance->GetNode(*focusedObject_));
}

void GuideHover::OutlineForOperator() {
  if (!target_.Instance || !target_.IsMovable() || !target_.Object || AutoPlaybackManager::IsOn()) return;
  if (!target_.Object->IsGhostParent() || !target_.Object->AsGhostParent()->HasGhost()) return;
  for (IOutlinable* part : AuthorOutline::OutlineCarriers(target_.Object)) {
    // A part that already has an outline keeps it, and is left out of the list so that clearing
    // the list does not touch it.
    if (!part || ActiveOutlineEffects::Contains(part)) continue;
    activeOutlineEffects_.emplace_back(part);
    ActiveOutlineEffects::UpdateVisuals(part, kGreen, kOutlineWidth, OutlineMode::OutlineVisible);
  }
}

void GuideHover::ShowOverlay() {
  ControllerOverlayViewModel* overlay = ControllerOverlayManager::PointerController();
  if (!overlay) return;
  if (Toolbox::Instance->ToolEquipped()) return sceneryOverlay_.End();  // there is no controller to show it on
  if (!target_.IsInScenery) {
    sceneryOverlay_.End();
  } else if (!sceneryOverlay_.IsActive()) {
    // Opened once on entering the scenery and kept until the pointer leaves it, whereas the grip
    // state below is set in every frame, because a trigger grab turns it off.
    sceneryOverlay_.ShowOverlay(*overlay, "SceneryGrab");
    overlay->SetUpperState(true);
  }
  overlay->SetGripState(true);
}

}  // namespace brindlow
