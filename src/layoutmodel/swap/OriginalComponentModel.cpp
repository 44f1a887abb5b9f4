/*
 * Swaps the visible model of a component among its original and the loaded alternatives, and
 * carries pose, lock and group over to the one shown. An empty current_ means that the original is
 * shown, and most steps branch on it. A swap hides the old model, moves the box and group
 * membership, copies the pose, shows the new model and then sets up the constraint that keeps both
 * together. Lock and group changes are stored first and then applied to the alternatives, so one
 * that is loaded later gets the same state.
 */
#include "layoutmodel/swap/OriginalComponentModel.h"

#include <utility>

#include "engine/core/World.h"
#include "engine/scene/ParentConstraint.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/ILayoutEdits.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "model/ModelTriangleDefinitionTracker.h"
#include "model/tree/MeshNodeViewModel.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::SceneObject;
using ComponentType = LayoutComponent::ComponentType;

namespace {

// The object's active state, the flag and the count indicator must change together, so
// alternatives are shown and hidden through here.
void SetVisible(AlternativeComponentModel& alternative, bool isVisible) {
  alternative.Owner().SetActive(isVisible);
  alternative.IsCurrentlyVisible = isVisible;
  if (auto* tracker = alternative.ModelTriangleDefinitionTracker()) tracker->ChangeCountIndicatorState(isVisible);
}

// Of a component and its alternatives, only the one that is shown counts as a member of their group.
void SetShownInGroup(const SceneObject& object, bool isShown) {
  auto* member = object.Get<GroupedComponent>();
  if (!member) return;
  const bool hasIndicator = GroupingManager::Instance && GroupingManager::Instance->GroupingIndicatorsVisible();
  member->SetGroupedComponentVisibility(true);
  // Hiding turns the indicator off in any case; showing turns it on only while group indicators
  // are visible.
  if (!isShown || hasIndicator) member->SetGroupingIndicatorVisibility(isShown);
  member->SetGroupedComponentVisibility(isShown);
}

}  // namespace

void OriginalComponentModel::SetOriginalComponentModel(brindlow::ComponentInstance& component) {
  componentInstance_ = &component;
  component.SetOriginalComponentModelReference(this);
  // Without a mesh node this stays empty, and hiding the original then changes only its count
  // indicator.
  if (const MeshNodeViewModel* node = component.MeshNodeVM()) originalComponentRenderable_ = &node->Owner();
  if (const LayoutComponent* record = component.LinkedLayoutData()) componentState_ = record->Type;
  modelTriangleTracker_ = Owner().GetBelow<ModelTriangleDefinitionTracker>(engine::Reach::InactiveToo);
  if (auto* member = Owner().Get<GroupedComponent>()) {
    groupIndex_ = member->GroupedIndex();
    member->SetGroupedComponentVisibility(true);
  }
  LayoutState::Instance().LockChanged.Add(this, &OriginalComponentModel::OnLockChanged);
}

bool OriginalComponentModel::CheckAlternativeModelAlreadyLoaded(const CADFile& file, int& index,
                                                                int& instanceId) const {
  // The out parameter is the loop counter, so on a match it holds the position that
  // EnableExistingAlternativeModel takes. Entries that have become empty are skipped but not
  // erased, which keeps the positions of the others valid.
  for (index = 0; index < std::ssize(alternativeComponentModels_); ++index) {
    const AlternativeComponentModel* alternative = alternativeComponentModels_[index];
    if (!alternative || alternative->AlternativeModelCADFile()->Id != file.Id) continue;
    instanceId = alternative->ComponentInstanceID();
    return true;
  }
  index = -1;
  instanceId = 0;
  return false;
}

// Showing -----------------------------------------------------------------------------------------

void OriginalComponentModel::AlternativeComponentModelLoaded(AlternativeComponentModel& alternative, bool isHost,
                                                             bool visible) {
  alternativeComponentModels_.emplace_back(&alternative);
  // The alternative is not current yet, so it joins the group as a hidden member. Show makes it
  // the counted one afterwards.
  ApplyGroup(alternative);
  ApplyLock(alternative);
  if (visible)
    Show(alternative, isHost);
  else
    SetVisible(alternative, false);
}

