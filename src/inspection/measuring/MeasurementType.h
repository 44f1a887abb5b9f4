#pragma once

namespace brindlow {

// The kinds of ruler as the menu and the session's actions number them.
enum class MeasurementType { None, PointToPoint, Offset, Floor, Position };

constexpr bool HasTwoPoints(MeasurementType type) {
  return type == MeasurementType::PointToPoint || type == MeasurementType::Offset;
}

}  // namespace brindlow
