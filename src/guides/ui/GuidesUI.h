#pragma once

#include <functional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/CanvasFade.h"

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
// Keeps them in front of the user: the left trigger summons them, and the overlay menu hides them. <GuideInterface/>
// brings it into the scene with all of them.
class GuidesUI : public engine::Component {
  RECORD(GuidesUI, "GuidesUIVR");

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

  void Initialise();  // once a guide has been read, before its models load
  void ShowGuideStartPanel();
  void StartGuide();              // before the first step is loaded
  void ShowGuideCompletePanel();  // unloads the step, closes the pop-ups and grades the run
  void OnExitGuides() {}

  void PlaceInFrontOfHead();
  void SummonPanel();  // fades the panels out, and in again in front of the head
  FadeState CurrentFadeState() const { return currentFadeState_; }
  engine::Vec3 PanelSpawnPosition() const;  // where a panel pops up, in the world
  // Puts a pop-up there, and closes the one that stands in its place. `close` is what its own close button does.
  void PlacePopUp(engine::SceneObject& panel, std::function<void()> close);

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  struct PopUp {
    engine::Ref<engine::SceneObject> panel;
    std::function<void()> close;
  };

  void OnOverlayMenuActiveStateChanged(bool overlayMenuActive);
  void OnLeftTriggerPressed();
  engine::Routine Summon();
  engine::Routine Fade(engine::AnimationCurve curve, float seconds, float startProgress);
  void SetAlpha(float alpha);  // of every panel

  engine::Ref<engine::CanvasGroup> guidesCanvasGroup_;  // holds all panels
  engine::Ref<brindlow::StepPanel> stepPanel_;
  engine::Ref<OutlinePanelViewModel> outlinePanelVM_;
  engine::Ref<brindlow::GuideStartPanel> startPanel_;
  engine::Ref<brindlow::GuideEndPanel> endPanel_;
  engine::Ref<QuitGuidePanel> quitPanel_;
  engine::Ref<GuidesAnimationInterfacePanel> animationInterfacePanel_;
  engine::Ref<GuidesCommentsPanel> commentsPanel_;
  engine::Ref<GuidesBasePanel> labelsPanel_;
  std::vector<PopUp> popUps_;  // those that have been opened
  engine::Ref<engine::SceneObject> stepPanelTransform_;
  float menuDistanceFromCamera_ = 1;  // metres

  bool hasInitialised_ = false;
  FadeState currentFadeState_ = FadeState::FullyHidden;
  float alpha_ = 1;
  engine::RoutineHandle summoning_;
};

using GuidesUIVR = GuidesUI;

}  // namespace brindlow
