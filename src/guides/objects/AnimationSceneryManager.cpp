#include "guides/objects/AnimationSceneryManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "engine/render/Surroundings.h"
#include "engine/ui/Button.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/GuidesGhost.h"
#include "input/player/FadeView.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "model/MeshVisibility.h"

using namespace engine;

namespace brindlow {

COMPONENT(AnimationSceneryManager, FIELD(hideShowButton_).Required(), FIELD(alternativeSky_).Required(),
          METHOD(OnAnimationPanelClosed))

namespace {

constexpr float kFadeSeconds = 1;

}  // namespace

// Registers with the StepTracker before the guide objects, which must be active again to load a step.
void AnimationSceneryManager::OnStart() {
  StepTracker::Instance->StartMonitoring(this);
  hideShowButton_->Clicked.Add(this, [this] { SetHideSceneryStateOn(!isHidingScenery_); });
}

// The user may leave the guide while the surroundings are hidden or the view is dark.
void AnimationSceneryManager::OnDisable() {
  ShowSceneryAtOnce();
}

void AnimationSceneryManager::ShowSceneryAtOnce() {
  fade_.Stop();
  if (isFadingOut_) FadeView({0, 0, 0, 0}, kFadeSeconds);
  isFadingOut_ = isHidingScenery_ = false;
  ShowScenery();
  if (hideShowButton_) hideShowButton_->SetInteractable(true);
}

void AnimationSceneryManager::SetHideSceneryStateOn(bool isOn) {
  if (std::exchange(isHidingScenery_, isOn) == isOn) return;
  if (!std::exchange(isFadingOut_, true)) fade_ = StartRoutine(FadeAndSwap());
}

// Decides when the view is black, so that the last request counts.
Routine AnimationSceneryManager::FadeAndSwap() {
  hideShowButton_->SetInteractable(false);
  FadeView({0, 0, 0, 1}, kFadeSeconds);
  co_await Seconds(kFadeSeconds);
  ShowScenery();
  if (isHidingScenery_) HideScenery();
  isFadingOut_ = false;
  FadeView({0, 0, 0, 0}, kFadeSeconds);
  hideShowButton_->SetInteractable(true);
}

void AnimationSceneryManager::HideScenery() {
  // Only the drawing is switched off: the surroundings' objects also hold the light, the floor and the viewer itself.
  skyScene_ = World::Get().ActiveScene();
  for (SceneObject* root : skyScene_->Roots()) {
    for (const Renderable* renderer : root->GetAllBelow<Renderable>()) {
      MeshVisibility::Hide(renderer->Owner(), MeshVisibility::Scenery);
      undrawnObjects_.emplace_back(&renderer->Owner());
    }
  }
  defaultSky_ = std::exchange(Surroundings::Of(*skyScene_).sky, alternativeSky_);

  if (const BaseComponentManager* layout = BaseComponentManager::Instance)
    for (SceneObject* component : layout->Owner().Children()) Hide(*component);
  for (GuidesObject* object : GuideModelsManager::Instance->LoadedObjects()) {
    if (!object || object->IsAnimatedModel()) continue;
    Hide(object->Owner());
    if (!object->IsComponent()) continue;  // the ghosts of parts stand within their assembly
    for (const auto& ghost : object->AsComponent()->GhostsThisStep()) Hide(ghost->Owner());
  }
}

void AnimationSceneryManager::Hide(SceneObject& object) {
  if (!object.IsActive()) return;
  object.SetActive(false);
  hiddenObjects_.emplace_back(&object);
}

void AnimationSceneryManager::ShowScenery() {
  for (SceneObject* object : std::exchange(undrawnObjects_, {}))
    if (object) MeshVisibility::Show(*object, MeshVisibility::Scenery);
  for (SceneObject* object : std::exchange(hiddenObjects_, {}))
    if (object) object->SetActive(true);
  if (Scene* scene = std::exchange(skyScene_, nullptr)) {
    std::shared_ptr<Material>& sky = Surroundings::Of(*scene).sky;
    if (sky == alternativeSky_) sky = defaultSky_;  // unless the user has chosen another one meanwhile
  }
}

}  // namespace brindlow
