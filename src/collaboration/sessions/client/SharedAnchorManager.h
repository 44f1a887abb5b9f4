#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Names the spatial anchor that users in one room share. None of the supported devices makes one.
// In no scene yet.
class SharedAnchorManager : public engine::Component {
  RECORD(SharedAnchorManager);

 public:
  static constexpr const char* NO_ANCHOR = "NoAnchor";

  static std::string DefaultAnchorId() { return NO_ANCHOR; }
  std::string AnchorId() const;

 private:
  std::string anchorName_;
};

}  // namespace brindlow
