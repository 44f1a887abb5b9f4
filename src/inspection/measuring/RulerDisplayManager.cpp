/*
 * Turns world lengths into label text at full size and keeps the scale for this in step with the
 * open layout.
 */
#include "inspection/measuring/RulerDisplayManager.h"

#include "engine/data/Fields.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/ProductionLayoutConfiguration.h"
#include "shell/DisplayText.h"

namespace brindlow {

COMPONENT(RulerDisplayManager, FIELD(decimalPlaces_), FIELD(labelAboveNodeHeight_), FIELD(lineHeight_))

namespace {
constexpr double kMillimetresPerMetre = 1000, kInchesPerMetre = 39.37008;
constexpr int kMostDecimalPlaces = 6;
}  // namespace

std::string RulerDisplayManager::GetDistanceString(double value) const {
  const bool isInches = ProductionLayoutConfiguration::IsInches();
  // At a scale of 0.1, a world length of 0.25 m is 2.5 m at full size and gives 2500 mm.
  const double number = (isInches ? kInchesPerMetre : kMillimetresPerMetre) * value / scale_;
  return ShortDecimalText(number, std::clamp(decimalPlaces_, 0, kMostDecimalPlaces)) + (isInches ? "in" : "mm");
}

void RulerDisplayManager::OnLateUpdate() {
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  // When the layout closes, the scale goes back to 1 once. After that, a scale set from elsewhere
  // stays.
  if (layout || followsLayout_) SetGlobalScale(layout ? layout->WorldScale() : 1);
  followsLayout_ = layout != nullptr;
}

}  // namespace brindlow
