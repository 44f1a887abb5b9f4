/*
 * Keeps the preview image, texts and delete button in line with whether the current step has a
 * playback position. Showing the panel asks the manager for that, while the two buttons change the
 * stored position first and then set the matching state directly. The manager's Instance is used
 * without a check, so it has to exist by then.
 */
#include "guides/model/playback/AutoPlaybackPanel.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/playback/AutoPlaybackManager.h"

namespace brindlow {

COMPONENT(AutoPlaybackPanel, BASE(GuidesBasePanel), FIELD(playbackCameraPreviewImage_).Required(),
          FIELD(panelText_).Required(), FIELD(positionButtonText_).Required(), FIELD(deleteButton_).Required(),
          METHOD(SetPositionButtonPressed), METHOD(DeleteButtonPressed))

engine::UiTexture* AutoPlaybackPanel::PlaybackCameraPreviewImage() const {
  return playbackCameraPreviewImage_;
}

void AutoPlaybackPanel::SetPanelIsShowing(bool isShowing) {
  // Tested before the base call, which may change the active state. A panel that is already active
  // stays where it is.
  if (isShowing && !Owner().IsActive()) MoveToSpawnPosition();
  GuidesBasePanel::SetPanelIsShowing(isShowing);
  if (isShowing) SetPreviewImageActiveState(AutoPlaybackManager::Instance->PositionSetThisStep());
}

void AutoPlaybackPanel::SetPreviewImageActiveState(bool isActive) {
  if (isActive) AutoPlaybackManager::Instance->RenderAutoPlaybackCam();
  playbackCameraPreviewImage_->Owner().SetActive(isActive);
  deleteButton_->SetActive(isActive);
  panelText_->SetText(isActive ? "Preview: " : "No playback position has been set.");
  positionButtonText_->SetText(isActive ? "Overwrite" : "Set Position");
}

void AutoPlaybackPanel::SetPositionButtonPressed() {
  const engine::SceneObject& head = engine::Camera::Main()->Owner();
  AutoPlaybackManager::Instance->SaveAutoPlaybackPosition(head.Position(), head.Angles());
  SetPreviewImageActiveState(true);
}

void AutoPlaybackPanel::DeleteButtonPressed() {
  AutoPlaybackManager::Instance->DeleteAutoPlaybackPosition();
  SetPreviewImageActiveState(false);
}

// A preview costs a drawing of the whole scene, so a hidden panel gets none until it is shown.
void AutoPlaybackPanel::LoadAStep(engine::Guid) {
  // A shown panel is refreshed for the new step in author mode and closed outside it.
  SetPanelIsShowing(IsShowing() && GuidesManager::Instance->IsAuthorMode());
}

}  // namespace brindlow
