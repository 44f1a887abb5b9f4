#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "guides/ui/GuidesBasePanel.h"

namespace engine {
class Button;
class SceneObject;
class Slider;
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

// The settings of the open guide, and of how it is shown. The step panel opens it.
class SettingsPanel : public GuidesBasePanel {
  RECORD(SettingsPanel, "GuideSettingsPanel");  // in scenes, <SettingsPanel> is the panel of the application's settings

 public:
  static constexpr float SLIDER_INCREMENT = 10;  // steps of the radius sliders to a metre
  static constexpr const char* PROTECT_GUIDE_ON =
      "This will save the guide in its current state and prevent any further overwriting, unless toggled off again.\n "
      "Are you sure?";
  static constexpr const char* PROTECT_GUIDE_OFF = "This will enable overwriting of the guide. Are you sure?";
  static inline engine::Ref<SettingsPanel> Instance;

  void ShowPanel() override;
  bool ShouldShowSettingsPanelButton() const;

  void HiddenObjectsToggled(bool isOn);
  void TextAlignmentOptionsToggled(bool isOn);
  void OnPassLevelSliderValueChanged(float value);

  // Protection from being overwritten. A change is confirmed first.
  void ProtectGuideToggled(bool protect) { ShowProtectGuidePopup(protect); }
  void ShowProtectGuidePopup(bool protect);
  void OnProtectGuideConfirmed();  // saves the guide; if that fails, it stays unprotected
  void OnProtectGuideDenied() { ShowProtection(); }
  void OnUnprotectGuideConfirmed();
  void OnUnprotectGuideDenied() { ShowProtection(); }

  // Room transition. Each radius takes the other along when it would pass it.
  void TransitioningToggled(bool isOn);
  void OnInnerRadiusSliderValueChanged(float value);
  void OnOuterRadiusSliderValueChanged(float value);

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;

 private:
  void ShowProtection();  // as the guide has it, without the popup
  engine::Routine SaveProtected();
  void ApplyRadii();

  engine::Ref<engine::SceneObject> protectGuideArea_, protectPopup_, hiddenObjectsArea_, transitioningArea_,
      transitionSettingsArea_, passLevelArea_;
  engine::Ref<engine::Toggle> protectToggle_, hiddenObjectsToggle_, transitioningToggle_;
  engine::Ref<engine::Button> yesButton_, noButton_;
  engine::Ref<engine::Slider> innerRadiusSlider_, outerRadiusSlider_, passLevelSlider_;
  engine::Ref<engine::UiText> popupText_, innerRadiusText_, outerRadiusText_, passLevelText_;
};

}  // namespace brindlow
