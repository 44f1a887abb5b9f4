#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/objects/GhostType.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

// Chooses the tool with which an operator moves the part to its ghost. The ghost is the ghost area's target.
class GhostAreaAutomoverButton : public engine::Component {
  RECORD(GhostAreaAutomoverButton);

 public:
  void SetGhostAsAutomover(GhostType automoverType);

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  GhostType automoverType_ = GhostType::Normal;
  engine::Ref<engine::UiImage> picture_;
  engine::Ref<engine::UiText> caption_;
};

}  // namespace brindlow
