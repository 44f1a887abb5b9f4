/*
 * Brings a model into the scene step by step and takes it out again as a whole. The caller runs
 * the steps in order: Load, Arrange, Reveal, then whatever its view needs of material swaps, room
 * transition and experiences. The steps after Load find the model through AssemblyManager, so most
 * of them do nothing when it has no root. Clear first lets the features drop what they hold, then
 * closes the experience scenes and removes the model. Two things live on between the calls, the
 * list of opened scenes and the routine that waits for the user to reach the model, and clearing
 * ends both.
 */
#include "viewer/ModelStage.h"

#include <malloc.h>

#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "experiences/animation/AnimationManager.h"
#include "input/gestures/GesturesOff.h"
#include "input/locomotion/NavigationManager.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/pmi/PMIManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "model/LoadManager.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/transition/TransitionInterfaceManager.h"
#include "scenes/transition/TransitionManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/menu/IMiscellaneousRow.h"
#include "viewer/CADModelViewModel.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::SceneObject;
using engine::Task;

COMPONENT(ModelStage, FIELD(modelContainer_).Required(), FIELD(modelVM_).Required())

namespace {

// Each worker thread has its own malloc arena, which would otherwise keep the memory of the largest model that it has
// loaded.
engine::Routine ReturnFreeMemory() {
  constexpr double kUntilObjectsAreFreed = 0.5;  // seconds
  // RemoveModel starts this before it has removed anything. A trim without the wait would find the
  // model's memory still in use and give little back.
  co_await engine::Seconds(kUntilObjectsAreFreed);
  const auto trim = [] { malloc_trim(0); };
  co_await engine::StartJob(trim);
}

// True within 2 metres of the nearest point of the model's box in world space, not of its centre.
// Without a model or a camera it is false, which keeps ActivateRoomsOnEntering waiting.
bool IsUserAtModel() {
  constexpr float kWithinReach = 2;  // metres
  const MeshNodeViewModel* model = AssemblyManager::Instance().RootNode();
  const engine::Camera* head = engine::Camera::Main();
  if (!model || !head) return false;
  const engine::Bounds box = engine::Transformed(model->RendererBounds(), model->Owner().LocalToWorld());
  const engine::Vec3 eye = head->Owner().Position();
  // Clamping gives the point of the box nearest to the eye. An eye inside the box is its own
  // nearest point, at distance 0; one level with the box at x = 5, where the box ends at x = 3, is
  // 2 away and still counts.
  return glm::distance(eye, glm::clamp(eye, box.min, box.max)) <= kWithinReach;
}

// Waits first, so that a scene closed while it is still loading does not turn up afterwards and
// stay. A load that failed has no scene, and nothing is unloaded.
engine::Routine UnloadWhenLoaded(engine::SceneLoad load) {
  const auto isDone = [load] { return load.IsDone(); };
  co_await engine::Until(isDone);
  if (load.Loaded()) engine::World::Get().Unload(load.Loaded());
}

std::vector<std::shared_ptr<Experience>> OfType(std::span<const std::shared_ptr<Experience>> experiences,
                                                std::string_view type) {
  std::vector<std::shared_ptr<Experience>> found;
  for (const auto& experience : experiences)
    if (experience->Type == type) found.push_back(experience);
  return found;
}

}  // namespace

void ModelStage::OnWake() {
  if (auto* loads = Owner().Get<LoadManager>())
    loads->PointCloudsChanged.Add(this, [](bool areThere) {
      // The row is looked up at each change and not once at waking, since the menu may come and go
      // independently of this component.
      if (IMiscellaneousRow* row = IMiscellaneousRow::Instance) row->SetPointCloudScalingAvailability(areThere);
    });
  ApplicationManager::Instance().SetModelRoot(modelContainer_);
}

void ModelStage::OnDestroy() {
  if (PMIManager::Instance) PMIManager::Instance->ClearPMIPanels();
  // These outlive the scene.
  if (AnimationManager::Instance) AnimationManager::Instance->ClearAnimationPanels();
  AssemblyManager::Instance().Clear();
}

// Clearing --------------------------------------------------------------------------------------------

void ModelStage::Clear() {
  // Listeners come first, while every part still exists. The panels and rulers go next for the
  // same reason, and the model's view is reset only when its contents are gone.
  Clearing();
  if (AnimationManager::Instance) AnimationManager::Instance->ClearAnimationPanels();
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->ForceClearAllRulers();
  if (PMIManager::Instance) PMIManager::Instance->ClearPMIPanels();
  CloseExperienceScenes();
  RemoveModel();
  modelVM_->Clear();
  modelVM_->ResetTransform();
}

void ModelStage::RemoveModel() {
  // Left running, the routine would go on to test the next model, because it asks AssemblyManager
  // for the current root, and could switch on that model's quad trees too early.
  entering_.Stop();
  SceneObject* root = AssemblyManager::Instance().Root();
  // Needs the root object, so it has to come before AssemblyManager is cleared and the container
  // emptied.
  if (root && NavigationManager::Instance) NavigationManager::Instance->RemoveMeshes(root, true);
  if (root) StartRoutine(ReturnFreeMemory());
  if (AssemblyDictionary::Instance) AssemblyDictionary::Instance->Clear();
  AssemblyManager::Instance().Clear();
  if (ILoadManager::Instance) ILoadManager::Instance->Clear();
  TransformExtensions::RemoveContents(modelContainer_);
  modelContainer_->SetLocalRotation(engine::kNoRotation);  // the next model is measured in this frame
}

// The model -------------------------------------------------------------------------------------------

