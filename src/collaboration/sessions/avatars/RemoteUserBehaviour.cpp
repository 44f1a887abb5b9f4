/*
 * Shows another user of the session and lets the local user act on them. User data builds the
 * body, controllers and badge, and gives one material its colour for both pointer and pins.
 * Incoming head and controller poses are only stored as targets, and each update eases the objects
 * towards them. Pins go through a queue, because the part they belong to may not have loaded.
 * Controllers, pointer and pins live outside this object's hierarchy, so it has to destroy them
 * itself.
 */
#include "collaboration/sessions/avatars/RemoteUserBehaviour.h"

#include "collaboration/sessions/avatars/AvatarNeckTracking.h"
#include "collaboration/sessions/avatars/NameStyle.h"
#include "collaboration/sessions/avatars/RemoteUserPointer.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/client/RoleChange.h"
#include "collaboration/sessions/pointers/PointerPinBehaviour.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "engine/ui/UiImage.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/DeviceManager.h"
#include "inspection/hiding/HideShowManager.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "scenes/minimap/MinimapElement.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(RemoteUserBehaviour, FIELD(avatarName_).Required(), FIELD(hostText_).Required(),
          FIELD(hostIndicatorImage_).Required(), FIELD(devicePlatformImage_).Required(),
          FIELD(backingPanelImage_).Required(), FIELD(passiveUserColor_), FIELD(hostUserColor_),
          FIELD(avatarContainer_).Required(), FIELD(torsoContainer_).Required(), FIELD(maleBody_).Required(),
          FIELD(femaleBody_).Required(), FIELD(capsuleController_).Required(),
          FIELD(controllerPlaceholders_).Required(), FIELD(pointer_).Required())

namespace {

// Devices listed here get a controller model of their platform; for the others MakeControllers
// uses capsules.
bool HasControllerModel(DevicePlatform device) {
  using enum DevicePlatform;
  return device == Vive || device == Oculus || device == WindowsMR || device == Index || device == HTCFocus3;
}

// Loading a layout moves the model. Where the layout has failed, or has to be saved first, the model stays where it is.
bool HasModelItsPlace() {
  // Comes first, so that a session still loading holds pins back even if one of the conditions
  // below is met.
  if (SessionState::Instance().IsLoading()) return false;
  const NetworkClientMain* client = NetworkClientMain::Instance;
  const ProductionLayoutManager* layout = ProductionLayoutManager::Instance;
  return ApplicationManager::Instance().IsEverythingLoaded() || (client && HasFailedToLoad(*client)) ||
         (layout && layout->IsWaitingForSave());
}

// A pin without a component needs its named part. A pin on a component needs that component even
// if the part is found, and goes on the component's own object if the part isn't. Null means that
// there is no place for it yet.
SceneObject* FindPinParent(const std::string& meshName, int componentInstanceID) {
  SceneObject* part = HideShowManager::Instance ? HideShowManager::Instance->GetInstanceObject(meshName) : nullptr;
  if (componentInstanceID == ComponentInstance::kNoId) return part;
  const ComponentInstance* component = FindComponent(componentInstanceID);
  if (!component) return nullptr;
  return part ? part : &component->Owner();
}

}  // namespace

void RemoteUserBehaviour::OnWake() {
  // A copy for this user, so that its colour doesn't spread to the shared pin material and through
  // it to other users.
  pointerMaterial_ = engine::Material::Copy(*MultiUserManager::Instance->GetPointerPinMaterial());
  pointer_->SetMaterial(pointerMaterial_);
  // The parent is the object that the head pose moves. One level further up is the space in which
  // that pose is given, so head and controller targets share the same coordinates.
  SceneObject* outside = Owner().Parent()->Parent();
  for (SceneObject* placeholder : controllerPlaceholders_) placeholder->SetParent(outside);
  pointer_->Owner().SetParent(outside);
}

void RemoteUserBehaviour::OnDestroy() {
  // Pins hang below parts of the model, and the controllers and pointer were moved out in OnWake,
  // so none of them would go along with this object.
  DeleteAllPins();
  for (SceneObject* placeholder : controllerPlaceholders_)
    if (placeholder) Owner().World().Destroy(placeholder);
  if (pointer_) Owner().World().Destroy(&pointer_->Owner());
}

// The look ------------------------------------------------------------------------------------------------

