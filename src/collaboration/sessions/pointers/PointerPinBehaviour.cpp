/*
 * Runs a pin that sticks in a part of the model: its colour, its mark on the minimap, its size
 * while the model is zoomed, and a label that appears after a ray has rested on it. AttachTo gives
 * the pin its base size, OnStart records it, and AdjustPinScale works from that record at each
 * change of scale. The label is driven by one routine, which leaving or disabling the pin stops.
 */
#include "collaboration/sessions/pointers/PointerPinBehaviour.h"

#include "collaboration/sessions/pointers/PointerPlacementBehaviour.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "engine/ui/UiText.h"
#include "input/LookAtCamera.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "scenes/minimap/MinimapElement.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "viewer/CADModelViewModel.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Reach;
using engine::SceneObject;

COMPONENT(PointerPinBehaviour, FIELD(pointerPinNameAnchor_), FIELD(pointerPinNameCanvas_).Required(),
          FIELD(pointerPinName_).Required(), FIELD(lookAtCamera_).Required(), FIELD(delayTime_))

namespace {

// The object that is scaled when the user zooms: the model's holder, or a layout's root.
const SceneObject& ScaledRootOf(const SceneObject& part) {
  // The climb ends at the nearest object with a CADModelViewModel, or at the topmost one if there
  // is none.
  const SceneObject* root = &part;
  while (root->Parent() && !root->Get<CADModelViewModel>()) root = root->Parent();
  return *root;
}

// On the minimap.
MinimapElement* MarkOf(const PointerPinBehaviour& pin) {
  return pin.Owner().GetBelow<MinimapElement>(engine::Reach::InactiveToo);
}

}  // namespace

void PointerPinBehaviour::SetPointerPinName(const std::string& userName) {
  // Another user's pin shows its label whenever a ray rests on it, whatever the state of pin
  // placement.
  isClientPin_ = true;
  pointerPinName_->SetText(userName);
  if (auto* mark = MarkOf(*this)) mark->SetElementTooltip("Pin", userName);
}

void PointerPinBehaviour::SetAsLocalPin() {
  if (auto* mark = MarkOf(*this)) mark->SetElementTooltip("Pin", "Placed by you");
}

void PointerPinBehaviour::SetMaterial(const std::shared_ptr<engine::Material>& material) {
  if (auto* renderer = Owner().GetBelow<engine::Renderable>()) renderer->SetSharedMaterial(material);
  if (auto* mark = MarkOf(*this)) mark->SetElementColor(material->MainColor());
}

// Size ----------------------------------------------------------------------------------------------------

float PointerPinBehaviour::UnitScaleOf(int componentInstanceId) {
  constexpr float kMillimetre = 0.001f;
  std::shared_ptr<CADFile> file;
  if (componentInstanceId == ComponentInstance::kNoId)
    file = ApplicationManager::Instance().CurrentBaseCADFile();
  else if (const ComponentInstance* component = FindComponent(componentInstanceId))
    file = component->CADFile();  // none for a part of a scenery
  // Without a file a unit counts as a millimetre, so a sent coordinate of 250 means 0.25 metres.
  return file ? file->UnitScale : kMillimetre;
}

void PointerPinBehaviour::AttachTo(SceneObject& part) {
  Owner().SetParent(&part, engine::KeepPose::World);
  // Keeping the world size makes up for the root's scale, and this takes that out again. Under a
  // root at 0.5, a pin of size 0.1 gets a local scale of 0.2, which becomes 0.1 here: its size
  // once the model is back at full scale.
  Owner().SetLocalScale(Owner().LocalScale() * ScaledRootOf(part).LocalScale().x);
}

void PointerPinBehaviour::OnStart() {
  // Later adjustments start from these sizes and not from the current ones, so they don't add up.
  // AttachTo has to come first, as it changes the scale.
  originalPointerScale_ = Owner().LocalScale();
  if (pointerPinNameAnchor_) originalTooltipScale_ = pointerPinNameAnchor_->LocalScale();
  auto* view = Owner().GetInParents<CADModelViewModel>(Reach::InactiveToo);
  // A pin outside a CADModelViewModel has no zoom to follow and keeps its size.
  if (!view) return;
  view->OnScaleChanged.Add(this, &PointerPinBehaviour::AdjustPinScale);
  AdjustPinScale(view->Owner().LocalScale().x);
}

void PointerPinBehaviour::AdjustPinScale(float scale) {
  // Zero would be a divisor below, so the pin keeps its last size.
  if (scale <= 0) return engine::Log::Error("PointerPinBehaviour AdjustPinScale");
  // At a model scale of 2 the pin is halved, which cancels the growth for it and its label. At 0.5
  // the pin is left to shrink with the model, while the label's anchor is doubled to stay as large
  // as before.
  Owner().SetLocalScale(originalPointerScale_ / std::max(scale, 1.0f));
  if (pointerPinNameAnchor_) pointerPinNameAnchor_->SetLocalScale(originalTooltipScale_ / std::min(scale, 1.0f));
}

// The label -----------------------------------------------------------------------------------------------

// The label of the user's own pin tells how to remove it, so it shows only while that is possible.
void PointerPinBehaviour::OnGazeEnter(IGazeRay*) {
  const PointerPlacementBehaviour* placement = PointerPlacementBehaviour::Instance;
  const bool canRemove = placement && placement->Active() && !SessionState::Instance().IsPresenter();
  // A ray that enters again during the delay doesn't start a second routine.
  if ((isClientPin_ || canRemove) && !hover_.IsRunning()) hover_ = StartRoutine(BeginDisplayingName());
}

void PointerPinBehaviour::OnGazeExit(IGazeRay*) {
  BeginHidingName();
}

// A pin that is disabled under the ray would otherwise come back with its label still showing.
void PointerPinBehaviour::OnDisable() {
  BeginHidingName();
}

engine::Routine PointerPinBehaviour::BeginDisplayingName() {
  // The label starts to face the camera before the delay, so it is already turned when it appears.
  lookAtCamera_->SetEnabled(true);
  co_await engine::Seconds(delayTime_);
  pointerPinNameCanvas_->SetActive(true);
}

void PointerPinBehaviour::BeginHidingName() {
  // The routine is stopped first, or a delay still running could show the label after it was
  // hidden.
  hover_.Stop();
  if (lookAtCamera_) lookAtCamera_->SetEnabled(false);
  if (pointerPinNameCanvas_) pointerPinNameCanvas_->SetActive(false);
}

}  // namespace brindlow
