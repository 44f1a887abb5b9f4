#pragma once

#include <memory>

#include "engine/data/Record.h"
#include "engine/ui/UiImage.h"

namespace brindlow {

// How a step's status is shown.
struct StepStatusIndicatorSettings {
  RECORD(StepStatusIndicatorSettings);
  engine::Color Color;
  std::shared_ptr<engine::Sprite> Sprite;

  void ShowOn(engine::UiImage& colourImage, engine::UiImage& iconImage) const;
};

}  // namespace brindlow
