/*
 * Maps tool lines to XML elements, some named differently from their members, and parses the
 * stored texts anew on each accessor call.
 */
#include "layoutmodel/package/ToolLines.h"

#include "engine/data/Fields.h"
#include "layoutmodel/package/PoseText.h"
#include "shell/StringExtensions.h"

namespace brindlow {

FIELDS(MeshLine, FIELD(InstanceId).Elem("InstanceID"), FIELD(LineTypeString).Elem("Shape"), FIELD(Width),
       FIELD(ColourString).Elem("Colour"), FIELD(EndSegment).Elem("LineEndSegment"),
       FIELD(PositionStrings).Elem("Positions").Items("Position"))
FIELDS(ToolLines, FIELD(Lines).Items("Line"))

std::vector<engine::Vec3> MeshLine::LinePositions() const {
  std::vector<engine::Vec3> positions;
  positions.reserve(PositionStrings.size());
  // An unreadable text becomes a point at zero and is not dropped, so the result has as many
  // points as PositionStrings.
  for (const std::string& text : PositionStrings) positions.push_back(PoseText::ToPosition(text));
  return positions;
}

LineType MeshLine::LineType() const {
  // An unknown shape is drawn as FlatRibbon. The enum needs its namespace here, because within the
  // class LineType names this method.
  return engine::ParseEnum<brindlow::LineType>(LineTypeString).value_or(brindlow::LineType::FlatRibbon);
}

engine::Color MeshLine::LineColour() const {
  return StringExtensions::ToColor(ColourString);
}

}  // namespace brindlow
