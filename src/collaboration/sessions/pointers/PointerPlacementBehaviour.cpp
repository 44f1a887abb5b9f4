/*
 * Turns presses of the primary trigger into pins for the local user and tells the other users
 * about them. SetActive hooks up the trigger while the pointer is transmitted; PointerPinPlacement
 * then decides from the focused object whether to add or remove a pin. Each own pin is kept under
 * an index that is also sent, so that a later removal names the same pin everywhere. Initialize
 * has to run first, since it supplies the network object that carries these messages.
 */
#include "collaboration/sessions/pointers/PointerPlacementBehaviour.h"

#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "collaboration/sessions/pointers/PointerPinBehaviour.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/tree/MeshNodeViewModel.h"
#include "protocol/UserNetworkBehaviour.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

namespace {

constexpr int kPointerPinLayer = engine::LayerNumber("PointerPin");

// Layout editing and measuring use the same trigger, so a press during either must not leave a pin
// behind.
bool IsTriggerTakenByTool() {
  return (LayoutBehaviour::Instance && LayoutBehaviour::Instance->InteractionActive()) ||
         (MeasurementBehaviour::Instance && MeasurementBehaviour::Instance->MeasurementCreationActive());
}

// The nearest part that the other users can find by its instance path.
MeshNodeViewModel* NamedPartOf(const SceneObject& object) {
  auto* part = object.GetInParents<MeshNodeViewModel>();
  // Parts without an instance name are passed over on the way up; the result is null if no
  // ancestor has one.
  while (part && part->InstanceName().empty())
    part = part->Owner().Parent() ? part->Owner().Parent()->GetInParents<MeshNodeViewModel>() : nullptr;
  return part;
}

std::shared_ptr<engine::Material> OwnPinMaterial() {
  // A copy is coloured, because the material that the manager hands out would otherwise change for
  // its other users too.
  const auto material = engine::Material::Copy(*MultiUserManager::Instance->GetPointerPinMaterial());
  engine::Color colour = MultiUserGlobals::AvatarData().colour;
  // Pins are opaque whatever alpha the avatar's colour has.
  colour.a = 1;
  material->SetMainColor(colour);
  return material;
}

}  // namespace

void PointerPlacementBehaviour::Initialize(UserNetworkBehaviour& user) {
  Instance = this;
  userNetworkBehaviour_ = &user;
  // MultiUserManager::Instance must exist by now, as it is used without a test.
  MultiUserManager::Instance->TransmittingPointerAction.Add(this, &PointerPlacementBehaviour::SetActive);
}

void PointerPlacementBehaviour::SetActive(bool isActive) {
  // exchange stores the new state and returns the old one. A repeated state ends here, so the
  // trigger doesn't get the same handler twice.
  if (isActive == std::exchange(isActive_, isActive) || !GestureManager::Instance) return;
  ButtonEvent& trigger = GestureManager::Instance->PrimaryControllerGestureHandler()->TriggerPressed;
  if (isActive)
    trigger.Add(this, &PointerPlacementBehaviour::PointerPinPlacement);
  else
    trigger.RemoveAll(this);
}

void PointerPlacementBehaviour::PointerPinPlacement() {
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  SceneObject* focused = ray.FocusedObject();
  if (!focused || IsTriggerTakenByTool()) return;
  // The ray hits a child that carries the pin's collision layer; the pin itself, as it is stored
  // in the dictionary, is that child's parent.
  if (focused->Layer() == kPointerPinLayer)
    DeletePointerPin(focused->Parent());
  else if (!ray.IsOnUI() && focused->Layer() == engine::kCadModelLayer)
    CreatePointerPin(*focused, nextPointerPinIndex_++, ray.Position(), ray.Normal());
}

// The pin is a child of the part whose path is sent, as it is for the other users, so they can use its local pose.
void PointerPlacementBehaviour::CreatePointerPin(SceneObject& hitObject, int index, Vec3 position, Vec3 normal) {
  constexpr int kMainModel = ComponentInstance::kNoId;  // also that of a scenery's part which was never moved
  MeshNodeViewModel* part = NamedPartOf(hitObject);
  const auto* component = hitObject.GetInParents<ComponentInstance>();
  const int instanceId = component ? component->InstanceId() : kMainModel;
  const float unitScale = PointerPinBehaviour::UnitScaleOf(instanceId);
  // Checked before anything is made: the others can't place a pin without a named part, and the
  // unit scale is a divisor below. The index is used up all the same, so indices may have gaps.
  if (!part || unitScale <= 0) return;

  SceneObject& pin = *MultiUserManager::Instance->GetPointerPin()->Make();
  // Turns the pin's upward axis to the surface normal, so that it stands upright on the face that
  // was hit.
  pin.SetPose(position, engine::FromTo(Vec3(0, 1, 0), normal));
  auto& behaviour = *pin.Get<PointerPinBehaviour>();
  behaviour.SetMaterial(OwnPinMaterial());
  behaviour.SetAsLocalPin();
  behaviour.AttachTo(part->Owner());
  // Has to follow AttachTo, which makes the position relative to the part. It is sent in the
  // file's units: 0.25 metres at a unit scale of 0.001 goes out as 250.
  userNetworkBehaviour_->CreateClientPointerPinServerRpc(part->InstanceName(), index, pin.LocalPosition() / unitScale,
                                                         pin.LocalAngles(), instanceId);
  pointerPinDictionary_[index] = &pin;
}

void PointerPlacementBehaviour::DeletePointerPin(const SceneObject* pin) {
  // The dictionary holds own pins only, so another user's pin matches nothing. The loop must end
  // with the removal, which takes away the entry it stands on.
  for (const auto& [index, own] : pointerPinDictionary_)
    if (own && own.Get() == pin) return Remove(index);
}

void PointerPlacementBehaviour::ClearPointerPins() {
  while (!pointerPinDictionary_.empty()) Remove(pointerPinDictionary_.begin()->first);
}

// The index must be in the dictionary, because mapped() on an empty node is undefined; both
// callers take it from there.
void PointerPlacementBehaviour::Remove(int index) {
  userNetworkBehaviour_->DeleteClientPointerPinServerRpc(index);
  // The pin may already be gone, for example with its part. The others are told and the entry is
  // dropped even then.
  if (SceneObject* pin = pointerPinDictionary_.extract(index).mapped()) Owner().World().Destroy(pin);
}

}  // namespace brindlow
