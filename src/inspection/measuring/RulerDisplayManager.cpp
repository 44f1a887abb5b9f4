#include "inspection/measuring/RulerDisplayManager.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/ProductionLayoutConfiguration.h"

namespace brindlow {

COMPONENT(RulerDisplayManager, FIELD(decimalPlaces_), FIELD(labelAboveNodeHeight_), FIELD(lineHeight_))

namespace {
constexpr double kMillimetresPerMetre = 1000, kInchesPerMetre = 39.37008;
constexpr int kMostDecimalPlaces = 6;
}  // namespace

std::string RulerDisplayManager::GetDistanceString(double value) const {
  const bool isInches =
      ProductionLayoutConfiguration::DimensionUnits == ProductionLayoutConfiguration::UnitType::Inches;
  const double number = (isInches ? kInchesPerMetre : kMillimetresPerMetre) * value / scale_;
  std::string text = fmt::format("{:.{}f}", number, std::clamp(decimalPlaces_, 0, kMostDecimalPlaces));
  if (text.find('.') != std::string::npos) {
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
  }
  if (text == "-0") text = "0";
  return text + (isInches ? "in" : "mm");
}

void RulerDisplayManager::OnLateUpdate() {
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  if (layout || followsLayout_) SetGlobalScale(layout ? layout->WorldScale() : 1);
  followsLayout_ = layout != nullptr;
}

}  // namespace brindlow
