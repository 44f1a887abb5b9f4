/*
 * Forwards the scene's calls to the TransitionHandler, and does nothing where there is none. On
 * waking it takes over Instance and gets its first radii, from the menu's controls if they exist.
 * Destroying it also destroys the handler's object.
 */
#include "scenes/transition/TransitionManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "scenes/transition/TransitionHandler.h"
#include "scenes/transition/TransitionInterfaceManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(TransitionManager, FIELD(transitionHandler_), FIELD(transitionerBoxMaterial_))

void TransitionManager::OnWake() {
  // The old manager has to go before Instance is overwritten, as it is reached through that
  // reference.
  if (Instance) Owner().World().Destroy(Instance.Get());
  Instance = this;
  // Either branch sizes the spheres at once, because linking ends in a call of UpdateSpheres on
  // this manager.
  if (TransitionInterfaceManager* controls = TransitionInterfaceManager::Instance)
    controls->SetLinkedTransitionManager(this);
  else
    UpdateSpheres(kEverythingRadius, kEverythingRadius);
}

// The handler is a child of the user's head, which outlives the scene.
void TransitionManager::OnDestroy() {
  if (transitionHandler_) Owner().World().Destroy(&transitionHandler_->Owner());
}

void TransitionManager::Initialise(const Bounds& modelBounds, SceneObject& modelRoot, bool isBaseScenery) {
  if (transitionHandler_)
    transitionHandler_->Initialise(modelBounds, transitionerBoxMaterial_, modelRoot, isBaseScenery);
}

void TransitionManager::ActivateQuadTrees() {
  if (transitionHandler_) transitionHandler_->ActivateQuadTrees();
}

void TransitionManager::DisableQuadTrees() {
  if (transitionHandler_) transitionHandler_->DisableQuadTrees();
}

void TransitionManager::EnableQuadTrees() {
  if (transitionHandler_) transitionHandler_->EnableQuadTrees();
}

void TransitionManager::UpdateSpheres(float innerRadius, float outerRadius) {
  if (transitionHandler_) transitionHandler_->UpdateSpheres(innerRadius, outerRadius);
}

void TransitionManager::InitialiseBoundingBox(const SceneObject& box) {
  if (transitionHandler_) transitionHandler_->InitialiseBoundingBox(box);
}

SceneObject* TransitionManager::GetTransitionHandlerTransform() const {
  // Null when there is no handler, so callers have to test the result.
  return transitionHandler_ ? &transitionHandler_->Owner() : nullptr;
}

}  // namespace brindlow
