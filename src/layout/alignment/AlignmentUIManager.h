#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/ToolScope.h"

namespace brindlow {

class AlignmentManager;
class InteractionMenuToggle;
class MenuRowLayoutAlignment;

// Adds the alignment row to the menu, and connects its cells and the trigger's tooltip to face alignment.
class AlignmentUIManager : public engine::Component {
  RECORD(AlignmentUIManager);

 public:
  void ToggleAlignment(bool isOn);  // off: all tools of the row end
  void AutomaticAlignmentMode(bool isOn);
  void AlignmentSurfaceMode(bool isOn);
  void AlignableSurfaceMode(bool isOn);
  void ClearAlignment();
  void ConfirmAlignment();
  void DisableAlignment();

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  using Toggles = std::vector<engine::Ref<InteractionMenuToggle>>;
  void ShowFaceModeCells(bool areShown);
  void ShowHint(const ControllerTooltipsManager::Message& message);

  engine::Ref<AlignmentManager> alignmentManager_;
  engine::Ref<MenuRowLayoutAlignment> alignmentMenuRow_;
  Toggles alignmentToggleGroup_;  // the row's tools; only one tool of a layout is on at a time
  Toggles faceModeToggles_, lineUpToggles_;
  std::vector<engine::Ref<engine::SceneObject>> faceModeSelectablesToManage_;
  engine::Ref<engine::SceneObject> stepsCell_;  // hidden while they show
  engine::Ref<InteractionMenuToggle> faceNominatePrimaryToggle_;
  ControllerTooltipsManager::Message primaryTooltipMessage_, secondaryTooltipMessage_;

  ToolScope hint_;
  engine::RoutineHandle confirming_;
};

}  // namespace brindlow
