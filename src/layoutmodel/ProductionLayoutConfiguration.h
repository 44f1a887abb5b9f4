#pragma once

namespace brindlow {

// The unit in which rulers and move increments are shown, for the whole run of the program.
struct ProductionLayoutConfiguration {
  enum class UnitType { Millimeters, Inches };
  static inline UnitType DimensionUnits = UnitType::Millimeters;
  static bool IsInches() { return DimensionUnits == UnitType::Inches; }
};

}  // namespace brindlow
