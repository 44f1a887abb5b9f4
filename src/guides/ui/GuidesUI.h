#pragma once

#include <functional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class CanvasGroup;
}  // namespace engine

namespace brindlow {

class GuideEndPanel;
class GuidesAnimationInterfacePanel;
class GuidesBasePanel;
class GuidesCommentsPanel;
class GuideStartPanel;
class MediaPanel;
class OutlinePanelViewModel;
class QuitGuidePanel;
class SettingsPanel;
class StepPanel;

// Knows all panels of a guide, and switches between the start panel, the running guide and the end panel.
// <GuideInterface/> brings it into the scene with all of them.
class GuidesUI : public engine::Component {
  RECORD(GuidesUI);

 public:
  static constexpr int kOrder = 100;  // its start switches the panels off, so they start first
  static inline engine::Ref<GuidesUI> Instance;

  // Each is none outside of the guide scene.
  static brindlow::StepPanel* StepPanel();
  static OutlinePanelViewModel* OutlinePanel();
  static brindlow::GuideStartPanel* GuideStartPanel();
  static brindlow::GuideEndPanel* GuideEndPanel();
  static brindlow::MediaPanel* MediaPanel();
  static brindlow::SettingsPanel* SettingsPanel();
  static QuitGuidePanel* QuitPanel();
  static GuidesAnimationInterfacePanel* AnimInterfacePanel();
  static GuidesCommentsPanel* CommentsPanel();
  static GuidesBasePanel* LabelsPanel();

  virtual void Initialise();  // once a guide has been read, before its models load
  void ShowGuideStartPanel();
  void StartGuide();              // before the first step is loaded
  void ShowGuideCompletePanel();  // unloads the step and grades the run
  virtual void OnExitGuides() = 0;
  virtual void PlaceInFrontOfHead() = 0;

  virtual engine::Vec3 PanelSpawnPosition() const = 0;  // where a panel pops up, in the world
  // Puts a pop-up there, and closes the one that stands in its place. `close` is what its own close button does.
  void PlacePopUp(engine::SceneObject& panel, std::function<void()> close);

 protected:
  void OnWake() override;
  void OnStart() override;

  engine::Ref<engine::CanvasGroup> guidesCanvasGroup_;  // holds all panels
  bool hasInitialised_ = false;

 private:
  engine::Ref<brindlow::StepPanel> stepPanel_;
  engine::Ref<OutlinePanelViewModel> outlinePanelVM_;
  engine::Ref<brindlow::GuideStartPanel> startPanel_;
  engine::Ref<brindlow::GuideEndPanel> endPanel_;
  engine::Ref<QuitGuidePanel> quitPanel_;
  engine::Ref<GuidesAnimationInterfacePanel> animationInterfacePanel_;
  engine::Ref<GuidesCommentsPanel> commentsPanel_;
  engine::Ref<GuidesBasePanel> labelsPanel_;

  struct PopUp {
    engine::Ref<engine::SceneObject> panel;
    std::function<void()> close;
  };
  std::vector<PopUp> popUps_;  // those that have been opened
};

}  // namespace brindlow
