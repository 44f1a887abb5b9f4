#pragma once

#include "layout/editing/arrange/ResetComponentManager.h"

namespace engine {
class Toggle;
class UiImage;
}  // namespace engine

namespace brindlow {

// Chooses what a reset puts back, and shows the choice as the icon of the menu's cell.
class ResetOptionsPanelController : public engine::Component {
  RECORD(ResetOptionsPanelController);

 public:
  // For the toggles, which also report going off.
  void SetResetOrientation(bool isOn) { Choose(isOn, ResetComponentMode::ResetOrientation, *rotationImage_); }
  void SetResetPosition(bool isOn) { Choose(isOn, ResetComponentMode::ResetPosition, *positionImage_); }
  void SetResetBoth(bool isOn) { Choose(isOn, ResetComponentMode::ResetOrientationAndPosition, *bothImage_); }
  void UpdateToggles();

 protected:
  void OnStart() override { UpdateToggles(); }

 private:
  void Choose(bool isOn, ResetComponentMode mode, const engine::UiImage& icon);

  engine::Ref<engine::Toggle> rotationToggle_, positionToggle_, bothToggle_;
  engine::Ref<engine::UiImage> rotationImage_, positionImage_, bothImage_, selectedImage_;
};

}  // namespace brindlow
