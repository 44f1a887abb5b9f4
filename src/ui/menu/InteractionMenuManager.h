#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/InputNeighbours.h"
#include "shell/Neighbours.h"

namespace brindlow {

class KeyboardViewModel;
class QuestionDialogViewModel;

// Tools of layouts that take the menu over for a while.
enum class InteractionMenuOverrideState { None, LayoutComponentManipulationAnalysis, ComponentAnimationSetup };
ENUM_NAMES(InteractionMenuOverrideState, None, LayoutComponentManipulationAnalysis, ComponentAnimationSetup)

// The menu that the user calls up with the secondary controller. It keeps what the user is doing, and
// tells the panels.
class InteractionMenuManager : public engine::Component, public IInteractionMenu, public IMenuModes {
  RECORD(InteractionMenuManager);

 public:
  static constexpr int kOrder = -350;  // before the panels
  static inline engine::Ref<InteractionMenuManager> Instance;

  engine::Event<InteractionMenuOverrideState> MenuOverrideStateChanged;

  void Initialise();

  brindlow::InteractionMenuMode InteractionMenuMode() const { return currentMenuMode_; }
  void SetInteractionMenuMode(brindlow::InteractionMenuMode mode) override;
  InteractionMenuOverrideState MenuOverrideState() const { return currentMenuOverrideState_; }
  void SetInteractionMenuModeOverride(InteractionMenuOverrideState state);
  void SetInteractionMenuActiveState(bool isActive) override;  // the rows alone

  QuestionDialogViewModel* QuestionDlg() const { return questionDialogVM_; }

 protected:
  void OnWake() override;

 private:
  bool hasInitialised_ = false;
  brindlow::InteractionMenuMode currentMenuMode_ = brindlow::InteractionMenuMode::NoInteraction;
  InteractionMenuOverrideState currentMenuOverrideState_ = InteractionMenuOverrideState::None;
  engine::Ref<engine::SceneObject> gridContainer_;
  engine::Ref<KeyboardViewModel> keyboardVM_;
  engine::Ref<QuestionDialogViewModel> questionDialogVM_;
};

}  // namespace brindlow
