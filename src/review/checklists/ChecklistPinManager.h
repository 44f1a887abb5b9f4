#pragma once

#include <map>

#include "layout/editing/ILayoutTool.h"
#include "review/checklists/ChecklistsManager.h"

namespace engine {
class Material;
class Template;
}  // namespace engine

namespace brindlow {

class ChecklistStepPin;

// Shows the pins of all steps with the overview, and that of the current step with its page. As a tool of the layout
// it puts that pin where the trigger is pulled on the model.
class ChecklistPinManager : public engine::Component, public ILayoutTool {
  RECORD(ChecklistPinManager);

 public:
  void EnterMode() override { SetPlacementModeActive(true); }
  void LeaveMode() override { SetPlacementModeActive(false); }
  void SetPlacementModeActive(bool isOn);
  void SetPinActiveStates(bool areShown);

 protected:
  void OnStart() override;

 private:
  void CreateMaterials();
  void PlacePinAtGazeLocation();
  void OnCurrentModeStateChanged(ChecklistInterfaceState state);
  void OnCurrentStepChanged(Checklist::Step step);
  void OnStepEdited(Checklist::Step step);
  void DisplayAllPinsForChecklist(const Checklist& checklist);
  void DisplayCurrentPin();
  ChecklistStepPin* MakePin(const std::string& name);
  void ShowStep(ChecklistStepPin& pin, const Checklist::Step& step);
  void DestroyAllPins();

  std::shared_ptr<engine::Template> pinTemplate_;
  engine::Ref<engine::SceneObject> pinContainer_;
  std::shared_ptr<engine::Material> pinTemplateMaterial_;

  std::map<StepStatus, std::shared_ptr<engine::Material>> stepStatusMaterials_;
  std::vector<engine::Ref<ChecklistStepPin>> instantiatedStepPins_;
  engine::Ref<ChecklistStepPin> currentPin_;
  Checklist::Step currentStep_;
};

}  // namespace brindlow
