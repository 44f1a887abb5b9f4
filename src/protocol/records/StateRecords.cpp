/*
 * Stores a ruler without a point count: the kind implies it, so Write insists on a matching list
 * and Read derives the size.
 */
#include "protocol/records/StateRecords.h"

namespace brindlow {

size_t RulerRecord::PointCount() const {
  using enum MeasurementAction;
  if (kind == PointToPoint || kind == Offset) return 2;
  return kind == PointToFloor || kind == Position ? 1 : 0;
}

void RulerRecord::Write(StateWriter& writer) const {
  assert(IsValid());
  writer.WriteByte(static_cast<uint8_t>(kind));
  writer.Write(number);
  for (const StringVector3Struct& point : points) writer.Write(point);
}

void RulerRecord::Read(StateReader& reader) {
  kind = MeasurementAction{reader.ReadByte()};
  number = reader.ReadInt16();
  // The kind must be set before this. An unknown kind gives no points, which leaves the record
  // invalid for IsValid to report.
  points.resize(PointCount());
  for (StringVector3Struct& point : points) reader.Read(point);
}

}  // namespace brindlow
