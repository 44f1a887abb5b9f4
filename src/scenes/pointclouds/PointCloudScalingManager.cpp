/*
 * Controls the size of the points through the _Size value of the listed materials. That value is
 * the product of the slider's size and the model's scale, which arrive separately and in any
 * order, so both are kept and either change rewrites the materials. The class also decides whether
 * the size toggle can be used. Initialise sets Instance, so others can't reach it before that
 * call.
 */
#include "scenes/pointclouds/PointCloudScalingManager.h"

#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/render/Material.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiText.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/widgets/ValueFormat.h"

using namespace engine;

namespace brindlow {

COMPONENT(PointCloudScalingManager, FIELD(pointCloudSizeToggle_).Required(), FIELD(sizeSlider_).Required(),
          FIELD(sizeValueText_).Required(), FIELD(pointCloudMaterials_), METHOD(OnPointSizeSliderValueChanged))

static constexpr float kDefaultSliderValue = 8;

void PointCloudScalingManager::Initialise() {
  // Further calls do nothing, so a size that was changed since isn't reset.
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  pointCloudSizeToggle_->SetIsExternallyManaged(true);
  pointCloudSizeToggle_->SetCanIgnoreResetRequests(true);
  Preferences& preferences = Preferences::Instance();
  if (!preferences.Has(POINT_CLOUD_PLAYER_PREF)) preferences.SetFloat(POINT_CLOUD_PLAYER_PREF, kDefaultSliderValue);
  sizeSlider_->SetValueQuietly(preferences.GetFloat(POINT_CLOUD_PLAYER_PREF, kDefaultSliderValue));
  SetScaleFromValue(sizeSlider_->Value());
}

void PointCloudScalingManager::OnDestroy() {
  // The materials are shared and can outlive this component, so they are put back to the default
  // size at a model scale of 1.
  pointSize_ = DEFAULT_POINT_SCALE;
  OnModelScaleChanged(1);
}

// Each model that a layout loads reports that it has no points.
void PointCloudScalingManager::SetAvailableState(bool isAvailable) {
  // Kept apart from the scans, so a model without points can't switch the toggle off while a scan
  // is present.
  hasModelWithPoints_ = isAvailable;
  UpdateAvailability();
}

void PointCloudScalingManager::UpdateAvailability() {
  const PointCloudReadManager* scans = PointCloudReadManager::Instance;
  pointCloudSizeToggle_->SetSelectableActiveState(hasModelWithPoints_ || (scans && scans->HasClouds()));
}

void PointCloudScalingManager::OnPointSizeSliderValueChanged(float value) {
  Preferences::Instance().SetFloat(POINT_CLOUD_PLAYER_PREF, value);
  SetScaleFromValue(value);
}

void PointCloudScalingManager::SetScaleFromValue(float value) {
  pointSize_ = value / SLIDER_DIVISION_AMOUNT;
  // The size is in metres and the label in centimetres: 0.008 reads 0.8 cm. The model's scale
  // isn't part of the label.
  sizeValueText_->SetText(FormatValue("{0:F1} cm", pointSize_ * 100));
  SetMaterialScales();
}

void PointCloudScalingManager::OnModelScaleChanged(float scale) {
  modelScale_ = scale;
  SetMaterialScales();
}

void PointCloudScalingManager::SetMaterialScales() const {
  // A size of 0.008 on a model at half scale gives 0.004, so points shrink along with the model.
  for (const std::shared_ptr<Material>& material : pointCloudMaterials_)
    material->SetFloat("_Size", pointSize_ * modelScale_);
}

}  // namespace brindlow
