/*
 * Declares a panel that keeps one current mode and derives from it, and from whether the user is
 * the host, which controls and page are visible. The four menu methods lead to
 * ChangeSwapComponentMode, which is the place to change when a mode is added. Selection runs the
 * other way: a component comes in through SetSelectedComponentInstance and is passed on to the
 * open page.
 */
#pragma once

#include <string>

#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class ComponentInstance;
class InteractionMenuToggle;
class SwapComponentConfigurationPanel;
class SwapComponentContentPanel;
class SwapComponentLinkingPanel;
class SwapComponentManager;

// The swap panel: an overview and three pages, below the toggle that picks a component. It shows while its cell of the
// menu is on, which excludes the layout's other tools.
class SwapComponentPanel : public BasePanelBehaviour {
  RECORD(SwapComponentPanel);

 public:
  // Overview has no page object of its own and shows modeButtons_ instead.
  enum class CurrentMenuMode { Overview, Linking, Swapping, Configuration };
  // Set by Initialise, and only when the feature is enabled.
  static inline engine::Ref<SwapComponentPanel> Instance;

  void Initialise(SwapComponentManager& manager, bool swapComponentEnabled);  // disabled: hides panel and cell
  void EstablishActionGroupLinking(const std::string& key);
  // Hiding also clears the selection and switches the menu cell off, once there is a manager.
  // Showing does neither.
  void SetPanelIsShowing(bool isShowing) override;

  // The page objects exist in every mode, open or not, so both accessors work whichever page is
  // showing.
  SwapComponentContentPanel& ContentPanel() const { return *swapComponentContentPanel_; }
  SwapComponentLinkingPanel& LinkingPanel() const { return *swapComponentLinkingPanel_; }

  void OverviewMenu() { ChangeSwapComponentMode(CurrentMenuMode::Overview); }
  void LinkingMenu() { ChangeSwapComponentMode(CurrentMenuMode::Linking); }
  void SwappingMenu() { ChangeSwapComponentMode(CurrentMenuMode::Swapping); }
  void ConfigurationsMenu() { ChangeSwapComponentMode(CurrentMenuMode::Configuration); }

  void SetSelectionMode(bool isOn);
  // Moves the toggle itself, whereas SetSelectionMode passes the state on to the manager.
  void SetSelectionToggleState(bool isOn);
  // Without `componentSelected` it is only pointed at.
  void SetSelectedComponentInstance(ComponentInstance* component, bool componentSelected);
  void ClearPanels();
  void SetPanelHostDisplayState(bool isHost);
  void SetInteractionModeBlockingPanelState(bool isBlocking);

  // No caller yet.
  void DisbandActionGroupLinking(const std::string& key);

 private:
  // The new mode is ignored, as the panel stays available in all of them.
  void OnMenuModeChanged(InteractionMenuMode) { SetPanelIsAvailable(true); }
  void OnCellChanged(bool isOn);
  void ChangeSwapComponentMode(CurrentMenuMode mode);
  void FillPage();

  engine::Ref<InteractionMenuToggle> interactionMenuToggle_;
  engine::Ref<engine::Toggle> selectionModeToggle_;
  engine::Ref<engine::UiText> selectedPartText_;
  // interactionModeBlockingPanel_ is optional and tested before use; the other three are required.
  engine::Ref<engine::SceneObject> backButton_, modeButtons_, passiveUserBlockingPanel_, interactionModeBlockingPanel_;
  engine::Ref<SwapComponentLinkingPanel> swapComponentLinkingPanel_;
  engine::Ref<SwapComponentContentPanel> swapComponentContentPanel_;
  engine::Ref<SwapComponentConfigurationPanel> swapComponentConfigurationPanel_;

  // Empty until Initialise has run with the feature enabled, which is also how a repeated call is
  // recognised.
  engine::Ref<SwapComponentManager> swapComponentManager_;
  // The last component picked, or none once another is merely pointed at.
  engine::Ref<ComponentInstance> selectedComponent_;
  CurrentMenuMode currentMenuMode_ = CurrentMenuMode::Overview;
  // Selection is offered from the start, until SetPanelHostDisplayState says otherwise.
  bool isHost_ = true;
};

}  // namespace brindlow