void RemoteUserBehaviour::SetUserData(const AvatarData& data) {
  // Stored before anything else, as MakeBody, FillBadge and UserName read it from here.
  avatarData_ = data;
  avatarData_.colour.a = 1;  // a colour that the platform couldn't read arrives as all zero
  pointerMaterial_->SetMainColor(avatarData_.colour);
  MakeBody();
  FillBadge();
  if (MinimapElement* mark = Owner().Get<MinimapElement>()) {
    mark->SetElementTooltip(UserName(), "Select to Teleport to User");
    mark->SetOnSelectedAction([this] { TeleportToThisUser(); });
    mark->SetSecondaryColor(avatarData_.colour);
  }
  // The menu's toggle reaches only the users connected at that moment, so a user who comes later
  // takes up the current setting here.
  SetAvatarState(ApplicationManager::Instance().IsShowingAvatars());
}

void RemoteUserBehaviour::MakeBody() {
  auto* body = (avatarData_.isMale ? maleBody_ : femaleBody_)->Make(torsoContainer_)->Get<AvatarNeckTracking>();
  // The body follows the object that is eased towards the head pose, so it shares that smoothing
  // and needs no target of its own.
  body->SetAvatarParent(Owner().Parent());
  body->ShowEyewear(avatarData_.eyewear, avatarData_.devicePlatform);
  // Tint gives back the torso's own material, which the capsules then share, so they match the
  // clothing.
  MakeControllers(body->Tint(avatarData_.colour));
}

void RemoteUserBehaviour::MakeControllers(const std::shared_ptr<engine::Material>& clothing) {
  const DeviceManager* devices = DeviceManager::Instance;
  const DevicePlatform device = avatarData_.devicePlatform;
  for (const Hand hand : {kPrimary, kSecondary}) {
    SceneObject* placeholder = controllerPlaceholders_[hand];
    // Without a device manager there is nowhere to get a model from, so even a listed device gets
    // capsules.
    if (devices && HasControllerModel(device)) {
      devices->GetDevicePlatformController(device, hand == kPrimary)->SetParent(placeholder, engine::KeepPose::Local);
      continue;
    }
    SceneObject* capsule = capsuleController_->Make(placeholder);
    // One capsule template serves both hands: the negative x scale mirrors it for the secondary
    // one.
    if (hand == kSecondary) capsule->SetLocalScale({-1, 1, 1});
    capsule->GetBelow<engine::Renderable>(engine::Reach::InactiveToo)->SetSharedMaterial(clothing);
  }
}

void RemoteUserBehaviour::FillBadge() {
  avatarName_->SetText(UserName());
  // Without a device manager the sprite keeps its earlier value, at first null, and a null sprite
  // hides the image.
  if (const DeviceManager* devices = DeviceManager::Instance)
    devicePlatformSprite_ = devices->GetDevicePlatformIcon(avatarData_.devicePlatform);
  devicePlatformImage_->SetSprite(devicePlatformSprite_);
  devicePlatformImage_->Owner().SetActive(devicePlatformSprite_ != nullptr);
}

void RemoteUserBehaviour::SetHostState(bool isHost) {
  isHost_ = isHost;
  StyleUserName(*avatarName_, isHost);
  hostText_->SetActive(isHost);
  hostIndicatorImage_->SetActive(isHost);
  backingPanelImage_->SetColor(isHost ? hostUserColor_ : passiveUserColor_);
  if (auto* mark = Owner().Get<MinimapElement>()) mark->SetIsHost(isHost);
  // Raised last, so that listeners find the role and the badge already changed.
  HostStatusChanged(isHost);
}

void RemoteUserBehaviour::SetAvatarState(bool isShowing) {
  avatarContainer_->SetActive(isShowing);
}

// Poses ---------------------------------------------------------------------------------------------------

void RemoteUserBehaviour::SetTargetTransform(Vec3 position, Vec3 rotation) {
  head_.SetTarget(position, rotation);
}

void RemoteUserBehaviour::SetControllerTransform(Vec3 primaryPosition, Vec3 primaryRotation, Vec3 secondaryPosition,
                                                 Vec3 secondaryRotation) {
  MoveController(kPrimary, primaryPosition, primaryRotation);
  // A secondary position of zero means no second controller as long as none is shown: (0, 0, 0) is
  // skipped, while (0.3, 1.1, 0.2) makes it appear. Once it is shown, zero is taken as a position
  // like any other.
  const bool hasSecondary =
      controllerPlaceholders_[kSecondary]->IsActive() || !engine::AreEqual(secondaryPosition, Vec3(0));
  if (hasSecondary) MoveController(kSecondary, secondaryPosition, secondaryRotation);
}

void RemoteUserBehaviour::MoveController(Hand hand, Vec3 position, Vec3 rotation) {
  SceneObject& placeholder = *controllerPlaceholders_[hand];
  controllers_[hand].SetTarget(position, rotation);
  // A controller already in view is left to OnUpdate, which eases it. The first pose is jumped to
  // before the placeholder is shown, so that it doesn't glide in from where it stood.
  if (placeholder.IsActive()) return;
  controllers_[hand].Jump(placeholder);
  placeholder.SetActive(true);
}

