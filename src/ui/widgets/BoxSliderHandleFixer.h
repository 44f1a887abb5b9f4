#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Puts a box slider's handle in its place once the slider is laid out.
// In no scene yet.
class BoxSliderHandleFixer : public engine::Component {
  RECORD(BoxSliderHandleFixer);

 protected:
  void OnStart() override;

 private:
  engine::Routine Centre();
};

}  // namespace brindlow
