#pragma once

#include <string>

#include "engine/net/NetworkReader.h"
#include "engine/net/NetworkWriter.h"

namespace brindlow {

// A named point, such as the end of a ruler on a part.
struct StringVector3Struct {
  std::string StringValue;
  engine::Vec3 VectorValue{0};

  void Write(engine::NetworkWriter& writer) const { writer.WriteAll(StringValue, VectorValue); }
  void Read(engine::NetworkReader& reader) { reader.ReadAll(StringValue, VectorValue); }
  friend bool operator==(const StringVector3Struct&, const StringVector3Struct&) = default;
};

}  // namespace brindlow
