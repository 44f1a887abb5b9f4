// How the box is built around its objects, sized, and dropped again.
#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/render/LineRenderer.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "manipulation/box/BoxSizes.h"
#include "manipulation/box/ManipulationHandler.h"
#include "manipulation/ManipulationActions.h"
#include "manipulation/sectioning/SectionBoxUpdater.h"
#include "manipulation/sectioning/SectioningManager.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;
using engine::Vec3;

namespace {

// Upper limit on the wait in FrameWholeModel. At 90 frames a second it lasts 10 seconds, after
// which the build ends without a box.
constexpr int kFramesToWaitForModel = 900;
// In metres. Resize converts it to the frame's units and adds it to the half size, so the handles
// on both sides of the box move outwards by it.
constexpr float kSectionHandleGap = 0.0025f;
constexpr float kEdgeWidth = 0.005f;  // metres, with the scene at full scale
constexpr float kSingleObjectHeadroom = 0.002f;

// Entries of a pose message.
enum PoseEntry : size_t { kRootPosition, kRootAngles, kSize, kLocalPosition, kLocalAngles, kEntryCount };

// Puts each handle at its entry of `places`, in multiples of the extents.
void Place(const ManipulationHandler::Objects& handles, std::initializer_list<Vec3> places, Vec3 extents, Vec3 scale) {
  // The shorter of the two lists sets the count, so surplus handles keep their pose. With extents
  // (2, 1, 1), the place (-1, 0, 0) becomes (-2, 0, 0).
  for (size_t i = 0; i < std::min(handles.size(), places.size()); ++i) {
    handles[i]->SetLocalPosition(places.begin()[i] * extents);
    handles[i]->SetLocalScale(scale);
  }
}

// The root node of the model file. The container may have a view model too, but that one has no centre.
const MeshNodeViewModel* TopNodeIn(const SceneObject& container) {
  // The search starts at the children to pass over the container itself. Null means that no child
  // has a node yet, which FrameWholeModel takes as a reason to wait.
  for (const SceneObject* child : container.Children())
    if (const auto* node = child->GetBelow<MeshNodeViewModel>()) return node;
  return nullptr;
}

// Places the frame around the node as it was loaded. Gives the node's size in the frame's units.
Vec3 FitFrameTo(SceneObject& frame, const MeshNodeViewModel& node) {
  // The ratio of world scales converts the size: 2 units at node scale 0.5 are 4 units in a frame
  // of scale 0.25. Reading x alone presumes uniform scales.
  frame.SetPose(node.Owner().ToWorld(node.CentreR()), node.Owner().Rotation());
  return node.RendererBounds().Size() * (node.Owner().WorldScale().x / frame.WorldScale().x);
}

// Does nothing for a part without scenery. The two loops stay apart so that every instance has
// reached its final pose before the first one is measured.
void UpdateManipulatableBounds(const ComponentInstance& part) {
  const SceneryAssembly* scenery = part.Scenery();
  if (!scenery) return;
  const auto instances = scenery->Owner().GetAllBelow<ComponentInstance>();
  for (ComponentInstance* instance : instances) instance->EndTransformAnimation();
  for (ComponentInstance* instance : instances) instance->RecalculateBounds();
}

// Instance id 0 marks the root model. Without a registry the answer is false, and the part is then
// measured by its own bounds.
bool IsUndividedRootModel(const ComponentInstance& component) {
  const BaseComponentManager* registry = BaseComponentManager::Instance;
  return component.InstanceId() == 0 && registry && !registry->HasRootModelDisassemblyOccurred();
}

std::vector<ComponentInstance*> SplitParts() {
  const BaseComponentManager* registry = BaseComponentManager::Instance;
  return registry ? registry->GetBaseDisassembledSceneryInstances() : std::vector<ComponentInstance*>();
}

}  // namespace

// Building ----------------------------------------------------------------------------------------

void ManipulationHandler::EncapsulateModel(BoxRequest request) {
  // One build runs at a time. A request that comes during a build goes into a single slot, which
  // FinishBuild empties, so a later request or drop replaces an earlier one.
  if (!processingEncapsulate_) {
    StartRoutine(MonitorEncapsulateModel(std::move(request)));
    return;
  }
  Log::Warning("Delaying Encapsulate");
  delayedProcessAction_ = [this, request] { EncapsulateModel(request); };
}

