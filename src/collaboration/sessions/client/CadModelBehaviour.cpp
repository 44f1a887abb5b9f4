/*
 * Keeps the shared model the same for everyone in a session. LoadModel starts the loading and
 * clears isModelReady_. Once everything is loaded, OnUpdate puts the model at its target and then
 * either sends its pose or follows the received one. The target in pose_ and scale_ is what both
 * sides share: SetTransform fills it from the network, SendPose from the model itself. Selecting a
 * part goes out through the network object, while the Component methods pass part changes on to
 * the application.
 */
#include "collaboration/sessions/client/CadModelBehaviour.h"

#include "collaboration/channels/Channel.h"
#include "collaboration/sessions/avatars/RemoteUserBehaviour.h"
#include "collaboration/sessions/client/ArePlausible.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "engine/core/Log.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "protocol/CADModelNetworkBehaviour.h"
#include "protocol/NetworkedActionManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Diagnostics.h"
#include "viewer/CADModelViewModel.h"
#include "viewer/ModelMoves.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

using engine::Guid;
using engine::SceneObject;
using engine::Vec3;

namespace {

// An empty text is the empty id.
std::optional<Guid> ParseId(const std::string& text) {
  // An empty optional means unreadable text, so the caller can tell "no model", which is Guid(),
  // from a broken id.
  return text.empty() ? Guid() : Guid::Parse(text);
}

}  // namespace

void CadModelBehaviour::OnWake() {
  modelNetworkBehaviour_ = Owner().Get<CADModelNetworkBehaviour>();
  NetworkClientMain::Instance->IsHostingChanged.Add(this, &CadModelBehaviour::HostingChanged);
  // The state can come before the action manager is there, hence the test.
  modelNetworkBehaviour_->StateReceived.Add(this, [] {
    if (const NetworkedActionManager* channels = NetworkClientMain::Instance->ActionManager())
      for (Channel* channel : channels->Owner().GetAllBelow<Channel>()) channel->ExpectStateSoon();
  });
}

void CadModelBehaviour::Initialise(CADModelViewModel& modelView) {
  modelView_ = &modelView;
}

// Loading -------------------------------------------------------------------------------------------------

void CadModelBehaviour::LoadModel(ExperienceType expType, const std::vector<std::string>& additionalExperienceIds,
                                  const std::string& modelID, const std::string& expId, bool useLayoutHeightOffset) {
  // All this is checked before anything changes, so an unreadable announcement leaves the present
  // model and experience alone. An enum can hold a number outside its enumerators, hence the range
  // test.
  const std::optional<Guid> model = ParseId(modelID), experience = ParseId(expId);
  if (!model || !experience || expType < ExperienceType::None || expType > ExperienceType::DesignReview)
    return engine::Log::Error("The session names a model or experience that can't be read.");
  std::vector<Guid> additive;
  // An unreadable additional id is left out and the others still load.
  for (const std::string& text : additionalExperienceIds)
    if (const std::optional<Guid> id = Guid::Parse(text)) additive.push_back(*id);

  MultiUserManager& session = *MultiUserManager::Instance;
  // Holds OnUpdate back until loading has finished, so that no pose is sent or followed meanwhile.
  ApplicationManager::Instance().SetIsEverythingLoaded(false);
  // Without a model id the present model stays, with its target and its pins, and just the
  // experience changes.
  if (!modelID.empty()) {
    isModelReady_ = false;
    // Drops the old model's target, or JumpToTarget would put the new model there.
    SetTarget({.size = 1});
    for (RemoteUserBehaviour* user : NetworkClientMain::Instance->Owner().GetAllBelow<RemoteUserBehaviour>())
      user->DeleteAllPins();  // also those that still wait for a part of the model before
    session.LoadModel(*model, std::move(additive));
  }
  // Clearing comes before the state is requested below, so that it can't wipe what the answer
  // brings.
  if (NetworkedActionManager* channels = NetworkClientMain::Instance->ActionManager()) channels->ClearStates();
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->ForceClearAllRulers();
  session.LoadExperience(expType, *experience, useLayoutHeightOffset);
  // A layout requests the state itself. Without a model there is one too: the presenter may be lost before the next
  // announcement, and somebody else go on with the model that is there.
  NetworkClientMain::Instance->RequestState(!MultiUserManager::IsLayoutType(expType));
}

// The pose ------------------------------------------------------------------------------------------------

void CadModelBehaviour::OnUpdate() {
  const NetworkClientMain* client = NetworkClientMain::Instance;
  // Nothing in this class enables it again after the connection is lost.
  if (!client || !client->IsConnected()) return SetEnabled(false);
  // Loading measures a model, and puts a layout on the floor, with the holder at the origin.
  if (!ApplicationManager::Instance().IsEverythingLoaded()) return;
  // The exchange returns the old value, so this block runs once after each model load, in the
  // first update that finds everything loaded. A model that is just being placed is spared the
  // jump, which would undo the placing.
  if (!std::exchange(isModelReady_, true)) {
    throttle_.Reset();
    if (!modelView_->IsBeingPlaced()) JumpToTarget();
  }
  // Sending takes both the hosting role and ownership of the network object. A client that has
  // just one of them follows.
  if (!client->IsHosting() || !modelNetworkBehaviour_->IsOwner())
    Follow();
  else if (throttle_.IsDue())
    SendPose();
}

