// Places and registers models that have been loaded.
#include <set>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/scene/Copy.h"
#include "engine/scene/Template.h"
#include "experiences/animation/AnimationManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/pmi/PMIManager.h"
#include "layout/editing/LayoutFiles.h"
#include "layout/editing/poses/PoseController.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/SceneryParts.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/library/LibraryManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "model/builder/NodeBounds.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/transition/TransitionManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

namespace {

constexpr float kWaitingHeight = -10;  // of another user's new component, until its pose arrives
constexpr float kFigureDistance = 2;   // metres along the pointer

const SceneObject& Head() {
  return engine::Camera::Main()->Owner();
}

// To be called while the model's centre is still at the world's origin, because the grid of cells is laid out there.
void AddToRoomTransition(SceneObject& model) {
  // Does nothing for a model without a node, or outside transition mode. Initialise gets the
  // bounds as they are at this moment, so a later move of the model isn't reflected in them.
  const auto* node = model.GetBelow<MeshNodeViewModel>();
  if (node && TransitionManager::Instance && ApplicationManager::Instance().IsTransitionMode())
    TransitionManager::Instance->Initialise(node->RendererBounds(), model);
}

// Gives the first child of the container an instance under the scenery's id and tells the listener
// its size. The child count is tested first because Child(0) is used right after it. The extents
// are divided by the root's own x scale: 2 at a scale of 0.5 is sent as 4.
void PublishScenery(int instanceId, SceneObject& container) {
  if (!SessionState::Instance().IsSharing() || container.ChildCount() == 0) return;
  ComponentInstance* root = ComponentInstance::EnsureComponentInstance(*container.Child(0), container);
  root->AssignInstanceId(instanceId);
  root->UpdateTransform();
  ILayoutActionListener* listener = ApplicationManager::Instance().LayoutActionListener();
  if (listener && root->MeshNodeVM())
    listener->MissingComponentBounds(root->InstanceId(),
                                     root->MeshNodeVM()->RendererBounds().Extents() / root->Owner().LocalScale().x);
}

// Keeps the order of `ids`. An id whose experience has another type is passed over, so the caller
// can hand the same mixed list in once for "Animation" and once for "PMI". An id that is listed
// twice is also chosen twice.
std::vector<std::shared_ptr<Experience>> ChosenExperiences(const CADFile& file, const std::vector<engine::Guid>& ids,
                                                           std::string_view type) {
  std::vector<std::shared_ptr<Experience>> chosen;
  for (const engine::Guid& id : ids)
    for (const std::shared_ptr<Experience>& experience : file.Experiences)
      if (experience->Id == id && experience->Type == type) chosen.push_back(experience);
  return chosen;
}

}  // namespace

// Loaded models ---------------------------------------------------------------------------------------

bool ProductionLayoutManager::PlaceLoadedModel(const LoadData& data, const LoadManagerResult& result) {
  // Tested before anything is changed: after a refusal the file, the record and the container are
  // as they were, and the container is still the caller's to deal with.
  if (registry_->HasInstance(data.instanceId)) {
    engine::Log::Error("Invalid component instance ID {} already used!", data.instanceId);
    return false;
  }
  ILoadManager::Instance->SetModelLayers(*result.ModelContainer);
  if (data.guideRefs.empty()) AddToRoomTransition(*result.CentredRoot);  // a guide shows and hides its own models
  data.file->UnitScale = result.UnitScale;
  ApplicationManager::Instance().ModelLoaded(result.Diameter);
  // Set before the placing below, which hands this record to the registry.
  if (data.savedLayoutComponent && saveAsNewDuringLoad_)
    data.savedLayoutComponent->Status = LayoutComponent::ComponentStatus::New;

  if (IsScenery(data))
    PlaceScenery(data, result);
  else
    PlaceComponent(data, result);
  if (SessionState::Instance().IsInSession()) HideShowManager::Instance->AddToInstances(*result.CentredRoot);
  SwapMaterialManager::Instance->AddModelReferences(*result.CentredRoot, data.file->Id);
  return true;
}

