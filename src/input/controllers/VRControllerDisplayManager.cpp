/*
 * Finds the definition for a controller, by its device's name or by platform, and creates the
 * model for a hand from it. The lookups go through the list in order and end at the fallback.
 * CreateControllerModel takes their result, puts the model under the hand's holder and tells
 * DeviceManager which platform the definition names.
 */
#include "input/controllers/VRControllerDisplayManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/player/DeviceManager.h"

namespace brindlow {

FIELDS(ControllerTypeDefinition, FIELD(DevicePlatform), FIELD(ControllerNames), FIELD(RightControllerModel),
       FIELD(LeftControllerModel), FIELD(HapticsStrengthModifier))
COMPONENT(VRControllerDisplayManager, FIELD(controllerManager_).Required(), FIELD(controllerTypeDefinitions_),
          FIELD(fallbackControllerTypeDefinition_).Required())

std::shared_ptr<engine::Template> ControllerTypeDefinition::GetControllerModelByHandedness(
    ControllerHandedness hand) const {
  switch (hand) {
    case ControllerHandedness::Left:
      return LeftControllerModel;
    case ControllerHandedness::Right:
      return RightControllerModel;
    default:
      return nullptr;
  }
}

bool ControllerTypeDefinition::DetermineControllerTypeNameMatch(std::string_view deviceName) const {
  // One matching part is enough, anywhere in the name and in upper or lower case. A definition
  // without names matches nothing.
  return std::ranges::any_of(ControllerNames,
                             [&](const std::string& part) { return engine::ContainsIgnoringCase(deviceName, part); });
}

void VRControllerDisplayManager::OnWake() {
  Instance = this;
}

VRControllerDisplayManager::Definition VRControllerDisplayManager::GetControllerTypeDefinitionFromName(
    std::string_view deviceName) const {
  // The order of the list matters: a definition with the part "pad" placed before one with "pad
  // two" takes both kinds of device.
  for (const Definition& definition : controllerTypeDefinitions_)
    if (definition->DetermineControllerTypeNameMatch(deviceName)) return definition;
  engine::Log::Error("Unable to determine controller type for controller named : {}", deviceName);
  return fallbackControllerTypeDefinition_;
}

VRControllerDisplayManager::Definition VRControllerDisplayManager::GetControllerTypeDefinitionFromDevicePlatform(
    DevicePlatform platform) const {
  // Unlike the lookup by name, this one falls back without an error in the log.
  for (const Definition& definition : controllerTypeDefinitions_)
    if (definition->DevicePlatform == platform) return definition;
  return fallbackControllerTypeDefinition_;
}

engine::SceneObject* VRControllerDisplayManager::CreateControllerModel(ControllerHandedness hand,
                                                                       const Definition& definition) {
  // A lookup gives none just when the fallback itself is empty, hence the text of the message.
  if (!definition) {
    engine::Log::Error("No Fallback Controller Type Defined");
    return nullptr;
  }
  const auto model = definition->GetControllerModelByHandedness(hand);
  if (!model) {
    engine::Log::Error("Error retrieving controller model for {}", engine::EnumText(definition->DevicePlatform));
    return nullptr;
  }
  engine::SceneObject* made = model->Make(controllerManager_->ControllerTransformHolder(hand));
  // An unknown kind of controller says nothing about the headset.
  DeviceManager* devices = DeviceManager::Instance;
  // Comes after the model is made, so a definition without a model for this hand leaves the
  // platform as it was.
  if (devices && definition->DevicePlatform != DevicePlatform::None)
    devices->SetDevicePlatform(definition->DevicePlatform);
  return made;
}

}  // namespace brindlow