// The request is taken by value because the routine outlives the call that started it and still
// reads the request after its waits.
engine::Routine ManipulationHandler::MonitorEncapsulateModel(BoxRequest request) {
  // The old box has to go before the fields below are overwritten: ClearHandlerVariables needs the
  // previous object list to give those objects their parents back.
  HandleManipulationEnded();
  ClearHandlerVariables();
  processingEncapsulate_ = true;
  dropToFloorAvailable_ = request.dropToFloorAvailable;
  // Decided before the null entries are erased. A list holding nothing but a null would otherwise
  // turn into a request for the whole model; as it is, it gives no bounds and no box.
  const bool isWholeModel = request.manipulatables.empty();
  std::erase(request.manipulatables, static_cast<ComponentInstance*>(nullptr));
  currentManipulatables_ = request.manipulatables;
  isSceneryAssy_ = currentManipulatables_.size() == 1 && currentManipulatables_[0]->Scenery();
  for (const auto& handle : manipulationHandles_) handle->SetControlLevel(!request.clientRepresentation);
  OnConstraintChange(request.constraints);

  std::optional<Vec3> bounds;
  if (isWholeModel)
    bounds = co_await FrameWholeModel();
  else if (isSceneryAssy_)
    bounds = FrameSceneryPart(*currentManipulatables_[0], request);
  else if (!currentManipulatables_.empty())
    bounds = FrameComponents(request);

  // No bounds means there is nothing to enclose. The frame is tested again further down because it
  // may be destroyed during the one-frame wait.
  if (bounds) {
    if (request.recalculateSize) Resize(*bounds);
    co_await engine::NextFrame();  // so that the pose message follows the one that names the box
  }
  if (bounds && frame_) ShowBox(request);
  // Has to be reached on every path. If it were skipped, processingEncapsulate_ would stay set and
  // each later request would be put off for good.
  FinishBuild();
}

// As a child of the root, the frame moves with whatever is boxed. ClearHandlerVariables destroys
// it, so each build makes a new one.
void ManipulationHandler::HangFrameBelow(SceneObject& root) {
  manipulationBoxRoot_ = &root;
  frame_ = engine::World::Get().Create("ManipulationBoxFrame", &root);
}

// Each of these three puts the frame below the box root, and gives the size to enclose in the frame's units.
engine::Task<std::optional<Vec3>> ManipulationHandler::FrameWholeModel() {
  // Looks before it waits, so a loaded model costs no frame. A delayed action or a lost holder
  // ends the wait early, and the newer request gets its turn.
  for (int i = 0; i < kFramesToWaitForModel && modelHolder_ && !delayedProcessAction_; ++i) {
    if (const auto* node = TopNodeIn(*modelHolder_)) {
      HangFrameBelow(*modelHolder_);
      co_return FitFrameTo(*frame_, *node);
    }
    co_await engine::NextFrame();
  }
  co_return std::nullopt;
}

Vec3 ManipulationHandler::FrameSceneryPart(ComponentInstance& part, const BoxRequest& request) {
  // Animations end and bounds are renewed before anything is read. The id is assigned here too,
  // since the tests for the root model below depend on it.
  UpdateManipulatableBounds(part);
  part.AssignInstanceId();
  HangFrameBelow(part.Owner());
  const std::vector<Vec3>& pose = request.transformData;
  // The presenter's size is used when the message reaches at least that entry. The frame's local
  // pose is applied just for a message with all five entries; a shorter one leaves the frame as
  // created.
  if (request.clientRepresentation && pose.size() > kSize) {
    if (pose.size() == kEntryCount) frame_->SetLocalPose(pose[kLocalPosition], engine::FromAngles(pose[kLocalAngles]));
    return pose[kSize];
  }

  // Keeps the poses of the split parts as a baseline, against which HasRootManipulationBoxChanged
  // later compares.
  if (part.InstanceId() == 0) RecordCurrentDesignReviewDisassembledComponents();
  // An undivided root model is measured by its top node, other scenery by the part's own bounds.
  // The flag remembers which way was taken, for HasBoundsSizeChanged.
  const MeshNodeViewModel* node = IsUndividedRootModel(part) ? TopNodeIn(part.Owner()) : nullptr;
  encapsulatedCollapsedDesignReview_ = node != nullptr;
  if (node) return FitFrameTo(*frame_, *node);
  frame_->SetPosition(part.WorldCentre());
  frame_->SetLocalRotation(part.BoundingBox() ? part.BoundingBox()->LocalRotation() : part.RotationUp());
  return part.Bounds();
}

