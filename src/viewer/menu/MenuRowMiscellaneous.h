/*
 * Declares a row that is reached in two ways: directly, by the code that installs its actions, and
 * through IMiscellaneousRow, by code that needs just its toggles and group links. Public handlers
 * take the values of the controls, while the mode change arrives through the protected override
 * and rearranges the cells.
 */
#pragma once

#include <functional>

#include "ui/menu/IMiscellaneousRow.h"
#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

class PointCloudScalingManager;
class TransitionInterfaceManager;

// The menu row that shows in every mode, with other cells in each: the list of panels, choosing another model, and
// what a session needs.
class MenuRowMiscellaneous : public InteractionMenuRow, public IMiscellaneousRow {
  RECORD(MenuRowMiscellaneous);

 public:
  // chooseModel and swapMaterial are tested before they are called, so either may stay empty.
  struct Actions {
    std::function<void()> info, chooseModel;
    std::function<void(bool)> swapMaterial;
  };

  // Set by the first row that initialises; empty before that, so users must test it.
  static inline engine::Ref<MenuRowMiscellaneous> Instance;

  void Initialise() override;
  void ResetRow(bool isIgnorable, bool clearQuickSelectable) override;  // the avatars toggle keeps its state
  // Replaces the whole set: an action left out of the new one becomes empty.
  void SetVisualisationActions(Actions actions) { actions_ = std::move(actions); }

  InteractionMenuToggle* EnableMicToggle() const;
  void SetMicrophoneEnabledStartState(bool isEnabled);
  InteractionMenuRow& Row() override { return *this; }
  void SetPanelsToggleState(bool isOn) override;
  void SetPointerState(bool isOn) override;
  void ResetMicState() override;
  void SetPointCloudScalingAvailability(bool isAvailable) override;
  // Both calls must get the same key, since it names the group that the pointer toggle joins and
  // leaves.
  void EstablishActionGroupLinking(const std::string& key) override;
  void DisbandActionGroupLinking(const std::string& key) override;

  void OnPanelsDisplayValueChanged(bool isOn);
  void OnInfoPressed(bool isOn);
  void OnSwapMaterialValueChanged(bool isOn);
  void OnShrinkwrapValueChanged(bool isOn);
  void OnEnableMicToggleValueChanged(bool isEnabled);
  void OnPointerVisibilityValueChanged(bool isVisible);
  void OnAuthoringPressed();  // starts a new layout, after the question about unsaved work
  void OnChooseModelPressed();
  void OnLeaveMultiUserSessionPressed();

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;

 private:
  void ShowCellsOf(InteractionMenuMode mode);
  void ShowSurroundingsCells();
  void OnPanelsDisplayChanged(bool isOpen);

  engine::Ref<InteractionMenuToggle> materialSwapToggle_, panelsToggle_, shrinkwrapToggle_, enableMicToggle_,
      pointerToggle_, toggleAvatarsButton_;
  engine::Ref<InteractionMenuButton> chooseModelButton_, authoringButton_, leaveMultiUserSessionButton_;
  engine::Ref<TransitionInterfaceManager> transitionInterfaceManager_;
  engine::Ref<PointCloudScalingManager> pointCloudScalingManager_;

  Actions actions_;
  // The mode before the current change; starting at NoInteraction makes the first change count as
  // an entry from there.
  InteractionMenuMode previousMenuMode_ = InteractionMenuMode::NoInteraction;
};

}  // namespace brindlow
