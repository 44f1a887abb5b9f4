/*
 * Places one ghost on its parent's path for the current step, draws it, links it to a tool
 * activator and takes it off again. Initialise comes first, then ShowAsNew or ShowFromData, which
 * both end in JoinPath. The ghost doesn't store its place on the path: GhostIndex searches the
 * parent's list each time, and the name, the trail and the choice of target depend on the result.
 */
#include "guides/objects/GuidesGhost.h"

#include "engine/core/Layers.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "guides/model/DifficultyManager.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/ToolActivator.h"
#include "guides/objects/Toolbox.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "ui/ghosts/GhostVisuals.h"

namespace brindlow {

using engine::Vec3;

void GuidesGhost::Initialise(GhostParent& parent) {
  InitialiseAs(GuideObjectType::Ghost, Owner());
  parent_ = &parent;
  name_ = parent.Name();
  // Measured before the visuals are added, so that nothing they draw can enlarge the box.
  const engine::Bounds bounds = Bounds();
  visuals_ = Owner().Add<GhostVisuals>();
  visuals_->Initialise(*parent.ActiveTransform(), Owner(), true);
  compInstance_ = ComponentInstance::EnsureComponentInstance(Owner(), Owner());
  compInstance_->SetBoundingBox(bounds);
  GuideObjectEvents::OnGhostGrabStateChanged.Add(this, &GuidesGhost::GrabStateChanged);
  SetActiveState(false);
}

void GuidesGhost::OnDestroy() {
  // An inactive ghost has already been announced as hidden by SetActiveState, so this covers one
  // that is destroyed while it is shown.
  if (isCurrentlyActive_) GuideObjectEvents::GhostHidden(*this);
  if (parent_) parent_->RemoveFromGhostsThisStep(*this);
  GuidesObject::OnDestroy();
}

void GuidesGhost::Delete() {
  // Replaces the base class's deletion, which works on an object's own record. The parent removes
  // the ghost, and one that has left the path is ignored.
  if (parent_ && isCurrentlyActive_) parent_->DeleteGhost(*this);
}

// Joining the path ------------------------------------------------------------------------------------

void GuidesGhost::ShowAsNew() {
  TakeInitialPose();
  ghostType_ = brindlow::GhostType::Normal;
  isRequired_ = true;
  JoinPath();
}

void GuidesGhost::TakeInitialPose() {
  // Parts of an assembly start where they belong when assembled, and a component in CAD position
  // starts at its saved CAD pose. Other components have no such place and start in front of the
  // user.
  if (!parent_->IsComponent()) {
    const engine::Pose pose =
        parent_->IsGroup() ? parent_->AsGroup()->AssembledPose() : parent_->AsAssemblyNode()->AssembledPose();
    Owner().SetPose(pose.position, pose.rotation);
  } else if (parent_->AsComponent()->LoadedInCADPosition()) {
    Owner().SetPosition(DataManager().GetCADPosition(*parent_));
    Owner().SetAngles(DataManager().GetCADRotation(*parent_));
  } else {
    // A parent with a diagonal of 0.3 has a viewing distance of 0.3 / 1.5 + 0.5 = 0.7, which is
    // raised to 1.
    PlaceInFrontOfUser(std::max(1.0f, ViewingDistance(parent_->Bounds())), 0.1f);
  }
}

void GuidesGhost::ShowFromData(Vec3 position, Vec3 angles, bool required, brindlow::GhostType type,
                               const std::string& snapText, bool hasLinkedActivator, engine::Guid linkedActivatorId) {
  Owner().SetPosition(position);
  Owner().SetAngles(angles);
  snapCommentText_ = snapText;
  ghostType_ = type;
  isRequired_ = required;
  if (hasLinkedActivator) pairedActivator_ = DataManager().GetToolActivatorById(linkedActivatorId);
  // Looks at the result and not at the flag, because the record can name an activator that the
  // lookup doesn't find.
  if (pairedActivator_)
    pairedActivator_->LinkAutomover(*this);
  else
    missingActivatorId_ = linkedActivatorId;
  JoinPath();
}

void GuidesGhost::JoinPath() {
  // Has to come first: GhostIndex gives -1 until the ghost is in the list, and the target test,
  // the name and the trail below use it.
  parent_->AddToGhostsThisStep(*this);
  // The first ghost becomes the target in any case. With ghosts 0, 1 and 2 joining in turn, 1 and
  // 2 leave the target alone unless there is none.
  if (GhostIndex() == 0 || !parent_->TargetGhost()) parent_->SetTargetGhost(this);
  parent_->SetAsAutoMover(ghostType_ != brindlow::GhostType::Normal);
  if (isRequired_) GuidesManager::Instance->ProgressTracker().AddToGhostsThisStep(*this);
  SetActiveState(true);
}

engine::Guid GuidesGhost::LinkedActivatorId() const {
  return pairedActivator_ ? pairedActivator_->Id() : missingActivatorId_;
}

int GuidesGhost::GhostIndex() const {
  if (!parent_) return -1;
  const auto& path = parent_->GhostsThisStep();
  const auto found = std::ranges::find_if(path, [this](const auto& ghost) { return ghost.Get() == this; });
  return found == path.end() ? -1 : static_cast<int>(found - path.begin());
}

bool GuidesGhost::IsLastGhost() const {
  return parent_ && std::ssize(parent_->GhostsThisStep()) == GhostIndex() + 1;
}

void GuidesGhost::SetType(brindlow::GhostType type, bool deleteActivator) {
  // Empty for a type that works without an activator. In that case the old activator is deleted
  // only if the caller asks for it, but the link to it is dropped either way.
  const auto activatorType = ActivatorOf(type);
  // The activator of another tool would stay behind as a required action that moves nothing.
  if (ToolActivator* old = std::exchange(pairedActivator_, nullptr); old && (deleteActivator || activatorType))
    old->Delete();
  ghostType_ = type;
  // Otherwise LinkedActivatorId would go on giving the id that belonged to the former type.
  missingActivatorId_ = {};
  if (activatorType) pairedActivator_ = Toolbox::Instance->CreateNewToolActivator(*activatorType);
  if (pairedActivator_) {
    pairedActivator_->PlaceInFrontOfUser(1);
    pairedActivator_->LinkAutomover(*this);
  }
  GuideObjectEvents::Changed(*parent_);
}

// Its look --------------------------------------------------------------------------------------------

bool GuidesGhost::AreDrawn() {
  return IsAuthorMode() || DifficultyManager::Instance->Difficulty() < GuideDifficulty::Level3;
}

void GuidesGhost::SetActiveState(bool active) {
  // The number is the index at this moment, so the second ghost of a parent called Bolt becomes
  // "Bolt GHOST 1".
  if (parent_) Owner().SetName(fmt::format("{} GHOST {}", parent_->Owner().Name(), GhostIndex()));
  SetRenderersEnabledState(active && AreDrawn());
  SetVisualsActive(active);
  const bool wasActive = std::exchange(isCurrentlyActive_, active);
  if (active) return GuideObjectEvents::GhostShown(*this);
  // Raised while the ghost is still in its parent's list, so listeners can still ask for its
  // index. The removal below comes last for that reason.
  if (wasActive) GuideObjectEvents::GhostHidden(*this);
  pairedActivator_ = nullptr;
  if (parent_) parent_->RemoveFromGhostsThisStep(*this);
}

void GuidesGhost::SetRenderersEnabledState(bool enabled) {
  for (auto* renderer : Owner().GetAllBelow<engine::MeshRenderer>(engine::Reach::InactiveToo)) {
    // Leaves renderers on other layers as they are; only the copied model is switched here.
    if (renderer->Owner().Layer() != engine::kCadModelLayer) continue;
    renderer->SetEnabled(enabled);
    if (auto* collider = renderer->Owner().Get<engine::MeshCollider>()) collider->SetEnabled(enabled && IsAuthorMode());
  }
}

void GuidesGhost::SetVisualsActive(bool active) {
  if (!visuals_) return;
  if (!active || !parent_ || !AreDrawn()) return visuals_->DisableVisuals();
  const int index = GhostIndex();
  // The trail of ghost 0 starts at the parent itself, and that of ghost 2 at ghost 1.
  const GuidesObject* before = parent_;
  if (index > 0) before = parent_->GhostsThisStep()[index - 1];
  visuals_->EnableVisuals(*before->ActiveTransform(), Owner());
}

void GuidesGhost::GrabStateChanged(bool isGrabbed, GuidesGhost* grabbed) {
  if (grabbed != this || !parent_) return;
  // Moving one ghost also moves the start of the next one's trail, so the visuals of the whole
  // path go off during the grab and are set up from the new poses on release.
  for (const auto& ghost : parent_->GhostsThisStep()) ghost->SetVisualsActive(!isGrabbed);
}

}  // namespace brindlow
