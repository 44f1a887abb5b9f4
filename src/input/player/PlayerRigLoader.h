#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"

namespace brindlow {

// Where the user enters a scene, looking along its forward axis. The first one creates the player rig, which wakes
// before anything else in the scene and stays until the program ends.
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
