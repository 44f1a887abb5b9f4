#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/IMenuModes.h"
#include "input/IMenuSummoner.h"
#include "shell/IInteractionMenu.h"
#include "ui/CanvasFade.h"
#include "ui/menu/ColorPalette.h"

namespace brindlow {

class BasePanelBehaviour;
class ErrorPanelViewModel;
class IErrorDisplay;
class IModelSelection;
class InteractionMenuRow;
class InteractionMenuToggle;
class IProgressIndicator;
class KeyboardViewModel;
class ProgressPanelViewModel;
class QuestionDialogViewModel;
class SinglePanelManager;
class UnsavedWorkDialog;

// Tools of layouts that take the menu over for a while.
enum class InteractionMenuOverrideState { None, LayoutComponentManipulationAnalysis, ComponentAnimationSetup };
ENUM_NAMES(InteractionMenuOverrideState, None, LayoutComponentManipulationAnalysis, ComponentAnimationSetup)

// Rows that take the menu over while their exclusive toggle is on.
enum class ExclusiveMenuRowType { None, Explode, Alignment };
ENUM_NAMES(ExclusiveMenuRowType, None, Explode, Alignment)

// The menu that the user calls up with the left trigger. It keeps the menu mode, to which rows and panels react,
// the rows with their groups of toggles, and the dialogs that the whole program shares.
class InteractionMenuManager : public engine::Component,
                               public IInteractionMenu,
                               public IMenuModes,
                               public IMenuSummoner {
  RECORD(InteractionMenuManager);

 public:
  static constexpr int kOrder = -350;  // before the panels
  static inline engine::Ref<InteractionMenuManager> Instance;
  using Toggles = std::vector<engine::Ref<InteractionMenuToggle>>;

  engine::Event<InteractionMenuOverrideState> MenuOverrideStateChanged;
  engine::Event<ExclusiveMenuRowType, bool> ExclusiveMenuRowStateChanged;
  engine::Event<> Summoned;    // it was placed in front of the user
  engine::Callback<> OnReady;  // once the menu has started

  void Initialise();

  // Modes -------------------------------------------------------------------------------------------
  brindlow::InteractionMenuMode InteractionMenuMode() const { return currentMenuMode_; }
  // Raises MenuModeChanged, then shows or hides the menu as the mode wants it. The present mode is applied again.
  void SetInteractionMenuMode(brindlow::InteractionMenuMode mode) override;
  InteractionMenuOverrideState MenuOverrideState() const { return currentMenuOverrideState_; }
  void SetInteractionMenuModeOverride(InteractionMenuOverrideState state);
  // The layout's panel for adding components: the modes show, close or destroy it.
  void SetAddComponentPanel(BasePanelBehaviour* panel);

  // Showing -----------------------------------------------------------------------------------------
  void SetMenuActive(bool isActive, bool summonMenu);  // with a fade
  void ToggleMenuActiveState();                        // what the left trigger does
  FadeState CurrentFadeState() const;
  void SummonMenuInFrontOfUser() override;
  bool InteractionMenuActive() const;                          // whether the rows show
  void SetInteractionMenuActiveState(bool isActive) override;  // the rows alone, without a fade
  void SetSelectModelPanelActiveState(bool isActive);
  void SetPanelsDisplayActiveState(bool isActive);  // the list of panels
  void OnOverlayMenuActiveStateChanged(bool isOverlayActive);

  // Rows --------------------------------------------------------------------------------------------
  // A new row is also initialised and coloured. It learns the menu mode at the next change.
  void AddMenuRowAtPosition(InteractionMenuRow* row, int siblingIndex);
  void AddMenuRowRelativeToTop(InteractionMenuRow* row, int n) { AddMenuRowAtPosition(row, n); }
  void AddMenuRowRelativeToBottom(InteractionMenuRow* row, int n);
  // These only move a row.
  void SetMenuRowAtPosition(InteractionMenuRow* row, int siblingIndex);
  void SetMenuRowRelativeToTop(InteractionMenuRow* row, int n) { SetMenuRowAtPosition(row, n); }
  void AddSceneObjectAtBottom(engine::SceneObject* object);
  void LinkNewOverlayPanel(engine::SceneObject* panel);  // a dialog that lies over the rows
  void UpdateMenuRowList();
  // The row that shows a panel, or none. Unfolding any row hides it.
  void SetCurrentDisplayedPanelRow(InteractionMenuRow* row);
  void HideCurrentDisplayedPanelRow();

  // Groups of toggles, of which at most one is on. `AddTo…` and `RemoveFrom…` also set and clear the toggles' group
  // key; the others don't.
  void AddToInteractionToggleGroup(const std::string& key, InteractionMenuToggle* toggle);
  void AddToInteractionToggleGroup(const std::string& key, const Toggles& toggles);
  void RemoveInteractionToggleGroup(const std::string& key);
  void RemoveFromInteractionToggleGroup(const std::string& key, InteractionMenuToggle* toggle);
  void RemoveFromInteractionToggleGroup(const std::string& key, const Toggles& toggles);  // an empty group goes
  bool HasInteractionToggleGroup(const std::string& key) const { return toggleGroupsDict_.contains(key); }
  void OnGroupedTogglePressed(const std::string& key, const InteractionMenuToggle* pressedToggle, bool isOn);
  void TurnOffAllInInteractionToggleGroup(const std::string& key);

  // Look --------------------------------------------------------------------------------------------
  void UpdateCellSizes();
  const ColorPalette& CurrentColorPalette() const { return currentColorPalette_; }
  void SetCurrentColorPalette(const ColorPalette& palette);
  void UpdateMenuColors();
  float SelectableDisabledAlpha() const { return selectableDisabledAlpha_; }
  float RowDisabledAlpha() const { return rowDisabledAlpha_; }
  const engine::AnimationCurve& FadeInCurve() const { return fadeInCurve_; }
  float FadeInTime() const { return fadeInTime_; }
  const engine::AnimationCurve& FadeOutCurve() const { return fadeOutCurve_; }
  float FadeOutTime() const { return fadeOutTime_; }
  engine::SceneObject* CanvasTransform() const { return interactionMenuCanvasGO_; }

  // Shared panels -----------------------------------------------------------------------------------
  IModelSelection* SelectModelPanel() const;  // the model browser; none where the scene has none
  IProgressIndicator* ProgressIndicatorInterface() const;
  IErrorDisplay* ErrorDisplayInterface() const;
  QuestionDialogViewModel* QuestionDlg() const { return questionDialogVM_; }
  QuestionDialogViewModel* NewerCopyDlg() const { return newerCopyDialogVM_; }  // see AskAboutNewerCopy
  brindlow::SinglePanelManager* SinglePanelManager() const;

  // No caller yet.
  void SetMenuRowRelativeToBottom(InteractionMenuRow* row, int n);
  void CreateInteractionToggleGroup(const std::string& key, const Toggles& toggles = {});
  engine::Vec2 GridCellSize() const { return gridCellSize_; }

 protected:
  void OnWake() override { Initialise(); }
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  engine::Routine LateStart();
  void EnterMode(brindlow::InteractionMenuMode mode);
  void ApplyModeToAddComponentPanel();
  void ShareDialogs();
  Toggles* FindGroupToRemoveFrom(const std::string& key);
  CanvasFade& Fade() const;

  engine::Ref<engine::SceneObject> interactionMenuCanvasGO_;
  engine::Ref<engine::SceneObject> gridContainer_;  // its children are the rows
  engine::Ref<engine::SceneObject> gridHeader_;     // shown with the rows
  engine::Ref<engine::SceneObject> overlayPanelContainer_;
  engine::Ref<engine::SceneObject> selectModelContainer_;  // holds the model browser
  float menuDistanceFromCamera_ = 1;                       // metres
  float selectableDisabledAlpha_ = 0.3f;
  float rowDisabledAlpha_ = 0.3f;
  engine::Ref<ProgressPanelViewModel> progressPanelVM_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
  engine::Ref<KeyboardViewModel> keyboardVM_;
  engine::Ref<QuestionDialogViewModel> questionDialogVM_, newerCopyDialogVM_;
  engine::Ref<UnsavedWorkDialog> unsavedWorkDialog_;
  bool useAutoRotate_ = true;  // the single panel turns to the user by itself; else it follows its anchor
  float staticRotation_ = 20;  // degrees
  engine::Ref<brindlow::SinglePanelManager> singlePanelManager_;
  engine::Ref<engine::SceneObject> singlePanelAnchor_;
  engine::AnimationCurve fadeInCurve_, fadeOutCurve_;
  float fadeInTime_ = 1;  // seconds
  float fadeOutTime_ = 0.25f;
  float menuSpeedMultiplier_ = 1.5f;  // the menu fades this much faster than its rows
  bool overrideCellSizeOnStart_ = false;
  engine::Vec2 gridCellSize_{100, 100};
  float gridCellSpacing_ = 10;
  bool overrideColorsOnStart_ = false;
  ColorPalette currentColorPalette_;

  brindlow::InteractionMenuMode currentMenuMode_ = brindlow::InteractionMenuMode::NoInteraction;
  InteractionMenuOverrideState currentMenuOverrideState_ = InteractionMenuOverrideState::None;
  bool hasInitialised_ = false;
  bool wasActiveBeforeOverlayMenuWasTurnedOn_ = true;
  std::vector<engine::Ref<InteractionMenuRow>> menuRows_;
  engine::Ref<InteractionMenuRow> currentDisplayedPanelRow_;
  engine::Ref<BasePanelBehaviour> addComponentPanel_;
  std::map<std::string, Toggles> toggleGroupsDict_;
};

}  // namespace brindlow