Vec3 ManipulationHandler::FrameComponents(const BoxRequest& request) {
  // This object is kept from box to box, so a scale left on it is reset. ClearHandlerVariables has
  // already detached it, which makes its local scale its world scale here.
  if (!manipulatableRoot_) manipulatableRoot_ = engine::World::Get().Create("ManipulatableRootObject");
  SceneObject& root = *manipulatableRoot_;
  root.SetLocalScale(Vec3(1));
  const std::vector<ComponentInstance*> components(currentManipulatables_.begin(), currentManipulatables_.end());
  ComponentInstance& first = *components.front();
  const std::vector<Vec3>& pose = request.transformData;
  // End animations first: their target is relative to the component's own parent, not to the box.
  if (!request.clientRepresentation)
    for (ComponentInstance* component : components) component->EndTransformAnimation();

  Vec3 bounds;
  // A single component lends the root its rotation, so the box lies along the component's own
  // axes. Its size is converted to world units: 2 at scale 0.5 gives 1.
  if (components.size() == 1) {
    root.SetPose(first.WorldCentre(), first.Owner().Rotation());
    bounds = first.Bounds() * first.Owner().WorldScale().x;
  } else if (request.clientRepresentation && pose.size() > kSize) {
    // Several components measured here would give an unrotated box. The presenter's message also
    // carries the rotation that the box has gained since.
    root.SetPose(pose[kRootPosition], engine::FromAngles(pose[kRootAngles]));
    bounds = pose[kSize];
  } else {
    const engine::Bounds all = GroupingManager::CalculateCollectiveBounds(components);
    root.SetPose(all.Centre(), engine::kNoRotation);
    bounds = all.Size();
  }

  // A client leaves the components under their parents, so the list of parents stays empty and the
  // later clean-up moves nothing back.
  if (request.clientRepresentation) {
    root.SetParent(&first.Owner());  // the presenter's layout edits move this one
  } else {
    if (BaseComponentManager::Instance) root.SetParent(&BaseComponentManager::Instance->Owner());
    // The root has its pose by now; posing it after this loop would drag the components along.
    // Parents are stored in the order of currentManipulatables_, as ClearHandlerVariables pairs
    // them by index.
    for (ComponentInstance* component : components) {
      currentManipulatablesParents_.push_back(component->Owner().Parent());
      component->Owner().SetParent(&root);
    }
  }
  HangFrameBelow(root);
  return bounds;
}

// Lengths given in metres are divided by metresPerUnit. With the scene at 0.1 and the frame at
// 0.05 a unit is 0.5 metres, so the headroom of 0.002 becomes 0.004 units.
void ManipulationHandler::Resize(Vec3 bounds) {
  const BaseComponentManager* registry = BaseComponentManager::Instance;
  const float sceneScale = registry ? registry->WorldScale() : 1;
  const float metresPerUnit = frame_->WorldScale().x / sceneScale;
  if (!currentManipulatables_.empty()) {
    // Stored before the least size is applied, because HasBoundsSizeChanged compares it with the
    // raw bounds of the object. The whole model is neither recorded nor enlarged.
    currentBoundingBoxSize_ = bounds;
    bounds = glm::max(glm::abs(bounds), Vec3(BoxSizes::kLeastSize / metresPerUnit));
  }
  const BoxSizes sizes(bounds, PADDING, metresPerUnit);
  const float headroom = currentManipulatables_.size() == 1 ? kSingleObjectHeadroom / metresPerUnit : 0;
  boundsBox_->SetLocalScale(bounds + engine::kUp * headroom);
  for (auto* edge : boundsBox_->GetAllBelow<engine::LineRenderer>(engine::Reach::InactiveToo))
    edge->SetWidths(kEdgeWidth * sceneScale, kEdgeWidth * sceneScale);
  // The extents are half sizes, hence the factor of two. PublishBox sends this scale as the size
  // of the box.
  boxHandle_->SetLocalScale(sizes.extents * 2.0f);

  const Vec3 e = sizes.extents, k = sizes.controlSize;
  const float d = sizes.defaultSize;
  // The zero in each place names the axis along which that edge runs. The handle takes the control
  // size on that axis and the default size across it.
  Place(rotateXHandles_, {{0, -1, -1}, {0, -1, 1}, {0, 1, 1}, {0, 1, -1}}, e, {k.x, d, d});
  Place(rotateYHandles_, {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}}, e, {d, k.y, d});
  Place(rotateZHandles_, {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}}, e, {d, d, k.z});
  Place(freeRotateHandles_,
        {{-1, -1, -1}, {1, -1, -1}, {1, -1, 1}, {-1, -1, 1}, {-1, 1, 1}, {1, 1, 1}, {1, 1, -1}, {-1, 1, -1}}, e,
        Vec3(d));
  Place(orthogonalPosXHandles_, {{-1, 0, 0}, {1, 0, 0}}, e, Vec3(3 * d));
  Place(orthogonalPosYHandles_, {{0, -1, 0}, {0, 1, 0}}, e, Vec3(3 * d));
  Place(orthogonalPosZHandles_, {{0, 0, -1}, {0, 0, 1}}, e, Vec3(3 * d));
  // The order of these places has to match the angles in PlaceSectionPlanes, which pairs them by
  // index. That call comes last because it reads the positions set here.
  Place(sectioningHandles_, {{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {0, 0, 1}, {0, -1, 0}, {0, 1, 0}},
        e + kSectionHandleGap / metresPerUnit, Vec3(d));
  PlaceSectionPlanes(e);
}

