/*
 * Copies the component or group under the pointer on the trigger and pastes it on the grip, with a
 * box showing where it will land. Copy stores each member's offset from the common centre, with
 * the world scale divided out, so a set can be pasted after the layout has been rescaled. Paste
 * then loads the members one after another, places each around the chosen centre and puts them in
 * a new group if they came from one. The copied set outlasts the mode being switched off.
 */
#include "layout/editing/arrange/CopyPasteManager.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/panels/AddComponentPanel.h"
#include "layout/editing/poses/PoseController.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "manipulation/DropToSurface.h"
#include "manipulation/Pointer.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(CopyPasteManager, FIELD(pastePlacementIndicator_).Required())

namespace {

constexpr float kBoxMargin = 0.001f;  // between a component's box and its model
// Multiplied by the world scale, and measured to the near side of the copied set, not to its
// centre.
constexpr float kDistanceInTheAir = 2;

BaseComponentManager& Registry() {
  return *BaseComponentManager::Instance;
}

bool IsAddPanelShowing() {
  return AddComponentPanel::Instance && AddComponentPanel::Instance->IsShowing();
}

}  // namespace

void CopyPasteManager::OnStart() {
  Instance = this;
  LayoutBehaviour::Instance->SetTool(InteractionMode::CopyPaste, this);
}

void CopyPasteManager::SetCopyPasteState(bool isActive) {
  // Repeated calls with the same state must not attach the handlers twice.
  if (std::exchange(isActive_, isActive) == isActive) return;
  GestureHandler* hand = Pointer::Hand();
  if (isActive) {
    hand->TriggerPressed.Add(this, &CopyPasteManager::PointerTriggerHandler);
    hand->GripPressed.Add(this, &CopyPasteManager::GripPressedHandler);
    return;
  }
  // The hand may be missing when the mode ends, but it has to exist when the mode starts.
  if (hand) hand->TriggerPressed.RemoveAll(this);
  if (hand) hand->GripPressed.RemoveAll(this);
  shownGroup_.Show(-1);
  if (pastePlacementIndicator_) pastePlacementIndicator_->SetActive(false);
}

void CopyPasteManager::OnUpdate() {
  if (!isActive_) return;
  shownGroup_.Show(ComponentPicker::UnderRay(Pointer::Ray()).GroupIndex);
  // The box is hidden during a paste, when the grip is ignored as well.
  pastePlacementIndicator_->SetActive(!IsPasting() && !copied_.components.empty());
  if (pastePlacementIndicator_->IsActive()) pastePlacementIndicator_->SetPosition(PasteCentre());
}

// Copying ---------------------------------------------------------------------------------------------

void CopyPasteManager::PointerTriggerHandler() {
  const PickedComponent picked = ComponentPicker::UnderRay(Pointer::Ray());
  if (!picked.IsComponent() || picked.Focused->Layer() != engine::kCadModelLayer) return;
  // A split-off part has no model file of its own: copy its component.
  for (const SceneObject* object = &picked.Instance->Owner(); object; object = object->Parent())
    if (auto* component = object->Get<ComponentInstance>(); component && component->CADFile()) return Copy(*component);
}

void CopyPasteManager::Copy(ComponentInstance& componentToCopy) {
  const PickedComponent picked = ComponentPicker::At(&componentToCopy.Owner());
  // Picking at the component itself yields the members of its group, so pointing at one member
  // copies them all.
  std::vector<ComponentInstance*> members = picked.Members();
  for (ComponentInstance*& member : members) member = &member->Original();
  const engine::Bounds bounds = GroupingManager::CalculateCollectiveBounds(members);
  const float scale = Registry().WorldScale();

  // Replaces the earlier set. With a world scale of 0.1, a member 0.2 from the centre is stored
  // with an offset of 2.
  copied_ = {.extents = bounds.Extents() / scale, .isGroup = picked.GroupIndex >= 0};
  for (const ComponentInstance* member : members) {
    CopiedComponentStruct copy{member->CADFile(), (member->Owner().Position() - bounds.Centre()) / scale,
                               member->Owner().Rotation()};
    if (const auto* figure = dynamic_cast<const LayoutComponentPoseable*>(member->LinkedLayoutData())) {
      // A figure is loaded again by its model's name instead of its own file. A pose that can't be
      // parsed becomes 0, which is still applied when pasting; other components have no pose
      // index.
      copy.cadFile = PoseableModelManager::Instance->GetPoseableModelByName(figure->Name);
      copy.poseIndex = engine::ParseInt(figure->Pose).value_or(0);
    }
    // A member without a file is left out, though the extents still include it. If none is left,
    // the grip does nothing.
    if (copy.cadFile) copied_.components.push_back(std::move(copy));
  }
  UpdateBoundsScale();
}