// The order of the tests matters. A request marked as component or ungroup load is never scenery,
// even with guide references. Only a request without a stored record is judged by LayoutFiles.
bool ProductionLayoutManager::IsScenery(const LoadData& data) const {
  if (data.isComponent || data.isUngroupLoad) return false;
  if (!data.guideRefs.empty()) return true;  // a guide's assembly
  if (!data.savedLayoutComponent) return LayoutFiles::IsScenery(data.file);
  // The libraries know only models from the listing. A stored scenery that was fetched by its id must still be placed
  // as scenery.
  const CADFile& model = data.file->BaseModelCADFile ? *data.file->BaseModelCADFile : *data.file;
  // A missing property counts like an empty one. A stored model whose base file names a library is
  // a component, and one without such a name is scenery.
  return model.GetProperty(LibraryManager::PROPERTY_LIB).value_or("").empty();
}

// A stored record goes to the registry with the pose it has. Only a new one gets a position here:
// before the user who added it, or out of sight for the others.
void ProductionLayoutManager::PlaceComponent(const LoadData& data, const LoadManagerResult& result) {
  Record record = data.savedLayoutComponent;
  if (!record) {
    const Vec3 position = data.isOwner ? PlaceInFrontOfUser(result.Diameter) : PlaceBelowFloor();
    record = LayoutFiles::NewRecord(*data.file, data.instanceId, position);
    record->AdditiveExperiences = data.additiveExperiences;
  }
  // Done for stored records too, so that the record names the file that was really loaded.
  record->GUID = data.file->Id;
  registry_->Add(*result.ModelContainer, data.file, record, data.instanceId, data.isOwner);
  // The choice is made from the request's list, not from the record's. If something is chosen, the
  // container must have a first child, because the managers are given Child(0).
  const auto animations = ChosenExperiences(*data.file, data.additiveExperiences, "Animation");
  if (!animations.empty() && AnimationManager::Instance)
    AnimationManager::Instance->ManageNewAnimationExperience(data.instanceId, *result.ModelContainer->Child(0),
                                                             data.file, animations);
  const auto pmi = ChosenExperiences(*data.file, data.additiveExperiences, "PMI");
  if (!pmi.empty() && PMIManager::Instance)
    PMIManager::Instance->ManageNewPMIExperience(data.instanceId, *result.ModelContainer->Child(0), data.file, pmi);
  // Raised last, so that listeners find the component registered and its experiences handed over.
  ComponentLoaded(data.instanceId);
}

// A scenery keeps its own origin, which is the base model's.
void ProductionLayoutManager::PlaceScenery(const LoadData& data, const LoadManagerResult& result) {
  SceneObject& container = *result.ModelContainer;
  // Takes back any offset that centring gave to the root. The axis rotation then goes to the
  // container, so the model turns about its own origin and not about its centre.
  result.CentredRoot->SetLocalPose(Vec3(0), engine::kNoRotation);
  container.SetLocalPose(Vec3(0), data.file->AxisRotation());
  container.SetName(data.file->Name);
  // Has to come before PlaceStoredParts, which asks the registry for the parts by this instance
  // id.
  registry_->AddFixedAssembly(data.file, data.instanceId, container, true, data.savedLayoutComponent);
  PlaceStoredParts(data.instanceId);
  if (data.guideRefs.empty()) PublishScenery(data.instanceId, container);
  UngroupManager::Instance->StartLoadingUngroupExperience(container, data.file);
}

// The coarse block of a detail stands where the detail was put.
void ProductionLayoutManager::PlaceStoredParts(int sceneryId) {
  // Remembers the nodes that have been moved. If two entries name the same node, the first one
  // decides and the second is ignored.
  std::set<const ComponentInstance*> placed;
  for (const DisassembledSceneryStruct& entry : registry_->StoredParts(sceneryId)) {
    // Entries without an id are moved where they are in the tree, without being split off. Those
    // with an id are left to PlaceWaitingParts, which skips the ones handled here.
    if (entry.InstanceID != LayoutModelInstance::kNoId) continue;
    ComponentInstance* node = SceneryParts::FindNode(sceneryId, entry.Name);
    if (node && placed.insert(node).second) node->SetLocalPose(SceneryParts::StoredPose(*node, entry));
  }
  PlaceWaitingParts(sceneryId);
}

