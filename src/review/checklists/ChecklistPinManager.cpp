#include "review/checklists/ChecklistPinManager.h"

#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/StoredPlaces.h"
#include "manipulation/Pointer.h"
#include "review/checklists/ChecklistStepPin.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistPinManager, FIELD(pinTemplate_).Required(), FIELD(pinContainer_).Required(),
          FIELD(pinTemplateMaterial_).Required())

void ChecklistPinManager::OnStart() {
  ChecklistsManager& manager = *ChecklistsManager::Instance;
  manager.InterfaceStateChanged.Add(this, &ChecklistPinManager::OnCurrentModeStateChanged);
  manager.CurrentStepChanged.Add(this, &ChecklistPinManager::OnCurrentStepChanged);
  manager.StepEdited.Add(this, &ChecklistPinManager::OnStepEdited);
  LayoutBehaviour::Instance->SetTool(InteractionMode::ChecklistPin, this);
  CreateMaterials();
}

void ChecklistPinManager::CreateMaterials() {
  for (const StepStatus status : {StepStatus::Red, StepStatus::Orange, StepStatus::Green, StepStatus::Undefined}) {
    const auto material = stepStatusMaterials_[status] = Material::Copy(*pinTemplateMaterial_);
    material->SetName("PinMaterial-Status" + std::string(EnumText(status)));
    material->SetMainColor(ChecklistsManager::Instance->GetStepIndicatorSettings(status).Color);
  }
}

// Placing -------------------------------------------------------------------------------------------------

void ChecklistPinManager::SetPlacementModeActive(bool isOn) {
  if (!Pointer::Hand()) return;
  Pointer::Hand()->TriggerPressed.RemoveAll(this);
  if (isOn) Pointer::Hand()->TriggerPressed.Add(this, &ChecklistPinManager::PlacePinAtGazeLocation);
}

void ChecklistPinManager::PlacePinAtGazeLocation() {
  const GazeRayHandler& ray = *Pointer::Ray();
  if (!currentStep_ || ray.IsOnUI() || !ray.FocusedObject() || ray.FocusedObject()->Layer() != kCadModelLayer) return;
  currentStep_->SetPinTransform(StoredPlaces::FromWorld(ray.Position()), ToAngles(FromTo(Vec3(0, 1, 0), ray.Normal())));
  if (!currentPin_) return;
  currentPin_->Owner().SetActive(true);
  currentPin_->SetColliderEnabled(false);  // the next press may be right beside it
}

// Following the checklist ---------------------------------------------------------------------------------

void ChecklistPinManager::OnCurrentModeStateChanged(ChecklistInterfaceState state) {
  currentStep_ = nullptr;
  DestroyAllPins();
  if (state == ChecklistInterfaceState::ChecklistOverview)
    DisplayAllPinsForChecklist(*ChecklistsManager::Instance->CurrentChecklist());
}

void ChecklistPinManager::OnCurrentStepChanged(Checklist::Step step) {
  currentStep_ = std::move(step);
  DestroyAllPins();
  DisplayCurrentPin();
}

void ChecklistPinManager::OnStepEdited(Checklist::Step step) {
  if (step == currentStep_) DisplayCurrentPin();
}

void ChecklistPinManager::DisplayAllPinsForChecklist(const Checklist& checklist) {
  for (const Checklist::Step& step : checklist.Steps) {
    if (!step->HasPinDefinition()) continue;
    ChecklistStepPin* pin = MakePin("ChecklistStepPin-Host-" + std::to_string(instantiatedStepPins_.size()));
    ShowStep(*pin, step);
  }
}

void ChecklistPinManager::DisplayCurrentPin() {
  if (!currentStep_->HasPinDefinition()) return;
  if (!currentPin_) currentPin_ = MakePin("ChecklistStepPin-Host-Current");
  ShowStep(*currentPin_, currentStep_);
}

ChecklistStepPin* ChecklistPinManager::MakePin(const std::string& name) {
  SceneObject* pin = pinTemplate_->Make(pinContainer_);
  pin->SetName(name);
  return instantiatedStepPins_.emplace_back(pin->Get<ChecklistStepPin>());
}

void ChecklistPinManager::ShowStep(ChecklistStepPin& pin, const Checklist::Step& step) {
  pin.SetLinkedStep(step);
  pin.SetMaterial(stepStatusMaterials_.at(step->StepStatus));
}

void ChecklistPinManager::SetPinActiveStates(bool areShown) {
  for (ChecklistStepPin* pin : instantiatedStepPins_)
    if (pin) pin->Owner().SetActive(areShown);
}

void ChecklistPinManager::DestroyAllPins() {
  for (ChecklistStepPin* pin : std::exchange(instantiatedStepPins_, {}))
    if (pin) Owner().World().Destroy(&pin->Owner());
  currentPin_ = nullptr;
}

}  // namespace brindlow
