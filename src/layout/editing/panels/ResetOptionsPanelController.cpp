/*
 * Makes three toggles act as one choice, which ResetComponentManager holds. A toggle that goes on
 * stores its mode there and lends its icon to the cell; all three toggles are then set again from
 * the stored mode.
 */
#include "layout/editing/panels/ResetOptionsPanelController.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"

namespace brindlow {

COMPONENT(ResetOptionsPanelController, FIELD(rotationToggle_).Required(), FIELD(positionToggle_).Required(),
          FIELD(bothToggle_).Required(), FIELD(rotationImage_).Required(), FIELD(positionImage_).Required(),
          FIELD(bothImage_).Required(), FIELD(selectedImage_).Required(), METHOD(SetResetOrientation),
          METHOD(SetResetPosition), METHOD(SetResetBoth))

void ResetOptionsPanelController::Choose(bool isOn, ResetComponentMode mode, const engine::UiImage& icon) {
  // The toggle that goes off reports too; without this return it would store its own mode over the
  // new one.
  if (!isOn) return;
  ResetComponentManager::Instance->SetMode(mode);
  selectedImage_->SetSprite(icon.Sprite());
  UpdateToggles();
}

void ResetOptionsPanelController::UpdateToggles() {
  const ResetComponentMode mode = ResetComponentManager::Instance->Mode();
  rotationToggle_->SetOnQuietly(mode == ResetComponentMode::ResetOrientation);
  positionToggle_->SetOnQuietly(mode == ResetComponentMode::ResetPosition);
  bothToggle_->SetOnQuietly(mode == ResetComponentMode::ResetOrientationAndPosition);
}

}  // namespace brindlow
