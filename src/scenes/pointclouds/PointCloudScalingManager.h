#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class Material;
class Slider;
class UiText;
}  // namespace engine

namespace brindlow {

class InteractionMenuToggle;

// The menu's slider for the size of the points of point clouds. The size follows the scale of the model.
class PointCloudScalingManager : public engine::Component {
  RECORD(PointCloudScalingManager);

 public:
  static constexpr const char* POINT_CLOUD_PLAYER_PREF = "PointCloudSize";  // the slider's position
  static constexpr float DEFAULT_POINT_SCALE = 0.04f;                       // metres
  static constexpr float SLIDER_DIVISION_AMOUNT = 200;                      // steps in a metre
  static inline engine::Ref<PointCloudScalingManager> Instance;

  void Initialise();                         // once
  void SetAvailableState(bool isAvailable);  // the cell stays while a scan is loaded
  void UpdateAvailability();                 // scans have come or gone
  void OnPointSizeSliderValueChanged(float value);
  void SetScaleFromValue(float value);
  void OnModelScaleChanged(float scale);
  void SetMaterialScales() const;

 protected:
  void OnStart() override { Initialise(); }
  void OnDestroy() override;

 private:
  engine::Ref<InteractionMenuToggle> pointCloudSizeToggle_;
  engine::Ref<engine::Slider> sizeSlider_;
  engine::Ref<engine::UiText> sizeValueText_;
  std::vector<std::shared_ptr<engine::Material>> pointCloudMaterials_;

  float pointSize_ = DEFAULT_POINT_SCALE;
  float modelScale_ = 1;
  bool hasInitialised_ = false;
  bool hasModelWithPoints_ = false;
};

}  // namespace brindlow
