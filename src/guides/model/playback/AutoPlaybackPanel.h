#pragma once

#include <memory>

#include "guides/model/IStepMonitor.h"
#include "guides/ui/GuidesBasePanel.h"

namespace engine {
class Texture;
class UiText;
class UiTexture;
}  // namespace engine

namespace brindlow {

// Lets an author store the present view as the step's viewpoint for auto playback, and shows a preview from there.
class AutoPlaybackPanel : public GuidesBasePanel, public IStepMonitor {
  RECORD(AutoPlaybackPanel);

 public:
  void SetPanelIsShowing(bool isShowing) override;
  engine::UiTexture* PlaybackCameraPreviewImage() const;
  void SetPreviewImageActiveState(bool isActive);

  // Its buttons.
  void SetPositionButtonPressed();
  void DeleteButtonPressed();

  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid) override {}

 private:
  engine::Ref<engine::UiTexture> playbackCameraPreviewImage_;
  engine::Ref<engine::UiText> panelText_, positionButtonText_;
  engine::Ref<engine::SceneObject> deleteButton_;
};

}  // namespace brindlow