void CopyPasteManager::UpdateBoundsScale() {
  // Extents are half sizes, hence the doubling: 0.5 at a world scale of 0.1 gives a side of 0.1.
  // OnUpdate only moves the box, so this has to run again whenever the extents or the world scale
  // change.
  pastePlacementIndicator_->SetLocalScale(copied_.extents * (2 * Registry().WorldScale()));
}

// Pasting ---------------------------------------------------------------------------------------------

// On top of what the ray hits; otherwise in the air along the ray, but not below the floor.
Vec3 CopyPasteManager::PasteCentre() const {
  const GazeRayHandler& ray = *Pointer::Ray();
  const float scale = Registry().WorldScale();
  if (ray.IsOnHologram() && !ray.IsOnUI()) {
    Vec3 spot = ray.Position();
    const Vec3 back = ray.Origin() - spot;
    const float depth = DropToSurface::GroundLevel() - spot.y;
    // Slides a spot below ground level back along the ray until it is level with the ground. With
    // the origin at 1.6, the spot at -0.4 and the ground at 0, back.y is 2 and depth is 0.4, so it
    // moves a fifth of the way, to height 0. The second test holds only if the ray starts above
    // the ground.
    if (DropToSurface::IsBelowTableTop(spot) && back.y > depth) spot += back * (depth / back.y);
    // Lifts the centre by half the height less the margin, so that the model rests on the surface
    // and not its slightly larger box.
    return spot + engine::kUp * ((copied_.extents.y - kBoxMargin) * scale);
  }
  Vec3 centre = ray.Origin() + ray.GazeDirection() * ((kDistanceInTheAir + glm::length(copied_.extents)) * scale);
  // Raises the centre until the underside of the box is no lower than the floor.
  centre.y = std::max(centre.y, Registry().FloorLevel() + copied_.extents.y * scale);
  return centre;
}

void CopyPasteManager::GripPressedHandler() {
  if (IsPasting() || copied_.components.empty()) return;
  // The centre is fixed in the layout's frame at the press, and the set is passed by value, so
  // moving the layout or copying something else during the loads doesn't disturb the paste.
  pasting_ = StartRoutine(Paste(copied_, Registry().Owner().ToLocal(PasteCentre())));
}

// `centre` is in the layout's frame. A component that fails to load is left out.
engine::Routine CopyPasteManager::Paste(CopiedSet set, Vec3 centre) {
  struct Progress {
    bool isLoading = false;
    std::optional<int> groupIndex;
  };
  const auto progress = std::make_shared<Progress>();  // a load may end after this routine
  const bool wasPanelShowing = IsAddPanelShowing();
  for (const CopiedComponentStruct& copied : set.components) {
    progress->isLoading = true;
    // Captures copies and no `this`, so a load that finishes late can still place its component.
    const auto onLoaded = [progress, copied, centre, isGroup = set.isGroup](SceneObject* model) {
      // Cleared before the checks, because the routine would otherwise wait forever after a failed
      // load.
      progress->isLoading = false;
      auto* pasted = model ? model->Get<ComponentInstance>() : nullptr;
      if (!pasted) return;
      Place(*pasted, copied, centre);
      if (!isGroup) return;
      // Taken at the first member that loads, so a set that fails entirely uses up no group index.
      if (!progress->groupIndex) progress->groupIndex = GroupingManager::Instance->GetNextGroupIndex();
      JoinGroup(*pasted, *progress->groupIndex);
    };
    LayoutBehaviour::Instance->LoadCopiedComponent(copied.cadFile, nullptr, false, onLoaded);
    // Waits at least one frame per component, even if the load has already finished.
    do co_await engine::NextFrame();
    while (progress->isLoading);
  }
  // Minimises the panel only if it appeared during the paste; one that the user had open stays.
  if (!wasPanelShowing && IsAddPanelShowing()) AddComponentPanel::Instance->MinimisePanel();
}

void CopyPasteManager::Place(ComponentInstance& pasted, const CopiedComponentStruct& copied, Vec3 centre) {
  pasted.Owner().SetPose(Registry().Owner().ToWorld(centre + copied.position), copied.rotation);
  // These calls need the final pose, so SetPose has to come first; otherwise the starting position
  // would be the one from loading.
  pasted.UpdateTransform();
  pasted.UpdateStartingPositionAndRotation();
  SceneUpdates::MeshesMoved(pasted.Owner());
  if (auto* poses = copied.poseIndex ? pasted.Owner().GetBelow<PoseController>() : nullptr)
    poses->ChangePose(*copied.poseIndex);
}

void CopyPasteManager::JoinGroup(const ComponentInstance& pasted, int index) {
  GroupingManager& groups = *GroupingManager::Instance;
  groups.SetupGroupedComponent(index, pasted.Owner(), pasted.Bounds());
  // The group is set up here first, and then its index and colour are passed to the listener, if
  // there is one.
  if (ILayoutActionListener* listener = ApplicationManager::Instance().LayoutActionListener())
    listener->GroupComponent(pasted.InstanceId(), index, groups.GroupColour(index));
}

}  // namespace brindlow
