#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {
class UiImage;
}

namespace brindlow {

// Beside the toggle of a row that outlines parts: a ring while it is off, a disc in the outline's colour while on.
class OutlineToggle : public engine::Component {
  RECORD(OutlineToggle);

 public:
  void Show(bool isOn, engine::Color colour);  // raises no event

 private:
  engine::Ref<engine::UiImage> disc_;
};

}  // namespace brindlow