// Handing over the presenter's role stops the model and sends its final pose.
void CadModelBehaviour::HostingChanged(bool isHosting) {
  throttle_.Reset();
  if (isHosting || !isModelReady_) return;
  // The animations stop before the pose is read, so that the pose sent is the one in which the
  // model stays.
  modelView_->StopAnimations();
  if (modelNetworkBehaviour_->IsOwner()) SendPose();
}

void CadModelBehaviour::SendPose() {
  const SceneObject& holder = modelView_->Owner();
  // One number stands for all three axes, so the holder must be scaled evenly: (2, 2, 2) goes out
  // as 2, and SetTarget spreads it again.
  const PoseThrottle::Pose pose{holder.LocalPosition(), holder.LocalAngles(), holder.LocalScale().x};
  if (!throttle_.Accept(pose)) return;
  VerboseDebug::Log("[CadModel] Sending transform ({})", LogText(pose.position));
  // The sender's own target keeps up with what it sent. If it loses the role, Follow then finds
  // the model in place instead of pulling it back to an old target.
  SetTarget(pose);
  modelNetworkBehaviour_->SetTransformServerRpc(pose.position, pose.angles, pose.size);
}

void CadModelBehaviour::SetTransform(Vec3 position, Vec3 rotation, float scale) {
  // A NaN fails ArePlausible, as it is not less than the limit. A negative scale would mirror the
  // model and make the tolerance in IsAtTarget negative, so that the model could never arrive.
  if (NetworkClientMain::Instance->IsPresenter() || !ArePlausible(position, rotation, Vec3(scale)) || scale <= 0)
    return;
  VerboseDebug::Log("[CadModelBehaviour] SetTransform  position={}", LogText(position));
  SetTarget({position, rotation, scale});
}

void CadModelBehaviour::RefreshTransform() {
  modelNetworkBehaviour_->RefreshTransform();
}

void CadModelBehaviour::SetTarget(const PoseThrottle::Pose& pose) {
  pose_.SetTarget(pose.position, pose.angles);
  scale_ = Vec3(pose.size);
}

// Does nothing once the model has arrived, because each move updates all its parts.
void CadModelBehaviour::Follow() {
  if (IsAtTarget()) return;
  SceneObject& holder = modelView_->Owner();
  pose_.Step(holder);
  // Uses the smoothing time of EasedPose, so that size and place settle together.
  holder.SetLocalScale(engine::SmoothDamp(holder.LocalScale(), scale_, scaleVelocity_, EasedPose::kSmoothSeconds,
                                          engine::Clock::Step()));
  // The last step lands on the exact values and refreshes the navigation mesh once. Later updates
  // then return at the top until a new target comes.
  if (IsAtTarget()) JumpToTarget();
}

// The tolerances allow for float rounding far from the origin, where the smoothing would never quite arrive.
bool CadModelBehaviour::IsAtTarget() const {
  constexpr float kScaleTolerance = 1e-4f;  // relative
  const SceneObject& holder = modelView_->Owner();
  // For a target scale of 2 the scales may differ by 0.0002.
  return pose_.HasArrived(holder) && glm::distance(holder.LocalScale(), scale_) <= kScaleTolerance * scale_.x;
}

void CadModelBehaviour::JumpToTarget() {
  pose_.Jump(modelView_->Owner());
  modelView_->Owner().SetLocalScale(scale_);
  // A leftover velocity would carry over into the next smoothing and push the model off its path.
  scaleVelocity_ = Vec3(0);
  RefreshNavigationMesh();
}

// Parts ---------------------------------------------------------------------------------------------------

std::string CadModelBehaviour::SelectedComponent() const {
  return modelNetworkBehaviour_->SelectedComponent();
}

// This just asks the server. The application is told of a selection in ComponentSelected.
void CadModelBehaviour::SelectComponent(const std::string& instanceName) {
  modelNetworkBehaviour_->ComponentSelectServerRpc(instanceName);
}

void CadModelBehaviour::ComponentSelected(const std::string& instanceName) {
  ApplicationManager::Instance().ComponentSelected(instanceName);
}

void CadModelBehaviour::ComponentHidden(const std::string& instanceName) {
  ApplicationManager::Instance().ComponentHidden(instanceName);
}

void CadModelBehaviour::ComponentShown(const std::string& instanceName) {
  ApplicationManager::Instance().ComponentShown(instanceName);
}

void CadModelBehaviour::ComponentAllShown() {
  ApplicationManager::Instance().ComponentAllShown();
}

}  // namespace brindlow