// Can be called again after each further detail: parts that already exist are skipped, and those
// whose node was not there before get another try.
void ProductionLayoutManager::PlaceWaitingParts(int sceneryId) {
  PlaceSceneryParts(sceneryId, registry_->StoredParts(sceneryId));
  for (const auto& [id, path] : registry_->GetRemovedSceneryParts(sceneryId))  // for the undo records
    if (!FindComponent(id)) SceneryParts::SplitOffScenery(sceneryId, id, path);
}

// An entry whose part is not found stays in the package as it is.
void ProductionLayoutManager::PlaceSceneryParts(int sceneryId, const std::vector<DisassembledSceneryStruct>& parts) {
  for (const DisassembledSceneryStruct& entry : parts) {
    if (entry.InstanceID == LayoutModelInstance::kNoId) continue;
    // A part that exists keeps its present pose, so a repeated call doesn't throw it back to the
    // stored one.
    if (FindComponent(entry.InstanceID) || registry_->UnplacedComponents().contains(entry.InstanceID)) continue;
    ComponentInstance* part = SceneryParts::SplitOffScenery(sceneryId, entry.InstanceID, entry.Name);
    // Example: entries 41 and 57 name the same part. The first splits it off as 41. For 57 the
    // instance comes back with id 41, so the pose set by the first entry stays.
    if (!part || part->InstanceId() != entry.InstanceID) continue;  // else an earlier entry is for the same part
    part->SetLocalPose(SceneryParts::StoredPose(*part, entry));
    part->ForceComponentSave = true;
    // Comes after SetLocalPose, so that the stored place becomes the starting one.
    if (sceneryId == 0) part->UpdateStartingPositionAndRotation();
    SceneUpdates::MeshesMoved(part->Owner());
  }
}

// Both are relative to the layout root, as records are.
Vec3 ProductionLayoutManager::PlaceInFrontOfUser(float diameter) const {
  // Only the horizontal part of the view counts, so the result is at head height however far the
  // user looks up or down. The distance grows with the model: a diameter of 3 gives 3 / 1.5 + 0.5
  // = 2.5, which is 1 more than its radius, and a world scale of 2 makes it 5.
  const Vec3 ahead(Head().Forward().x, 0, Head().Forward().z);
  const float length = glm::length(ahead);
  // Looking straight up or down leaves no horizontal direction. The zero vector avoids a division
  // by zero, and the place is then the head's own position.
  const Vec3 direction = length > 1e-5f ? ahead / length : Vec3(0);
  return registry_->Owner().ToLocal(Head().Position() + direction * (diameter / 1.5f + 0.5f) * registry_->WorldScale());
}

void ProductionLayoutManager::PlaceBeforeUser(ComponentInstance& component) const {
  const MeshNodeViewModel* node = component.MeshNodeVM();
  // The diagonal of the bounds serves as diameter: a size of 2, 3, 6 gives 7, and 3.5 at a scale
  // of 0.5. Without a node it is 0, which leaves only the fixed gap of 0.5 times the world scale.
  const float diameter = node ? glm::length(node->RendererBounds().Size()) * node->Owner().LocalScale().x : 0;
  component.SetLocalPose({PlaceInFrontOfUser(diameter), component.Owner().LocalRotation()});
  // Must follow SetLocalPose, since it publishes the pose that the component has now.
  component.UpdateTransform();
  SceneUpdates::MeshesMoved(component.Owner());
}

Vec3 ProductionLayoutManager::PlaceBelowFloor() const {
  return {Head().Position().x, kWaitingHeight, Head().Position().z};
}

// Figures and placeholders ------------------------------------------------------------------------------

