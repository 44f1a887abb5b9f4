#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/controllers/VRControllerDisplayManager.h"

namespace brindlow {

class KelvaneControllerHandler;

// Shows the model of the controller in use, while it is tracked.
class ControllerDisplayHandler : public engine::Component {
  RECORD(ControllerDisplayHandler);

 public:
  void Initialise(KelvaneControllerHandler* handler) { controllerHandler_ = handler; }
  void UpdateControllerVisualState(bool isTracked);
  void CreateControllerModel(const VRControllerDisplayManager::Definition& definition);

 private:
  engine::Ref<KelvaneControllerHandler> controllerHandler_;
  engine::Ref<engine::SceneObject> controllerModel_;
};

}  // namespace brindlow
