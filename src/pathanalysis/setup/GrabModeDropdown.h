#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "shell/ApplicationManager.h"

namespace engine {
class Sprite;
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class LayoutBehaviour;

// The grab tools on the path analysis panel, for use while the menu hides its own. Choices are passed on to the
// layout's toggles, and changes of those are shown here, so every handler may be re-entered.
class GrabModeDropdown : public engine::Component {
  RECORD(GrabModeDropdown);

 public:
  using Mode = PathAnalysisManager::ManipulationSelectionMode;

  void Initialise();  // once; from then on it follows the layout, shown or not
  void ChangeGrabSelectionMode(Mode mode, bool manipulationButtonOn);

  void OnManipulationButtonPressed(bool isOn) { ChangeGrabSelectionMode(mode_, isOn); }
  void LaserGrabSelectionMode(bool isOn);
  void ProximityGrabSelectionMode(bool isOn);
  void TwoHandedGrabSelectionMode(bool isOn);
  void ManipulationBoxSelectionMode(bool isOn);
  void OnGrabToggled(bool isOn);

 private:
  void SetupManipulationToggleDropdown();
  void InitialisePreviousGrabMode(GrabMode grabMode);
  void ChooseBox(bool isOn);
  void ChooseGrab(bool isProximity, bool isOn);
  void ShowGrabIcons(bool isProximity);
  Mode LayoutGrabMode() const;

  // Set in the scene.
  engine::Ref<engine::Toggle> manipulationButton_, laserToggle_, proximityToggle_, twoHandedToggle_, boxToggle_;
  engine::Ref<engine::UiImage> manipulationButtonImage_, twoHandedImage_;
  engine::Ref<engine::UiText> manipulationButtonText_;
  std::shared_ptr<engine::Sprite> manipulationBoxSprite_;

  engine::Ref<LayoutBehaviour> layout_;
  Mode mode_ = Mode::LaserGrab;
};

}  // namespace brindlow
