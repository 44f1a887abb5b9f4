#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// A marker on the point that the pointer's ray hits, facing along the surface's normal. Its children are hidden while
// the ray is on a panel.
// In no scene yet.
class FollowPointer : public engine::Component {
  RECORD(FollowPointer);

 protected:
  void OnLateUpdate() override;

 private:
  bool isOn_ = true;
};

}  // namespace brindlow
