#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
}

namespace brindlow {

// A tool that can be taken into the right hand: its model, its tip, and the width of its lines.
class LayoutTool : public engine::Component {
  RECORD(LayoutTool);

 public:
  enum class WidthType { Preset, Slider, Text };  // how the width in use was chosen
  static constexpr std::string_view ERASER_NAME = "Eraser";

  virtual void Initialise();  // once
  virtual void SetEquippedState(bool isEquipped);
  virtual void SetToolActiveState(bool isActive) { toolObject_->SetActive(isActive); }
  virtual void OnToolColorChanged(engine::Color) {}

  const std::string& Name() const { return toolName_; }
  bool IsEraser() const { return toolName_ == ERASER_NAME; }
  const std::string& Description() const { return toolDescription_; }
  const std::shared_ptr<engine::Sprite>& IconSprite() const { return toolIcon_; }
  engine::SceneObject* RayOrigin() const { return rayOrigin_; }

  // Widths are in metres.
  const std::vector<float>& AvailableWidths() const { return availableWidths_; }
  int CurrentWidthIndex() const { return widthIndex_; }
  float CurrentWidth() const;
  float CurrentSliderWidth() const { return currentWidthSlider_; }  // 0 until the slider is used
  float CurrentTextWidth() const { return currentWidthText_; }
  WidthType ToolWidthType() const { return toolWidthType_; }
  void SetCurrentWidthIndex(int index);
  void SetWidth(float metres, WidthType type);  // Preset returns to the preset and ignores the width

  // No caller yet.
  engine::SceneObject* ToolObject() const { return toolObject_; }

 protected:
  // Where the model sits in the hand when it has no grip locator.
  struct HandOffsets {
    engine::Vec3 position, vivePosition, angles{0};
  };
  void SetValues(engine::Vec3 positionOffset, engine::Vec3 rotationOffset);
  void SetValuesForHeadset(const HandOffsets& offsets);  // none on a headset of an unknown family
  bool HasInitialised() const { return hasInitialised_; }

 private:
  void AlignGripWith(const engine::SceneObject& anchor);

  std::string toolName_, toolDescription_;
  std::shared_ptr<engine::Sprite> toolIcon_;
  int widthIndex_ = 0;
  std::vector<float> availableWidths_;
  engine::Ref<engine::SceneObject> toolObject_, rayOrigin_, toolGripLocator_;

  float currentWidthPreset_ = 0, currentWidthSlider_ = 0, currentWidthText_ = 0.01f;
  WidthType toolWidthType_ = WidthType::Preset;
  engine::Vec3 positionOffset_{0}, rotationOffset_{0};
  bool hasInitialised_ = false;
};

}  // namespace brindlow