// Each lies at its handle, with its x axis pointing into the box.
void ManipulationHandler::PlaceSectionPlanes(Vec3 extents) {
  if (sectionPlanes_.empty()) return;  // a box without sectioning
  // For example, the second handle sits at +x and a turn of 180 degrees about y points the plane's
  // x axis to -x, back into the box.
  const Vec3 angles[kSectionPlaneCount] = {{0, 0, 0}, {0, 180, 0}, {0, -90, 0}, {0, 90, 0}, {0, 0, 90}, {0, 0, -90}};
  assert(sectionPlanes_.size() == kSectionPlaneCount && sectioningHandles_.size() == kSectionPlaneCount);
  for (int i = 0; i < kSectionPlaneCount; ++i) {
    const engine::Quat rotation = engine::FromAngles(angles[i]);
    // Turns the extents into the plane's own axes. For (1, 2, 3) and the third plane this gives
    // (6, 4, 2), so the plane is 4 high and 2 wide, like the box's z faces.
    const Vec3 size = glm::abs(glm::inverse(rotation) * extents) * 2.0f;
    sectionPlanes_[i]->SetLocalPose(sectioningHandles_[i]->LocalPosition(), rotation);
    sectionPlanes_[i]->SetLocalScale({1, size.y, size.z});
  }
}

// A client doesn't publish, since it shows a pose that came from the presenter. The frame is
// followed before the visuals are switched on, so they don't appear at their previous place.
void ManipulationHandler::ShowBox(const BoxRequest& request) {
  if (request.recalculateSize && !request.clientRepresentation) PublishBox();
  FollowFrame();
  manipulationBoxVisuals_->SetActive(true);
  setupComplete_ = true;
  if (!sectioningManager_) return;
  // Objects at or below the box root are covered by it. In a client's box the root hangs below the
  // first component instead, so the components are added one by one.
  std::vector<SceneObject*> roots{manipulationBoxRoot_};
  for (const auto& object : currentManipulatables_)
    if (object && !object->Owner().IsSelfOrBelow(manipulationBoxRoot_)) roots.push_back(&object->Owner());
  sectioningManager_->Initialise(roots);
}

// The order of the entries is that of PoseEntry, by which the receiving side reads them. Change
// both together.
void ManipulationHandler::PublishBox() const {
  if (IManipulationActionListener* listener = Listener())
    listener->UpdateManipulationBoxTransform({manipulationBoxRoot_->Position(), manipulationBoxRoot_->Angles(),
                                              boxHandle_->LocalScale(), frame_->LocalPosition(),
                                              frame_->LocalAngles()});
}

void ManipulationHandler::FinishBuild() {
  // Cleared before the delayed action runs, or EncapsulateModel would just put that action off
  // again. The slot is emptied first as well, so the action can fill it anew.
  processingEncapsulate_ = false;
  Log::Warning("Processed Encapsulate");
  if (const std::function<void()> delayed = std::exchange(delayedProcessAction_, nullptr)) {
    Log::Warning("Processing Delayed Action");
    delayed();
  }
}