void OriginalComponentModel::EnableExistingAlternativeModel(int index, bool isHost) {
  // An index of -1, as a search without a match gives, is ignored.
  if (index >= 0 && index < std::ssize(alternativeComponentModels_) && alternativeComponentModels_[index])
    Show(*alternativeComponentModels_[index], isHost);
}

void OriginalComponentModel::Show(AlternativeComponentModel& alternative, bool isHost) {
  // The order matters. Hiding needs the old current_ and first brings the original's pose up to
  // date; that pose is then copied, so the new model appears where the old one stood. The
  // constraint comes last because it is built from the new current_.
  HideShownModel();
  SwapCurrentAlternativeComponentModel(&alternative);
  CopyPoseTo(alternative);
  SetVisible(alternative, true);
  ChangeActiveParentConstraint(isHost);
}

void OriginalComponentModel::HideShownModel() {
  // If the original follows the shown alternative, it takes over the latest pose here, before that
  // alternative is hidden.
  FollowNow();
  if (current_)
    SetVisible(*current_, false);
  else
    SetOriginalVisible(false);
}

void OriginalComponentModel::SetOriginalVisible(bool isVisible) {
  // Only the mesh node's object is switched off, not the owner as such, which may still have to
  // follow or lead an alternative.
  if (originalComponentRenderable_) originalComponentRenderable_->SetActive(isVisible);
  if (modelTriangleTracker_) modelTriangleTracker_->ChangeCountIndicatorState(isVisible);
}

void OriginalComponentModel::ReturnToOriginalModel() {
  if (current_) {
    // Hiding also fetches the alternative's last pose, so it must come before the constraint is
    // removed.
    HideShownModel();
    RemoveConstraint();
    SwapCurrentAlternativeComponentModel(nullptr);
  }
  // Done even when nothing was swapped, so the original is visible after this call in either case.
  SetOriginalVisible(true);
}

ComponentInstance* OriginalComponentModel::ShownInstance() const {
  return current_ ? current_->ComponentInstance() : componentInstance_.Get();
}

ComponentInstance& OriginalComponentModel::ShownFor(brindlow::ComponentInstance& component) {
  const OriginalComponentModel* swaps = component.OriginalComponentModel();
  // Falls back to the component itself if it was never swapped or if the shown instance is gone.
  brindlow::ComponentInstance* shown = swaps ? swaps->ShownInstance() : nullptr;
  return shown ? *shown : component;
}

void OriginalComponentModel::SwapCurrentAlternativeComponentModel(AlternativeComponentModel* shown) {
  // Must run before current_ changes, as ShownInstance depends on it. Passing the current model
  // again skips this part and only refreshes the box and indicator, which SetLockedState and
  // SetGroupedState rely on.
  if (brindlow::ComponentInstance* before = ShownInstance(); before && shown != current_) {
    before->HideBoundingBox();
    SetShownInGroup(before->Owner(), false);
  }
  current_ = shown;
  brindlow::ComponentInstance* instance = ShownInstance();
  if (!instance) return;
  const ILayoutEdits* edits = ILayoutEdits::Instance;
  if (edits && edits->LockedComponentBoundsVisibile() && componentState_ == ComponentType::Locked)
    instance->ShowBoundingBox(edits->LockedComponentMaterial());
  else
    instance->HideBoundingBox();
  SetShownInGroup(instance->Owner(), true);
}

// Pose --------------------------------------------------------------------------------------------

void OriginalComponentModel::ChangeActiveParentConstraint(bool isHost) {
  if (!current_) return;
  // The constraint sits on the object that follows: the original when the alternative is host,
  // else the alternative.
  SceneObject& follower = isHost ? Owner() : current_->Owner();
  // Going from one following alternative to another needs a new constraint on the new follower.
  // While the original follows, the same one is kept and only its source changes.
  if (currentConstraint_ && &currentConstraint_->Owner() != &follower) RemoveConstraint();
  if (!currentConstraint_) currentConstraint_ = follower.Add<engine::ParentConstraint>();
  currentConstraint_->SetSource(isHost ? &current_->Owner() : &Owner());
}

