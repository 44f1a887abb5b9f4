#pragma once

#include <functional>
#include <map>
#include <memory>

#include "experiences/animation/AnimationActions.h"
#include "experiences/animation/AnimationController.h"
#include "experiences/animation/panels/IAnimationUI.h"
#include "shell/IAnimationManager.h"
#include "shell/RemoteEditQueue.h"

namespace engine {
class Template;
}

namespace brindlow {

class AnimationInterfacePanel;
class BasePanelBehaviour;

// Keeps a controller for each model instance that has animations, and applies the presenter's commands to them.
// Lives as long as the program.
class AnimationManager : public engine::Component, public IAnimationManager, public IAnimationActionHandler {
  RECORD(AnimationManager);
  static inline engine::Ref<AnimationManager> Instance;

  engine::Event<bool> InControlStatusChanged;  // raised by every SetActiveState

  // `instanceId` is a layout component's, or AnimationViewModel::kMainModel. It replaces one that is tracked already.
  void ManageNewAnimationExperience(int instanceId, engine::SceneObject& modelRoot, std::shared_ptr<CADFile> file,
                                    AnimationController::Experiences experiences);
  AnimationController* Controller(int instanceId) const;  // or none
  void RemoveTrackedAnimationExperience(int instanceId);
  void RemoveTrackedAnimationExperience(const AnimationController& controller);
  void ClearAnimationPanels();  // all controllers; commands that wait go on waiting

  // A running guide puts its own panel in place of the manager's.
  IAnimationUI* InterfacePanel() const { return interfacePanel_; }
  void SetAnimationInterfacePanel(IAnimationUI* panel) { interfacePanel_ = panel; }
  void SetAnimationAvailable(bool isAvailable) override;

  bool IsInControl() const { return isActive_; }
  void SetActiveState(bool isActive) override;
  // The last command for an instance that isn't ready yet is tried again for two minutes.
  void NetworkedCommand(int instanceId, int command, int frameNumber, bool loop) override;
  void ChangeAnimation(int instanceId, int definitionIndex, int framesetIndex) override;

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  AnimationViewModel* ReadyViewModel(int instanceId) const;
  void UpdateAvailability() const;
  engine::Routine ShowPanelBeside(engine::Ref<engine::SceneObject> model);

  std::shared_ptr<engine::Template> controllerTemplate_;
  engine::Ref<AnimationInterfacePanel> animationInterfacePanel_;
  engine::Ref<BasePanelBehaviour> panelBehaviour_;
  bool isActive_ = true;

  engine::Ref<IAnimationUI> interfacePanel_;
  std::map<int, engine::Ref<AnimationController>> controllers_;
  static constexpr int kMaximumTries = 241;  // two minutes, for a command whose animation is not ready
  RemoteEditQueue delayedRequests_{kMaximumTries};
  bool hasDoneFirstTimePopup_ = false;
};

}  // namespace brindlow
