#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/controllers/ControllerTypeDefinition.h"

namespace brindlow {

class KelvaneControllerManager;

// Chooses the model for a controller by its device's name.
class VRControllerDisplayManager : public engine::Component {
  RECORD(VRControllerDisplayManager);

 public:
  static constexpr int kOrder = -495;
  static inline engine::Ref<VRControllerDisplayManager> Instance;
  using Definition = std::shared_ptr<ControllerTypeDefinition>;

  // The first that fits, else the fallback.
  Definition GetControllerTypeDefinitionFromName(std::string_view deviceName) const;
  // In the hand; none, with an error in the log, when there is no model.
  engine::SceneObject* CreateControllerModel(ControllerHandedness hand, const Definition& definition);

  // No caller yet.
  Definition GetControllerTypeDefinitionFromDevicePlatform(DevicePlatform platform) const;

 protected:
  void OnWake() override;

 private:
  engine::Ref<KelvaneControllerManager> controllerManager_;
  std::vector<Definition> controllerTypeDefinitions_;
  Definition fallbackControllerTypeDefinition_;
};

}  // namespace brindlow
