#pragma once

#include "engine/core/Routine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ColorPicker.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiMaterialBall.h"
#include "engine/ui/UiText.h"
#include "manipulation/materials/MaterialValues.h"

namespace brindlow {

class CustomMaterialsBehaviour;

// The material editor. Its controls hold the material; the sliders run from 0 to 255.
class MaterialCreationBehaviour : public engine::Component {
  RECORD(MaterialCreationBehaviour);

 public:
  void EditCustomMaterial(const MaterialValues& customMaterial);
  void ShowPreview();   // after any control has changed
  void SaveMaterial();  // in place of one with the same name
  void ShowSavedMessage(const std::string& message);

 protected:
  void OnEnable() override;

 private:
  MaterialValues Edited() const;
  void SetBlockingUIState(bool blocking);

  engine::Ref<CustomMaterialsBehaviour> customMaterialsBehaviour_;
  engine::Ref<engine::ColorPicker> colorPicker_;
  engine::Ref<engine::Slider> alphaSlider_, metallicSlider_, smoothnessSlider_;
  engine::Ref<engine::InputField> materialName_;
  engine::Ref<engine::UiMaterialBall> exampleMaterialRenderer_;
  engine::Ref<engine::SceneObject> saveButton_, blockingPanel_;
  engine::Ref<engine::CanvasGroup> mainUICanvasGroup_;
  engine::Ref<engine::UiText> blockingPanelMessageText_;
  float savedMessageDisplayTime_ = 1.25f;  // seconds
  engine::RoutineHandle hideMessage_;
};

}  // namespace brindlow
