#include "review/checklists/ChecklistPartSelectManager.h"

#include "engine/core/Layers.h"
#include "engine/data/Fields.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/Pointer.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/MeshNodeViewModel.h"
#include "ui/feedback/AudioFeedbackManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistPartSelectManager)

void ChecklistPartSelectManager::OnStart() {
  ChecklistsManager& manager = *ChecklistsManager::Instance;
  manager.InterfaceStateChanged.Add(this, [this](ChecklistInterfaceState) { OnCurrentStepChanged(nullptr); });
  manager.CurrentStepChanged.Add(this, &ChecklistPartSelectManager::OnCurrentStepChanged);
  manager.StepEdited.Add(this, &ChecklistPartSelectManager::OnStepEdited);
  LayoutState::Instance().ComponentRemoved.Add(this, &ChecklistPartSelectManager::OnLayoutsModelRemoved);
  LayoutBehaviour::Instance->SetTool(InteractionMode::ChecklistPartNodeSelect, this);
}

void ChecklistPartSelectManager::SetPartSelectModeActive(bool isOn) {
  if (!Pointer::Hand()) return;
  Pointer::Hand()->TriggerPressed.RemoveAll(this);
  if (isOn) Pointer::Hand()->TriggerPressed.Add(this, &ChecklistPartSelectManager::SelectPart);
}

void ChecklistPartSelectManager::SelectPart() {
  const PickedComponent picked = ComponentPicker::UnderRay(Pointer::Ray());
  if (!currentStep_ || !picked.Focused || picked.Focused->Layer() != kCadModelLayer) return;
  AudioFeedbackManager* sounds = AudioFeedbackManager::Instance();
  if (picked.Scenery && sounds) sounds->Fail(Pointer::Ray()->Position());
  if (!picked.IsComponent()) return;

  ComponentInstance& component = *picked.Original;  // a swap alternative has no id that lasts
  component.AssignInstanceId();
  currentStep_->IsLinked(component) ? currentStep_->RemoveLinkedPart(component)
                                    : currentStep_->AddLinkedPart(component);
  if (sounds) sounds->Tap(Pointer::Ray()->Position());
}

void ChecklistPartSelectManager::OnCurrentStepChanged(Checklist::Step step) {
  currentStep_ = std::move(step);
  UpdateHighlights();
}

void ChecklistPartSelectManager::OnStepEdited(Checklist::Step step) {
  if (step == currentStep_) UpdateHighlights();
}

void ChecklistPartSelectManager::OnLayoutsModelRemoved(int instanceId) {
  if (!currentStep_ || !ChecklistsManager::Instance->IsHost()) return;
  for (const ComponentInstance* part : ChecklistStep::Parts(currentStep_->LinkedParts()))
    if (part && part->InstanceId() == instanceId) currentStep_->RemoveLinkedPart(*part);
}

Color ChecklistPartSelectManager::GetHighlightColourFromStatus(StepStatus status) {
  constexpr Color kMagenta{1, 0, 1, 1};
  return status == StepStatus::Undefined ? kMagenta
                                         : ChecklistsManager::Instance->GetStepIndicatorSettings(status).Color;
}

// Takes the new outlines before releasing the old ones, so that a part in both keeps its outline.
void ChecklistPartSelectManager::UpdateHighlights() {
  const std::vector<ScopedOutline> before = std::exchange(currentActiveHighlights_, {});
  if (!currentStep_) return;
  for (const ComponentInstance* part : currentStep_->LinkedParts()) {
    MeshNodeViewModel* node = part ? part->MeshNodeVM() : nullptr;
    if (!node) continue;
    currentActiveHighlights_.emplace_back(node);
    ActiveOutlineEffects::UpdateColor(node, GetHighlightColourFromStatus(currentStep_->StepStatus));
  }
}

}  // namespace brindlow
