#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/IMenuModes.h"
#include "input/IMenuSummoner.h"
#include "shell/IInteractionMenu.h"

namespace brindlow {

class ErrorPanelViewModel;
class KeyboardViewModel;
class ProgressPanelViewModel;
class QuestionDialogViewModel;

// Tools of layouts that take the menu over for a while.
enum class InteractionMenuOverrideState { None, LayoutComponentManipulationAnalysis, ComponentAnimationSetup };
ENUM_NAMES(InteractionMenuOverrideState, None, LayoutComponentManipulationAnalysis, ComponentAnimationSetup)

// The menu that the user calls up with the secondary controller. It keeps what the user is doing, tells
// the panels, and has the dialogs that the whole program shares.
class InteractionMenuManager : public engine::Component,
                               public IInteractionMenu,
                               public IMenuModes,
                               public IMenuSummoner {
  RECORD(InteractionMenuManager);

 public:
  static constexpr int kOrder = -350;  // before the panels
  static inline engine::Ref<InteractionMenuManager> Instance;

  engine::Event<InteractionMenuOverrideState> MenuOverrideStateChanged;
  engine::Callback<> OnReady;  // once the menu has started

  void Initialise();

  brindlow::InteractionMenuMode InteractionMenuMode() const { return currentMenuMode_; }
  void SetInteractionMenuMode(brindlow::InteractionMenuMode mode) override;
  InteractionMenuOverrideState MenuOverrideState() const { return currentMenuOverrideState_; }
  void SetInteractionMenuModeOverride(InteractionMenuOverrideState state);
  void SetInteractionMenuActiveState(bool isActive) override;  // the rows alone

  void SummonMenuInFrontOfUser() override;

  QuestionDialogViewModel* QuestionDlg() const { return questionDialogVM_; }

 protected:
  void OnWake() override;
  void OnStart() override { OnReady(); }

 private:
  bool hasInitialised_ = false;
  brindlow::InteractionMenuMode currentMenuMode_ = brindlow::InteractionMenuMode::NoInteraction;
  InteractionMenuOverrideState currentMenuOverrideState_ = InteractionMenuOverrideState::None;
  engine::Ref<engine::SceneObject> gridContainer_;
  float menuDistanceFromCamera_ = 1;  // metres
  engine::Ref<ProgressPanelViewModel> progressPanelVM_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
  engine::Ref<KeyboardViewModel> keyboardVM_;
  engine::Ref<QuestionDialogViewModel> questionDialogVM_;
};

}  // namespace brindlow