// Dropping ----------------------------------------------------------------------------------------

void ManipulationHandler::DisableManipulationBox(SceneObject* defaultParentTransform) {
  // The new holder is stored even when the drop itself has to wait, which is why the delayed call
  // passes no argument. That call also replaces a box request still waiting in the slot.
  if (defaultParentTransform) modelHolder_ = defaultParentTransform;
  if (processingEncapsulate_) {
    delayedProcessAction_ = [this] { ManipulationHandler::DisableManipulationBox(); };
    return;
  }
  HandleManipulationEnded();
  ClearHandlerVariables();
}

void ManipulationHandler::ClearHandlerVariables() {
  // Sectioning is ended just for a box that ShowBox completed, and while its objects are still
  // under the box root.
  if (std::exchange(setupComplete_, false) && sectioningManager_) sectioningManager_->EndSectioning();
  manipulationBoxVisuals_->SetActive(false);
  for (const auto& plane : sectionPlanes_) plane->SetActive(false);
  currentSectionPlane_.reset();

  // Runs over the parents rather than the objects, as that list is empty for scenery, for the
  // whole model and on a client. An object destroyed in the meantime reads as null and is skipped.
  for (size_t i = 0; i < currentManipulatablesParents_.size(); ++i) {
    const ComponentInstance* object = currentManipulatables_[i];
    if (object && object->Owner().Parent() == manipulatableRoot_)  // else it was removed from the layout meanwhile
      object->Owner().SetParent(currentManipulatablesParents_[i]);
  }
  // The root is reused by the next box, so it must not stay below a parent that may be destroyed
  // before then.
  if (manipulatableRoot_) manipulatableRoot_->SetParent(nullptr);
  if (frame_) engine::World::Get().DestroyNow(frame_);
  manipulationBoxRoot_ = nullptr;
  currentManipulatables_.clear();
  currentManipulatablesParents_.clear();
  currentBoundingBoxSize_ = Vec3(0);
  currentDesignReviewDisassembledComponents_.clear();
  encapsulatedCollapsedDesignReview_ = false;
}

// Queries -----------------------------------------------------------------------------------------

bool ManipulationHandler::DetermineActiveObject(const IManipulatable* manipulatable) const {
  // The null test matters because a destroyed object in the list would compare equal to null. For
  // the whole model the list is empty and the answer is false.
  return manipulatable && std::any_of(currentManipulatables_.begin(), currentManipulatables_.end(),
                                      [=](const ComponentInstance* object) { return object == manipulatable; });
}

// For an undivided root model no sizes are compared: it counts as changed unless it was boxed in
// that same state. Other objects are compared with the size that Resize recorded.
bool ManipulationHandler::HasBoundsSizeChanged(ComponentInstance& manipulatable) {
  UpdateManipulatableBounds(manipulatable);
  if (IsUndividedRootModel(manipulatable)) return !encapsulatedCollapsedDesignReview_;
  return !engine::AreEqual(currentBoundingBoxSize_, manipulatable.Bounds());
}

void ManipulationHandler::RecordCurrentDesignReviewDisassembledComponents() {
  // Appends to the list, and so relies on ClearHandlerVariables having emptied it at the start of
  // the build.
  for (const ComponentInstance* part : SplitParts())
    currentDesignReviewDisassembledComponents_.push_back(
        {part->InstanceId(), part->Owner().LocalPosition(), part->Owner().LocalRotation()});
}

bool ManipulationHandler::HasRootManipulationBoxChanged() const {
  // The entry with id 0 passes whatever its pose. Parts are paired by position in the list, so a
  // different number of them, say 3 recorded and 4 now, also counts as a change.
  const auto isUnchanged = [](const DisassembledComponentStruct& recorded, const ComponentInstance* part) {
    return recorded.InstanceID == 0 || (engine::AreEqual(recorded.LocalPosition, part->Owner().LocalPosition()) &&
                                        engine::AreEqual(recorded.LocalRotation, part->Owner().LocalRotation()));
  };
  return !std::ranges::equal(currentDesignReviewDisassembledComponents_, SplitParts(), isUnchanged);
}

}  // namespace brindlow
