#include "protocol/records/LayoutRecords.h"

namespace brindlow::layout_record {

// The count is taken from the list: a wrong one in the header would make the rest of the state unreadable.
void LineSegment::Write(StateWriter& writer) const {
  assert(HasPoints());
  writer.WriteAll(line, Vec3(vectors.size() - kHeaderSize, vectors[0].y, vectors[0].z));
  for (size_t i = 1; i < vectors.size(); ++i) writer.Write(vectors[i]);
}

void LineSegment::Read(StateReader& reader) {
  line = reader.ReadInt16();
  vectors = {reader.ReadVector()};
  const float count = vectors[0].x;
  if (!(count >= 1)) return;
  reader.CheckCount(count);
  while (vectors.size() < static_cast<size_t>(count) + kHeaderSize) vectors.push_back(reader.ReadVector());
}

}  // namespace brindlow::layout_record
