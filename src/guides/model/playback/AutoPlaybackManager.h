#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Routine.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"
#include "guides/model/IStepMonitor.h"
#include "guides/model/playback/AutoPlaybackAction.h"

namespace engine {
class Camera;
}  // namespace engine

namespace brindlow {

class AutoPlaybackPanel;
class GuidesGhost;

// Lets a guide play itself: each step puts the user at a viewpoint that the author has stored, and the forward button
// performs the step's required actions one by one before it offers the next step.
class AutoPlaybackManager : public engine::Component, public IStepMonitor {
  RECORD(AutoPlaybackManager);

 public:
  static inline engine::Ref<AutoPlaybackManager> Instance;
  static bool IsOn() { return Instance && Instance->IsAutoPlaybackMode(); }

  bool IsAutoPlaybackMode() const { return isAutoPlayback_; }
  void SetAutoPlaybackModeOn(bool isOn);

  void AddToActionsThisStep(GuidesMediaItem& media);
  void AddToActionsThisStep(ToolActivator& activator);
  void AddToActionsThisStep(IGuideSelectable& selectable);
  void AddToActionsThisStep(GuidesGhost& ghost);
  void NextAction();

  // For the author.
  bool PositionSetThisStep() const;
  void SaveAutoPlaybackPosition(engine::Vec3 position, engine::Vec3 rotation);
  void DeleteAutoPlaybackPosition();
  void RenderAutoPlaybackCam();  // the preview, once
  void SetAutoPlaybackPanelActiveState(bool isActive);
  AutoPlaybackPanel* PlaybackPanel() const;

  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid stepId) override;

  // No caller yet.
  bool PlaybackAvailable() const;  // every step has a viewpoint
  const std::vector<std::shared_ptr<AutoPlaybackAction>>& ActionsThisStep() const { return actionsThisStep_; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  engine::Routine LoadStep();
  void OfferCurrentAction();
  void PlacePreviewCamera(engine::Vec3 position, engine::Vec3 rotation);

  engine::Ref<engine::Camera> autoPlaybackCamera_;
  engine::Ref<AutoPlaybackPanel> playbackPanel_;

  std::vector<std::shared_ptr<AutoPlaybackAction>> actionsThisStep_;
  size_t currentAction_ = 0;  // the one that the forward button performs
  engine::RoutineHandle loadingStep_;
  engine::Vec3 defaultCameraPosition_{0};
  bool isAutoPlayback_ = false;
};

}  // namespace brindlow
