#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// For screens that stand in the room, made for a standing person: raises or lowers them to the user's eyes, also after
// the user has sat down or stood up.
class EyeLevel : public engine::Component {
  RECORD(EyeLevel);

 public:
  static constexpr float kMadeFor = 1.65f;  // metres above the floor

 protected:
  void OnUpdate() override;

 private:
  double sinceWhen_ = 0;  // the eyes have been elsewhere
};

}  // namespace brindlow
