#pragma once

#include <memory>

#include "engine/data/Guid.h"
#include "guides/objects/labels/NodeLabel.h"

namespace engine {
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow {

// A tick or a cross on a part that the operator has selected. It stays on the later steps of its task.
class SelectionLabel : public NodeLabel {
  RECORD(SelectionLabel);

 public:
  void Initialise(MeshNodeViewModel& parentNode, bool correctSelection, engine::Guid stepId,
                  const std::string& overwriteName);

  void LoadAStep(engine::Guid stepId);  // destroys it, unless that is one of those steps

 private:
  engine::Ref<engine::UiImage> background_, graphic_;
  engine::Color correctSelectionColour_, incorrectSelectionColour_;
  std::shared_ptr<engine::Sprite> correctSelectionTick_, incorrectSelectionCross_;
  engine::Guid selectionStepId_;
};

}  // namespace brindlow
