#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "input/ControllerInputType.h"
#include "input/player/DevicePlatform.h"

namespace brindlow {

// A kind of controller: how its device names itself, and what is shown for it.
struct ControllerTypeDefinition {
  RECORD(ControllerTypeDefinition, "Type");
  brindlow::DevicePlatform DevicePlatform = brindlow::DevicePlatform::None;
  std::vector<std::string> ControllerNames;  // parts of device names, in any case
  std::shared_ptr<engine::Template> RightControllerModel, LeftControllerModel;
  float HapticsStrengthModifier = 1;  // 0..1, of every pulse

  std::shared_ptr<engine::Template> GetControllerModelByHandedness(ControllerHandedness hand) const;
  bool DetermineControllerTypeNameMatch(std::string_view deviceName) const;
};

}  // namespace brindlow
