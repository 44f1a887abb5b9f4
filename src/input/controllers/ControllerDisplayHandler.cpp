/*
 * Keeps one controller model in step with the device that ControllerTrackingHandler found. That
 * handler calls UpdateControllerVisualState, which hides the model, shows it again or has a new
 * one made. A new model's type and rig go to KelvaneControllerHandler, where haptics and anchors
 * read them.
 */
#include "input/controllers/ControllerDisplayHandler.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "input/controllers/ControllerRigHandler.h"
#include "input/controllers/ControllerTrackingHandler.h"
#include "input/controllers/KelvaneControllerHandler.h"

namespace brindlow {

COMPONENT(ControllerDisplayHandler)

void ControllerDisplayHandler::UpdateControllerVisualState(bool isTracked) {
  const ControllerTrackingHandler* tracking = controllerHandler_->ControllerTrackingHandler();
  VRControllerDisplayManager* models = VRControllerDisplayManager::Instance;
  if (!isTracked || !tracking->ControllerFound() || !models) {
    // Hidden rather than destroyed, so that the same type can be shown again when tracking
    // returns.
    if (controllerModel_) controllerModel_->SetActive(false);
    return;
  }
  const std::string& name = tracking->InputDevice();
  if (name.empty()) return engine::Log::Error("Unable to detect device type, as device name was null");
  engine::Log::Warning("Detected {} controller as of type {}", engine::EnumText(controllerHandler_->Handedness()),
                       name);
  const auto definition = models->GetControllerTypeDefinitionFromName(name);
  if (!definition) return engine::Log::Error("No Fallback Controller Type Defined");
  // A model of the same type is reused; without a model, an equal definition still leads to
  // creation.
  if (controllerModel_ && definition == controllerHandler_->ControllerTypeDefinition())
    return controllerModel_->SetActive(true);
  CreateControllerModel(definition);
}

void ControllerDisplayHandler::CreateControllerModel(const VRControllerDisplayManager::Definition& definition) {
  if (controllerModel_) Owner().World().Destroy(controllerModel_);
  controllerModel_ =
      VRControllerDisplayManager::Instance->CreateControllerModel(controllerHandler_->Handedness(), definition);
  controllerHandler_->SetControllerTypeDefinition(definition);
  const ControllerRigHandler* rig = controllerModel_ ? controllerModel_->Get<ControllerRigHandler>() : nullptr;
  // A missing model or rig handler passes null, which clears the previous model's rig and makes
  // the anchors fall back to the controller's object.
  controllerHandler_->SetControllerTransformRig(rig ? rig->ControllerTransformRig() : nullptr);
}

}  // namespace brindlow
