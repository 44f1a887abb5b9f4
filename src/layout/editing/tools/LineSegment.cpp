/*
 * Converts a run of line points between the struct, the list of vectors sent in a session, and the
 * stored MeshLine record. Encode puts two header vectors before the points, and Decode checks them
 * and the numbers before it returns a segment. In a message a colour keeps 8 bits a channel and no
 * alpha; Quantised gives the sender that same colour.
 */
#include "layout/editing/tools/LineSegment.h"

#include <algorithm>

#include "shell/ColorExtensions.h"
#include "shell/VectorExtensions.h"

namespace brindlow {

using engine::Color;
using engine::Vec3;

namespace {

constexpr size_t kHeaderSize = 2;
// The largest 24-bit number. A float holds whole numbers of this size exactly, so a packed colour
// survives the trip.
constexpr float kLargestPacked = 0xFFFFFF;
constexpr float kLargestCoordinate = 1e6f;  // metres

// False for NaN.
bool IsWithin(float value, float least, float most) {
  return value >= least && value <= most;
}

// Cuts off the fraction: 0.5 gives 127.501 and so 127. Negative channels and NaN give 0, and those
// above 1 give 255.
int ToByte(float channel) {
  constexpr float kSlack = 1e-3f;  // without it, a colour that was rounded as text would darken with each save
  return channel > 0 ? static_cast<int>(std::min(channel, 1.0f) * 255 + kSlack) : 0;
}

// Red 1, green 0.5 and blue 0 give 0xFF7F00.
int Pack(Color colour) {
  return ToByte(colour.r) << 16 | ToByte(colour.g) << 8 | ToByte(colour.b);
}

Color Unpack(int packed) {
  const auto channel = [packed](int shift) { return static_cast<float>(packed >> shift & 255) / 255; };
  return {channel(16), channel(8), channel(0), 1};
}

}  // namespace

std::vector<Vec3> LineSegment::Encode() const {
  std::vector<Vec3> encoded{Vec3(points.size(), width, Pack(colour)), Vec3(static_cast<int>(type), isFinal, 0)};
  encoded.insert(encoded.end(), points.begin(), points.end());
  return encoded;
}

std::optional<LineSegment> LineSegment::Decode(std::span<const Vec3> encoded) {
  if (encoded.size() < kHeaderSize || encoded.size() > kHeaderSize + kMostPoints) return std::nullopt;
  const std::span<const Vec3> points = encoded.subspan(kHeaderSize);
  // The stated count must match the points that arrived. The ranges are checked before the casts
  // below, and they also turn away NaN.
  if (encoded[0].x != static_cast<float>(points.size()) || !IsWithin(encoded[0].z, 0, kLargestPacked) ||
      !IsWithin(encoded[1].x, 0, static_cast<float>(LineType::Circle)))
    return std::nullopt;
  LineSegment segment{.type = static_cast<LineType>(static_cast<int>(encoded[1].x)),
                      .width = encoded[0].y,
                      .colour = Unpack(static_cast<int>(encoded[0].z)),
                      .isFinal = encoded[1].y == 1,
                      .points = {points.begin(), points.end()}};
  return segment.IsDrawable() ? std::optional(std::move(segment)) : std::nullopt;
}

Color LineSegment::Quantised(Color colour) {
  return Unpack(Pack(colour));
}

MeshLine LineSegment::ToRecord(int lineId) const {
  MeshLine record;
  record.InstanceId = lineId;
  record.LineTypeString = engine::EnumText(type);
  record.Width = width;
  record.ColourString = ColorExtensions::ToRGBAString(colour);
  record.EndSegment = isFinal;
  for (const Vec3 point : points) record.PositionStrings.push_back(VectorExtensions::ToFullString(point));
  return record;
}

LineSegment LineSegment::FromRecord(const MeshLine& record) {
  // The values stand in the order in which the struct declares its fields.
  return {record.LineType(), record.Width, record.LineColour(), record.EndSegment, record.LinePositions()};
}

bool LineSegment::IsDrawable() const {
  const auto isNear = [](float value) { return IsWithin(value, -kLargestCoordinate, kLargestCoordinate); };
  // This holds for an empty list too, so a segment without points passes if its width does.
  return isNear(width) &&
         std::ranges::all_of(points, [&](Vec3 point) { return isNear(point.x) && isNear(point.y) && isNear(point.z); });
}

}  // namespace brindlow