void RemoteUserBehaviour::SetPointerTransform(bool transmit, Vec3 position, Vec3 rotation, float length) {
  pointer_->SetTransform(transmit, position, rotation, length);
}

void RemoteUserBehaviour::OnUpdate() {
  head_.Step(*Owner().Parent());
  // Placeholders that are still hidden are stepped too, which does no harm, as MoveController
  // jumps them into place before showing them.
  for (const Hand hand : {kPrimary, kSecondary}) controllers_[hand].Step(*controllerPlaceholders_[hand]);
}

// Pins ----------------------------------------------------------------------------------------------------

void RemoteUserBehaviour::CreatePointerPin(const std::string& meshName, int index, Vec3 position, Vec3 rotation,
                                           int componentInstanceID) {
  // An index stands for one pin at most: a new one replaces its predecessor, whether that was
  // placed or still waiting.
  DeletePointerPin(index);
  // Captures copies of the arguments, since it may run long after this call has returned. The
  // index as key lets DeletePointerPin cancel it.
  const auto place = [=, this] { return PlacePin(meshName, index, position, rotation, componentInstanceID); };
  waitingPins_.Receive(place, std::to_string(index));
}

// False while there is nothing that it could be stuck into.
bool RemoteUserBehaviour::PlacePin(const std::string& meshName, int index, Vec3 position, Vec3 rotation,
                                   int componentInstanceID) {
  // Even a part that can be found isn't used until the model has its place.
  SceneObject* parent = HasModelItsPlace() ? FindPinParent(meshName, componentInstanceID) : nullptr;
  if (!parent) return false;
  SceneObject* pin = MultiUserManager::Instance->GetPointerPin()->Make();
  auto& behaviour = *pin->Get<PointerPinBehaviour>();
  behaviour.SetPointerPinName(UserName());
  behaviour.SetMaterial(pointerMaterial_);
  behaviour.AttachTo(*parent);
  // Set after attaching, because the pose is local to the parent. The scale converts the position
  // from the model's units to those of the parent.
  pin->SetLocalPose(position * PointerPinBehaviour::UnitScaleOf(componentInstanceID), engine::FromAngles(rotation));
  pins_[index] = pin;
  return true;
}

void RemoteUserBehaviour::DeletePointerPin(int index) {
  // Cancelling the waiting request keeps a deleted pin from appearing later, when its part has
  // loaded. An index that is unknown changes nothing.
  waitingPins_.Cancel(std::to_string(index));
  const auto entry = pins_.extract(index);
  // The entry can outlive its pin, which may have gone with the part that it hung below.
  if (entry && entry.mapped()) Owner().World().Destroy(entry.mapped().Get());
}

// Clears the queue first, so that no waiting pin is placed any more. The loop ends because each
// deletion takes its entry out of the map.
void RemoteUserBehaviour::DeleteAllPins() {
  waitingPins_.Clear();
  while (!pins_.empty()) DeletePointerPin(pins_.begin()->first);
}

// What the local user does with this one ----------------------------------------------------------------------

void RemoteUserBehaviour::PromoteUserToHost() {
  NetworkClientMain* client = NetworkClientMain::Instance;
  // A refusal leaves everything as it was, grabs included. Otherwise the grabs are ended before
  // the change of host is requested, while the local user still has the role.
  if (!client || !client->CheckMayHandOver()) return;
  if (GrabManager::Instance) GrabManager::Instance->TerminateAllGrabs(true);
  client->ChangeHost(engine::NetworkID(&Owner()));
}

void RemoteUserBehaviour::SetUserCommentsPermissions(CommentsPermissions permissions) {
  NetworkClientMain* client = NetworkClientMain::Instance;
  if (client && client->IsPresenter()) client->ChangeUserCommentsPermissions(engine::NetworkID(&Owner()), permissions);
}

void RemoteUserBehaviour::TeleportToThisUser() {
  constexpr float kFadeOutSeconds = 0.2f, kFadeInSeconds = 0.5f;
  // This object moves with the other user's head, so its pose is the one for the local user's
  // head. Without navigation nothing happens.
  if (NavigationBehaviour* navigation = NavigationBehaviour::Instance)
    navigation->TeleportToPoint(PlayerPositioningType::HeadPosition, Owner().Position(), Owner().Rotation(),
                                kFadeOutSeconds, kFadeInSeconds);
}

}  // namespace brindlow
