/*
 * Puts two trigger spheres around the user and a grid of cells on each model root, so that their
 * contacts decide what is drawn. Initialise and AddModel both set up the spheres before they turn
 * to the grid. Where the root has one already, Initialise at most moves it, while AddModel has its
 * boxes generated again. The list of holders lets all grids be switched together. The containing
 * box is separate: it has to be placed below a parent before the grip can toggle it.
 */
#include "scenes/transition/TransitionHandler.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "scenes/transition/QuadTreeManager.h"
#include "scenes/transition/TransitionInterfaceManager.h"
#include "scenes/transition/TransitionLayers.h"

using namespace engine;

namespace brindlow {

COMPONENT(TransitionHandler, FIELD(smallTransitioningLimit_), FIELD(largeTransitioningLimit_),
          FIELD(smallTransitioningSize_), FIELD(mediumTransitioningSize_), FIELD(largeTransitioningSize_),
          FIELD(smallOuterRadiusLimit_), FIELD(mediumOuterRadiusLimit_), FIELD(largeOuterRadiusLimit_))

namespace {

constexpr int kAddedModelCellSize = 2;

SphereCollider* AddTriggerSphere(SceneObject& object, int layer) {
  // The layer tells a cell which of the two spheres has touched it.
  object.SetLayer(layer);
  auto* sphere = object.Add<SphereCollider>();
  sphere->SetIsTrigger(true);
  sphere->SetTriggerLayers(LayerMask::Of(kTransitionCellLayer));
  return sphere;
}

GestureHandler* SecondaryController() {
  return GestureManager::Instance ? GestureManager::Instance->SecondaryControllerGestureHandler() : nullptr;
}

}  // namespace

void TransitionHandler::Initialise(const Bounds& modelBounds, std::shared_ptr<Material> boxMaterial,
                                   SceneObject& modelRoot, bool isBaseScenery) {
  InitialisePlayerSurrounds();
  // Made once, so the material of later calls is not used.
  if (!boxContainer_) {
    boxContainer_ = Owner().World().CreateInactive("ContainingBoundingBox");
    boxContainer_->Add<MeshRenderer>()->Show(shapes::SharedBox(), std::move(boxMaterial));
  }
  if (auto* manager = modelRoot.Get<QuadTreeManager>()) {
    if (isBaseScenery) manager->RepositionAsBaseScenery(modelBounds);
  } else {
    // The diagonal picks the cell size, and on the way the limit for the outer radius; a root that
    // has its grid skips both.
    const int cellSize = CalculateQuadTreeSize(QuadTreeManager::DiagonalOf(modelBounds, modelRoot));
    AddGrid(modelBounds, modelRoot, isBaseScenery, cellSize);
  }
  // The flag is set only if there is a controller, so a later call can still add the handler, but
  // not twice.
  if (GestureHandler* controller = SecondaryController(); controller && !std::exchange(hasGripEvent_, true))
    controller->GripPressed.Add(this, &TransitionHandler::ToggleBoxContainer);
}

void TransitionHandler::AddModel(const Bounds& modelBounds, SceneObject& modelRoot, bool isBaseScenery) {
  InitialisePlayerSurrounds();
  if (auto* manager = modelRoot.Get<QuadTreeManager>())
    manager->GenerateBoxes();
  else
    AddGrid(modelBounds, modelRoot, isBaseScenery, kAddedModelCellSize);
}

void TransitionHandler::AddGrid(const Bounds& modelBounds, SceneObject& modelRoot, bool isBaseScenery, int cellSize) {
  using enum QuadTreeManager::Placement;
  // Holds a Ref and not the bare pointer, since the manager may be destroyed after this handler.
  const auto onDestroyed = [self = Ref(this)](SceneObject* holder) {
    if (self) self->Destroy(holder);
  };
  auto* manager = modelRoot.Add<QuadTreeManager>();
  // The order matters: Initialise derives the number of cells from their size, and GenerateBoxes
  // fills the holder that it makes.
  manager->SetCellSize(static_cast<float>(cellSize));
  quadTreeHolders_.emplace_back(
      manager->Initialise(modelBounds, onDestroyed, isBaseScenery ? BaseScenery : WorldOrigin));
  manager->GenerateBoxes();
}

// Both limits belong to the outer classes: if they were 20 and 100, 20 would be small, 100 large
// and 50 medium. It also hands the matching radius limit to the controls, if there are any.
int TransitionHandler::CalculateQuadTreeSize(float dimension) const {
  const auto [cellSize, outerRadiusLimit] =
      dimension <= smallTransitioningLimit_   ? std::pair(smallTransitioningSize_, smallOuterRadiusLimit_)
      : dimension >= largeTransitioningLimit_ ? std::pair(largeTransitioningSize_, largeOuterRadiusLimit_)
                                              : std::pair(mediumTransitioningSize_, mediumOuterRadiusLimit_);
  if (TransitionInterfaceManager* controls = TransitionInterfaceManager::Instance)
    controls->SetInnerOuterLimits(outerRadiusLimit);
  return cellSize;
}

void TransitionHandler::InitialisePlayerSurrounds() {
  if (innerSphere_ && outerSphere_) return;
  // Without a camera the spheres are made where this object stands, and later calls return above
  // without attaching them.
  if (Camera* head = Camera::Main()) Owner().SetParent(&head->Owner(), KeepPose::Local);
  innerSphere_ = AddTriggerSphere(Owner(), kInnerSphereLayer);
  // A layer belongs to the whole object, so the second sphere needs an object of its own.
  outerSphere_ = AddTriggerSphere(*Owner().World().Create("SurroundsSphere", &Owner()), kOuterSphereLayer);
  UpdateSpheres(innerSphereSize_, outerSphereSize_);
}

void TransitionHandler::UpdateSpheres(float innerRadius, float outerRadius) {
  // Kept even while there are no spheres: InitialisePlayerSurrounds applies the radii once it has
  // made them.
  innerSphereSize_ = innerRadius;
  outerSphereSize_ = outerRadius;
  if (!innerSphere_ || !outerSphere_) return;
  innerSphere_->SetRadius(innerRadius);
  outerSphere_->SetRadius(outerRadius);
}

void TransitionHandler::ActivateQuadTrees() {
  // Drops the holders that were destroyed meanwhile.
  std::erase(quadTreeHolders_, nullptr);
  SetHoldersActive(true);
}

void TransitionHandler::SetHoldersActive(bool isActive) {
  for (SceneObject* holder : quadTreeHolders_)
    if (holder) holder->SetActive(isActive);
}

// Called as a manager is destroyed. It takes the holder off the list and leaves the object itself
// alone.
void TransitionHandler::Destroy(SceneObject* holder) {
  std::erase(quadTreeHolders_, holder);
  if (GestureHandler* controller = SecondaryController(); controller && std::exchange(hasGripEvent_, false))
    controller->GripPressed.Remove(this, &TransitionHandler::ToggleBoxContainer);
}

void TransitionHandler::InitialiseBoundingBox(const SceneObject& box) {
  SceneObject* container = Owner().World().FindObject("ModelContainer");
  if (!boxContainer_ || !container) return;
  boxContainer_->SetParent(container, KeepPose::Local);
  // The local pose is copied unchanged and so counts from ModelContainer, whatever the given box
  // hangs below.
  boxContainer_->SetLocalPose(box.LocalPosition(), box.LocalRotation());
  boxContainer_->SetLocalScale(box.LocalScale());
}

void TransitionHandler::ToggleBoxContainer() {
  // Without a parent the box has not been placed yet, so the grip does nothing.
  if (boxContainer_ && boxContainer_->Parent()) boxContainer_->SetActive(!boxContainer_->IsActive());
}

}  // namespace brindlow