Task<LoadManagerResult> ModelStage::Load(std::shared_ptr<CADFile> file) {
  // Lives in the coroutine's frame, so gestures come back after success, after an error and when
  // the load is cancelled.
  const GesturesOff gesturesOff;
  LoadManagerResult result = co_await ILoadManager::Instance->ManageAsync(std::move(file), false);
  if (result.IsError) RemoveModel();
  co_return result;
}

void ModelStage::Arrange() {
  AssemblyManager& assembly = AssemblyManager::Instance();
  SceneObject* root = assembly.Root();
  if (!root) return;
  assembly.Top();
  // The offset below is worked out with the container unturned. The axis rotation is applied last,
  // so it turns a centred model about its own centre instead of swinging it aside.
  modelContainer_->SetLocalRotation(engine::kNoRotation);
  if (MeshNodeViewModel* node = assembly.RootNode()) {
    node->SetParent(modelContainer_, true);
    const bool isFixed = ApplicationManager::Instance().IsFixedOrigin();
    // The centre is in the root's own units and has to be scaled: a centre at x = 2000 with scale
    // 0.001 gives a local position of -2, which puts the centre on the container's origin. The x
    // scale stands for all three axes. A fixed origin keeps the model's own coordinates.
    root->SetLocalPosition(isFixed ? engine::Vec3(0) : -node->CentreR() * root->LocalScale().x);
  }
  modelContainer_->SetLocalRotation(assembly.AxisRotation());
}

Task<> ModelStage::Reveal() {
  co_await engine::NextFrame();
  ILoadManager::Instance->SetModelLayers(*modelContainer_);
  co_await engine::NextFrame();
}

void ModelStage::ResetMaterialSwaps(const CADFile& file) {
  SwapMaterialManager& materials = *SwapMaterialManager::Instance;
  materials.Reset(false);
  if (const MeshNodeViewModel* root = AssemblyManager::Instance().RootNode())
    materials.AddModelReferences(root->Owner(), file.Id);
}

Task<> ModelStage::StartRoomTransition() {
  const MeshNodeViewModel* model = AssemblyManager::Instance().RootNode();
  if (!model || !TransitionManager::Instance || !ApplicationManager::Instance().IsTransitionMode()) co_return;
  if (TransitionInterfaceManager::Instance) TransitionInterfaceManager::Instance->ResetInnerOuterLimits();
  TransitionManager::Instance->Initialise(model->RendererBounds(), model->Owner());
  // With a fixed origin the quad trees stay as Initialise leaves them. Otherwise they are switched
  // off until the user arrives, and the handle is kept so that RemoveModel can end the wait.
  if (!ApplicationManager::Instance().IsFixedOrigin()) {
    TransitionManager::Instance->DisableQuadTrees();
    entering_ = StartRoutine(ActivateRoomsOnEntering());
  }
  co_await engine::EndOfFrame();
}

// A model is placed at a distance of its own length, so a large one lies beyond the outer radius of room transition. It
// is drawn completely until the user has reached it.
engine::Routine ModelStage::ActivateRoomsOnEntering() {
  // In a session it starts while the model still stands where it was loaded: around the user.
  const auto isAway = [this] { return modelVM_->IsBeingPlaced() || !IsUserAtModel(); };
  // Without this first wait the second condition could be met at once, before the user has walked
  // anywhere.
  co_await engine::Until(isAway);
  const auto hasEntered = [this] { return !modelVM_->IsBeingPlaced() && IsUserAtModel(); };
  co_await engine::Until(hasEntered);
  if (TransitionManager::Instance) TransitionManager::Instance->ActivateQuadTrees();
}

void ModelStage::StartAdditiveExperiences(const std::shared_ptr<CADFile>& file,
                                          std::span<const std::shared_ptr<Experience>> experiences) {
  ApplicationManager& application = ApplicationManager::Instance();
  // A missing model, no experience of the type and an absent manager all end the same way: the
  // feature is reported as unavailable. The PMI below follows the same pattern, independently of
  // the animations.
  const auto animations = OfType(experiences, "Animation");
  if (SceneObject* model = AssemblyManager::Instance().Root();
      model && !animations.empty() && AnimationManager::Instance)
    AnimationManager::Instance->ManageNewAnimationExperience(AnimationViewModel::kMainModel, *model, file, animations);
  else
    application.SetAnimationAvailable(false);
  const auto pmi = OfType(experiences, "PMI");
  if (SceneObject* model = AssemblyManager::Instance().Root(); model && !pmi.empty() && PMIManager::Instance)
    PMIManager::Instance->ManageNewPMIExperience(PMIManager::kMainModel, *model, file, pmi);
  else
    application.SetPMIAvailable(false);
}

// Experience scenes -----------------------------------------------------------------------------------

Task<bool> ModelStage::OpenExperienceScene(std::string name) {
  const engine::SceneLoad load = engine::Scenes::AddInBackground(name);
  // Listed before the wait, so that CloseExperienceScenes also reaches a scene that is still
  // loading. IsExperienceSceneOpen therefore says true from here on, even while the scene loads or
  // after its load has failed.
  experienceScenes_.push_back({std::move(name), load});
  const auto isDone = [load] { return load.IsDone(); };
  co_await engine::Until(isDone);
  co_await engine::NextFrame();  // its components have started
  co_return !load.HasFailed();
}

bool ModelStage::IsExperienceSceneOpen(std::string_view name) const {
  return std::any_of(experienceScenes_.begin(), experienceScenes_.end(),
                     [&](const ExperienceScene& scene) { return scene.name == name; });
}

void ModelStage::CloseExperienceScenes() {
  // The exchange empties the list at once, so the scenes no longer count as open although their
  // unloading may still be waiting for a load to end.
  for (const ExperienceScene& scene : std::exchange(experienceScenes_, {}))
    engine::StartRoutine(UnloadWhenLoaded(scene.load));
}

}  // namespace brindlow