void ProductionLayoutManager::LoadPosedModel(const std::shared_ptr<CADFile>& file, int instanceId, bool isOwner,
                                             const OnPlaced& onCompleted) {
  // Unlike the place for models, this one follows the pointer up and down as well. It starts at
  // the head, and at a world scale of 0.5 the figure is 1 unit away.
  const float distance = kFigureDistance * registry_->WorldScale();
  const Vec3 place = Head().Position() + distance * GazeManager::Instance->PointerRay()->GazeDirection();
  const Record record = LayoutFiles::NewRecord(*file, instanceId, registry_->Owner().ToLocal(place));
  // The file must be one for which NewRecord makes a LayoutComponentPoseable. The cast gives null
  // for other records, and the overload reads the pose from it.
  LoadPosedModel(file, std::dynamic_pointer_cast<LayoutComponentPoseable>(record), instanceId, isOwner, onCompleted);
}

void ProductionLayoutManager::LoadPosedModel(const std::shared_ptr<CADFile>& file,
                                             std::shared_ptr<LayoutComponentPoseable> poseable, int instanceId,
                                             bool isOwner, const OnPlaced& onCompleted) {
  // Stays null if the file has no figure or the id is in use. `onCompleted` is called in that case
  // too, so it has to expect null.
  SceneObject* figure = nullptr;
  if (file->PosedModelObject && !registry_->HasInstance(instanceId)) {
    // The file's object serves as the pattern and is not placed itself, so one file can supply
    // several figures.
    figure = engine::Copy(*file->PosedModelObject);
    figure->SetLocalPose(Vec3(0), engine::kNoRotation);
    figure->SetActive(true);
    AddToRoomTransition(*figure);
    // Read before the record is moved into the registry, because `poseable` is empty afterwards. A
    // text that is not a number gives pose 0.
    const int initialPose = engine::ParseInt(poseable->Pose).value_or(0);
    registry_->Add(*figure, file, std::move(poseable), instanceId, isOwner);
    if (auto* poses = figure->GetBelow<PoseController>())
      poses->Initialise(initialPose);
    else
      engine::Log::Error("Couldn't find PoseController on newly instantiated Vantor Poseable with name {}", file->Name);
    SceneUpdates::RenderMinimap();
  }
  if (onCompleted) onCompleted(figure);
}

void ProductionLayoutManager::LoadMissingModel(const std::shared_ptr<CADFile>& file, int instanceId, bool isComponent,
                                               bool isOwner, const OnPlaced& onCompleted) {
  // Null is what `onCompleted` receives if the id is already in use.
  SceneObject* container = nullptr;
  if (registry_->HasInstance(instanceId)) {
    engine::Log::Error("Invalid component instance ID {} already used!", instanceId);
  } else if (isComponent) {
    // Without the template an empty object takes its place. It has no child, so the step that sets
    // the bounds is skipped.
    container = missingComponent_ ? missingComponent_->Make() : Owner().World().Create(file->Name);
    // A placeholder has no model to measure, so it is given a cube with sides of 1 around its
    // origin.
    const engine::Bounds unitCube{Vec3(-0.5f), Vec3(0.5f)};
    if (container->ChildCount() > 0)
      container->Child(0)->Add<MeshNodeViewModel>()->SetBounds({.meshBounds = unitCube, .rendererBounds = unitCube});
    registry_->Add(*container, file, LayoutFiles::NewRecord(*file, instanceId, PlaceBelowFloor()), instanceId, isOwner);
  } else {
    // Missing scenery is an empty container without a substitute shape, turned by the file's axis
    // rotation just as PlaceScenery turns a loaded one.
    container = Owner().World().Create(file->Name);
    container->SetLocalRotation(file->AxisRotation());
    registry_->AddFixedAssembly(file, instanceId, *container, true);
  }
  if (onCompleted) onCompleted(container);
}

// Only logs. Nothing is registered, and the caller gets no sign that no project was loaded.
void ProductionLayoutManager::LoadCintooProject(const CADFile&) {
  engine::Log::Warning("Attempted Cintoo Load, however Cintoo is not supported in Android");
}

}  // namespace brindlow
