#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"

namespace brindlow {

// Where a person enters a scene, looking ahead. The first one makes the player rig, which has woken before
// anything else of the scene and stays until the program ends.
class PlayerRigLoader : public engine::Component {
  RECORD(PlayerRigLoader);

 public:
  static constexpr int kOrder = -2000;

 protected:
  void OnWake() override;

 private:
  std::shared_ptr<engine::Template> rig_;
};

}  // namespace brindlow