void OriginalComponentModel::RemoveConstraint() {
  if (!currentConstraint_) return;
  currentConstraint_->SetSource(nullptr);
  // The member is emptied before the destruction, so no later call can use the old constraint.
  engine::World::Get().Destroy(std::exchange(currentConstraint_, nullptr).Get());
}

void OriginalComponentModel::FollowNow() {
  if (currentConstraint_) currentConstraint_->Apply();
}

void OriginalComponentModel::CopyPoseTo(const AlternativeComponentModel& alternative) const {
  alternative.Owner().SetPose(Owner().Position(), Owner().Rotation());
  alternative.Owner().SetLocalScale(Owner().LocalScale());
}

void OriginalComponentModel::RepositionAlternativeComponentModels() {
  // Hidden alternatives are included; the constraint links only the current one.
  for (const AlternativeComponentModel* alternative : alternativeComponentModels_)
    if (alternative) CopyPoseTo(*alternative);
}

// Lock and group ------------------------------------------------------------------------------------

void OriginalComponentModel::OnLockChanged(int instanceId, bool isLocked) {
  // The event also reports other instances, among them the alternatives with their own ids; those
  // are ignored.
  if (componentInstance_ && instanceId == componentInstance_->InstanceId())
    SetLockedState(isLocked ? ComponentType::Locked : ComponentType::Movable);
}

void OriginalComponentModel::SetLockedState(ComponentType state) {
  // Stored first, because ApplyLock and the refresh of the box below both read it.
  componentState_ = state;
  for (const AlternativeComponentModel* alternative : alternativeComponentModels_)
    if (alternative) ApplyLock(*alternative);
  SwapCurrentAlternativeComponentModel(current_);
}

void OriginalComponentModel::ApplyLock(const AlternativeComponentModel& alternative) const {
  ILayoutEdits* edits = ILayoutEdits::Instance;
  // Only Locked and Movable are passed on; another state leaves the alternative as it is.
  if (edits && componentState_ == ComponentType::Locked) edits->ComponentLock(alternative.ComponentInstanceID());
  if (edits && componentState_ == ComponentType::Movable) edits->ComponentUnlock(alternative.ComponentInstanceID());
}

void OriginalComponentModel::SetGroupedState(int groupIndex) {
  groupIndex_ = groupIndex;
  // While an alternative is shown, the original must not count as a member beside it.
  if (current_) SetShownInGroup(Owner(), false);
  for (const AlternativeComponentModel* alternative : alternativeComponentModels_)
    if (alternative) ApplyGroup(*alternative);
  SwapCurrentAlternativeComponentModel(current_);
}

void OriginalComponentModel::ApplyGroup(const AlternativeComponentModel& alternative) const {
  GroupingManager* groups = GroupingManager::Instance;
  if (!groups || !alternative.ComponentInstance()) return;
  // Index 0 is a valid group. A negative one means no group, and the alternative leaves the one it
  // is in.
  if (groupIndex_ >= 0) {
    groups->SetupGroupedComponent(groupIndex_, alternative.Owner(), alternative.ComponentInstance()->Bounds());
    SetShownInGroup(alternative.Owner(), &alternative == current_);
  } else if (GroupedComponent* member = alternative.GroupedComponent()) {
    groups->LeaveGroup(*member);
  }
}

// Removal -----------------------------------------------------------------------------------------

void OriginalComponentModel::DestroyAlterativeComponents() {
  // The original takes the last pose before the constraint goes. It is not made visible here;
  // ReturnToOriginalModel does that.
  FollowNow();
  RemoveConstraint();
  current_ = nullptr;
  // The list is emptied before the loop, so calls that come back to this object meanwhile find no
  // alternative that is about to go.
  for (const engine::Ref<AlternativeComponentModel>& alternative : std::exchange(alternativeComponentModels_, {})) {
    // The layout drops the instance by its id before the object itself is destroyed.
    if (alternative && ILayoutEdits::Instance)
      ILayoutEdits::Instance->ComponentRemove(alternative->ComponentInstanceID(), true);
    if (alternative) engine::World::Get().Destroy(&alternative->Owner());
  }
}

void OriginalComponentModel::OnDestroy() {
  // Listeners are told first, while the alternatives and the current one can still be read.
  Removed(this);
  DestroyAlterativeComponents();
}

}  // namespace brindlow
