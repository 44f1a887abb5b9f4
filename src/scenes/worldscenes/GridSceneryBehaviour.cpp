/*
 * Keeps up the grid room around a model: floor, walls, teleport area, and their materials,
 * colliders and lights. Initialise ties it to the loading of models and to the callbacks of the
 * world scene view model. A loaded model leads to SetRoomSize, which never goes back to an earlier
 * size. Picking a colour or skybox leaves the world scene and brings the room back through
 * PrepareScene, while a loaded world scene hides walls and floor. After each such switch
 * EnsureCorrectSceneElements sets lights and colliders by IsInRoom and the mode.
 */
#include "scenes/worldscenes/GridSceneryBehaviour.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReflectionProbe.h"
#include "engine/render/Surroundings.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/locomotion/TeleportController.h"
#include "model/MeshVisibility.h"
#include "scenes/graphics/GraphicsSettingsManager.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"
#include "shell/ApplicationManager.h"
#include "ui/UIHelpers.h"
#include "web/PreferenceManager.h"

using namespace engine;

namespace brindlow {

FIELDS(GridSizeOptions, FIELD(Width), FIELD(ModelDiameter), FIELD(Height))
COMPONENT(GridSceneryBehaviour, FIELD(worldSceneVM_).Required(), FIELD(mainSceneLight_).Required(),
          FIELD(floorCollider_).Required(), FIELD(floorTeleportPlane_).Required(), FIELD(walls_),
          FIELD(teleportArea_).Required(), FIELD(height_), FIELD(sizeSettings_), FIELD(floorGrid_).Required(),
          FIELD(floorBase_).Required(), FIELD(floorBaseMaterial_).Required(),
          FIELD(floorBaseTransparentMaterial_).Required(), FIELD(floorGridMaterial_).Required(),
          FIELD(teleportAreaMaterial_).Required(), FIELD(wallBaseMaterial_).Required(),
          FIELD(wallGridMaterial_).Required(), FIELD(realtimeReflectionProbe_), FIELD(floorScaleThresholdWidth_),
          METHOD(SetCintooLightingState))

namespace {

// No ModelDiameter can be above this, so SetRoomSize picks the last entry for it, provided that
// entry's own value is lower.
constexpr float kLargestModel = std::numeric_limits<float>::max();
// The width at scale 1, so a room of 250 needs a floor scale of 2.5.
constexpr float kFloorMeshWidth = 100;
constexpr float kExpansionSeconds = 2;
constexpr float kCustomModelShare = 0.66f;  // of the custom room's width

void SetMaterial(SceneObject& object, std::shared_ptr<Material> material) {
  object.Get<MeshRenderer>()->SetSharedMaterial(std::move(material));
}

float WholeMetres(float width) {
  return std::min(std::trunc(width), static_cast<float>(std::numeric_limits<int>::max()));
}

void UpdateMinimap() {
  if (MinimapManager* minimap = MinimapManager::Instance) minimap->UpdateMapRender();
}

}  // namespace

void GridSceneryBehaviour::Initialise() {
  // OnMixedRealityModeChanged may get here first, and a second run would hook up the events again.
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  if (NavigationBehaviour* navigation = NavigationBehaviour::Instance) {
    navigation->ResetNavigationMode();
    navigation->TeleportModeChange.Add(this, &GridSceneryBehaviour::OnTeleportModeChange);
  }
  OnTeleportModeChange(false);
  // The copies must exist before they are assigned, and before SetRoomSize and the colour methods
  // write tiling and colours into them.
  GetMaterialInstances();
  AssignMaterialInstances();

  ApplicationManager& application = ApplicationManager::Instance();
  if (walls_.size() == 4 && !sizeSettings_.empty()) {
    // Gives the room its first size, with the walls placed at once; a model that loads later can
    // enlarge it.
    SetRoomSize(0);
    application.OnModelLoaded.Set(this, [this](float diameter) { SetRoomSize(diameter); });
  } else {
    Log::Error("Invalid configuration for Room Size!");
    // With an empty list, SetRoomSize and AddCustomMaximumSize return at once, so a room without
    // its four walls is never resized.
    sizeSettings_.clear();
  }
  application.SetGridSceneryBehaviour(this);
  worldSceneVM_->WorldSceneLoadCompletedCallback.Set(this, [this] { OnWorldSceneLoadCompleted(); });
  worldSceneVM_->SceneColourSelectedCallback.Set(this, [this](SceneColours chosen) { OnSceneColourSelected(chosen); });
  worldSceneVM_->SceneSkyboxSelectedCallback.Set(this, [this](SceneSkybox chosen) { OnSceneSkyboxSelected(chosen); });

  UpdateLightsUnderstanding();
  // Has to come before the call below, which picks the last entry and would otherwise miss the
  // custom size.
  AddCustomMaximumSize();
  if (PreferenceManager::Instance().MaximiseCollaborationBounds()) SetRoomSize(kLargestModel);
}

void GridSceneryBehaviour::GetMaterialInstances() {
  const auto instantiate = [](MaterialPointer& material, std::string_view name) {
    // From here on the field points to a copy, so later changes of colour and tiling don't touch
    // the material it pointed to before.
    material = Material::Copy(*material);
    material->SetName(fmt::format("{} Material Instance", name));
  };
  instantiate(wallGridMaterial_, "Wall Grid");
  instantiate(wallBaseMaterial_, "Wall Base");
  instantiate(floorGridMaterial_, "Floor Grid");
  instantiate(floorBaseMaterial_, "Floor Base");
  instantiate(floorBaseTransparentMaterial_, "Floor Base Transparent");
  instantiate(teleportAreaMaterial_, "Teleport Area");
}

void GridSceneryBehaviour::AssignMaterialInstances() {
  SetMaterial(*floorGrid_, floorGridMaterial_);
  SetMaterial(*floorBase_, floorBaseMaterial_);
  SetMaterial(*teleportArea_, teleportAreaMaterial_);
  for (SceneObject* wall : walls_) {
    // The wall itself carries the grid and its first child the base, so each wall needs at least
    // one child.
    SetMaterial(*wall, wallGridMaterial_);
    SetMaterial(*wall->Child(0), wallBaseMaterial_);
  }
}

// Size ------------------------------------------------------------------------------------------

void GridSceneryBehaviour::AddCustomMaximumSize() {
  const float custom = PreferenceManager::Instance().CustomMaxBoundsValue();
  // Infinity and NaN count as no custom size.
  if (sizeSettings_.empty() || !std::isfinite(custom)) return;
  const float width = WholeMetres(custom);
  // Added only if wider than the last entry, so it stays the widest. A value of 500.7 gives a room
  // 500 wide and 500 high, with a ModelDiameter of 330.
  if (sizeSettings_.back().Width < width) sizeSettings_.push_back({width, kCustomModelShare * width, width});
}

void GridSceneryBehaviour::SetRoomSize(float modelDiameter) {
  if (sizeSettings_.empty()) return;
  // Takes the last entry whose ModelDiameter is below the model's, or entry 0 if there is none, so
  // the entries have to be in rising order. With 10, 30 and 60, a model of 40 gets index 1, and so
  // does one of exactly 60.
  int index = 0;
  for (int i = 0; i < std::ssize(sizeSettings_); ++i)
    if (sizeSettings_[i].ModelDiameter < modelDiameter) index = i;
  // The room only moves on to later entries. A smaller model loaded afterwards leaves it as it is.
  if (currentSize_ >= index) return;

  const GridSizeOptions& size = sizeSettings_[index];
  // A width of 50.5 gives 49, so the bounds end at 24.5 from the centre and the walls stand at
  // 25.25.
  const float walkable = WholeMetres(size.Width) - 1;  // keeps the head out of the walls
  navigableBounds_ = Bounds::Around({0, size.Height / 2, 0}, {walkable, size.Height, walkable});
  auto* collider = Owner().Get<BoxCollider>();
  collider->SetSize(navigableBounds_.Size());
  collider->SetCentre(navigableBounds_.Centre());
  if (IsInRoom() || worldSceneVM_->Mode() == WorldSceneMode::Collaboration)  // else the world scene's bounds hold
    SetNavigationBoundsFromCurrentRoomSize();
  ResizeTeleportArea(walkable);
  ResizeFloorAndWalls(size.Width);

  // Two expansions at once would both move the walls. The new one starts from wherever the old one
  // left them.
  expand_.Stop();
  // For the first size there is nothing to expand from.
  if (currentSize_ < 0)
    PlaceWalls(size.Width);
  else
    expand_ = engine::StartRoutine(ExpandWalls(size.Width));
  currentSize_ = index;
}

void GridSceneryBehaviour::SetNavigationBoundsFromCurrentRoomSize() {
  if (NavigationBehaviour* navigation = NavigationBehaviour::Instance)
    navigation->SetNavigationBounds(navigableBounds_);
}

void GridSceneryBehaviour::ResizeTeleportArea(float edge) {
  teleportArea_->SetLocalScale({edge, edge, 1});
  // With 10.4 tiles the offset is -0.2, so the pattern runs from -0.2 to 10.2 and is cut alike at
  // both edges.
  const float tiles = edge * TELEPORT_AREA_TEX_SCALE_FACTOR;
  teleportAreaMaterial_->SetMainTextureScale(Vec2(tiles));
  teleportAreaMaterial_->SetMainTextureOffset(Vec2(glm::fract(tiles) * -0.5f));  // centres the pattern
}

void GridSceneryBehaviour::ResizeFloorAndWalls(float width) {
  const auto height = static_cast<float>(height_);
  // The walls' tiling follows the ratio of the floor's tiling to its scale, read here before the
  // branch below changes both.
  const float tilesPerMetre = floorGridMaterial_->MainTextureScale().x / floorBase_->LocalScale().x;
  wallGridMaterial_->SetMainTextureScale(Vec2(width, height) * tilesPerMetre);
  // Up to the threshold the floor keeps its present scale. Above it, the collider takes the width
  // itself as its scale and the two meshes a hundredth of it: 250 and 2.5 for a width of 250.
  if (width > static_cast<float>(floorScaleThresholdWidth_)) {
    const float floorScale = width / kFloorMeshWidth;
    floorGrid_->SetLocalScale(Vec3(floorScale));
    floorBase_->SetLocalScale(Vec3(floorScale));
    floorCollider_->SetLocalScale(Vec3(width));
    floorGridMaterial_->SetMainTextureScale(Vec2(floorScale * GRID_TEX_SCALE_FACTOR));
  }
  for (SceneObject* wall : walls_) wall->SetLocalScale({width, height, 1});
}

void GridSceneryBehaviour::PlaceWalls(float width) {
  // walls_ must be in this order. With a width of 50 and a height of 10, the first wall goes to 25
  // forward and 5 up, so that it stands on the floor.
  const Vec3 sides[] = {kForward, -kForward, kRight, -kRight};
  for (size_t i = 0; i < walls_.size(); ++i)
    walls_[i]->SetLocalPosition((sides[i] * width + kUp * static_cast<float>(height_)) / 2.0f);
}

Routine GridSceneryBehaviour::ExpandWalls(float width) {
  // PlaceWalls puts the first wall half a width forward, so twice its z is the present width, even
  // in the middle of an expansion.
  const float from = 2 * walls_.front()->LocalPosition().z;
  for (float progress = 0; progress < 1;) {
    co_await NextFrame();
    progress += Clock::Step() / kExpansionSeconds;
    // Only the distance grows here, as the walls already have their full new scale. The clamp
    // makes the last step end exactly at the new width.
    PlaceWalls(SmoothStep(from, width, Clamp01(progress)));
  }
  // Waits for the walls to arrive, so that the reflections show them in their final place.
  RenderReflectionProbe();
}

void GridSceneryBehaviour::OnMixedRealityModeChanged(bool isOn) {
  // The mode may change before anything else has set up the room. Switching it off later doesn't
  // shrink the room again.
  Initialise();
  if (isOn) SetRoomSize(kLargestModel);
}

// Look ------------------------------------------------------------------------------------------

void GridSceneryBehaviour::SetGridColours(const SceneColoursDefinition& colours) {
  for (const MaterialPointer& grid : {wallGridMaterial_, floorGridMaterial_}) {
    grid->SetMainColor(colours.GridColor);
    grid->SetColor("_BackColor", UIHelpers::GetColorWithAlpha(colours.GridColor, 0));  // or thin lines fade to black
  }
  wallBaseMaterial_->SetMainColor(colours.BaseColor);
  // A base colour with an alpha below 1 needs the transparent material. The choice is made anew
  // each time, so a later opaque colour switches the floor back.
  const MaterialPointer& floor = colours.BaseColor.a < 1 ? floorBaseTransparentMaterial_ : floorBaseMaterial_;
  floor->SetMainColor(colours.BaseColor);
  SetMaterial(*floorBase_, floor);
}

void GridSceneryBehaviour::SetSkybox(const SceneSkyboxDefinition& skybox) {
  Surroundings::Of(Owner().Scene()).sky = skybox.SkyboxMaterial;
  if (Camera* camera = Camera::Main()) camera->SetBackground(CameraBackground::Sky);
}

void GridSceneryBehaviour::OnTeleportModeChange(bool isTeleporting) {
  // The flag is set while not teleporting, hence the negation.
  MeshVisibility::Set(*teleportArea_, MeshVisibility::Unused, !isTeleporting);
}

void GridSceneryBehaviour::RenderReflectionProbe() {
  if (realtimeReflectionProbe_) realtimeReflectionProbe_->RequestRender();
}

// The room or something else --------------------------------------------------------------------

bool GridSceneryBehaviour::IsInRoom() const {
  return !worldSceneVM_->ActiveWorldScene();
}

void GridSceneryBehaviour::LeaveWorldScene() {
  // The unloading is only started here and not awaited; the room's own scene is made the active
  // one without waiting for its end.
  engine::StartRoutine(worldSceneVM_->UnloadCurrentWorldScene());
  Owner().World().SetActiveScene(&Owner().Scene());
}

void GridSceneryBehaviour::OnSceneColourSelected(const SceneColours& colours) {
  LeaveWorldScene();
  SetGridColours(*colours);
  PrepareScene();
}

void GridSceneryBehaviour::OnSceneSkyboxSelected(const SceneSkybox& skybox) {
  LeaveWorldScene();
  SetSkybox(*skybox);
  PrepareScene();
}

void GridSceneryBehaviour::OnWorldSceneLoadCompleted() {
  // Sets the colliders before walls and floor are hidden. In collaboration the floor collider
  // stays on, although the floor can't be seen.
  EnsureCorrectSceneElements();
  SetWallFloorActiveStates(false);
  RenderReflectionProbe();
}

void GridSceneryBehaviour::PrepareScene() {
  if (TeleportController* teleport = TeleportController::Instance) teleport->Clear();
  // SetRoomSize leaves the bounds alone while a world scene is active outside collaboration, so
  // the room's are applied again on the way back.
  SetNavigationBoundsFromCurrentRoomSize();
  SetWallFloorActiveStates(true);
  EnsureCorrectSceneElements();
  RenderReflectionProbe();
  UpdateMinimap();
}

void GridSceneryBehaviour::HideGridScene() {
  LeaveWorldScene();
  SetWallFloorActiveStates(false);
  EnsureCorrectSceneElements();
  // Must follow EnsureCorrectSceneElements, which switches the collider on whenever the room is in
  // use.
  SetFloorColliderActive(false);
  RenderReflectionProbe();
  UpdateMinimap();
}

void GridSceneryBehaviour::SetWallFloorActiveStates(bool isActive) {
  for (SceneObject* wall : walls_) wall->SetActive(isActive);
  floorBase_->SetActive(isActive);
  floorGrid_->SetActive(isActive);
}

void GridSceneryBehaviour::SetFloorColliderActive(bool isActive) {
  floorCollider_->SetActive(isActive);
}

void GridSceneryBehaviour::EnsureCorrectSceneElements() {
  const bool isInRoom = IsInRoom();
  // Collaboration uses the room's floor even inside a world scene.
  const bool isFloorInUse = isInRoom || worldSceneVM_->Mode() == WorldSceneMode::Collaboration;
  mainSceneLight_->SetEnabled(isInRoom && !cintooLightingState_);
  floorCollider_->SetActive(isFloorInUse);
  floorTeleportPlane_->SetActive(isFloorInUse);
  Owner().Get<BoxCollider>()->SetEnabled(isInRoom);
  // The lights of a newly loaded world scene haven't been switched yet, so the state is applied to
  // them here.
  if (!isInRoom && cintooLightingState_) UpdateCintooLightingState();
  UpdateLightsUnderstanding();
}

// Lights ----------------------------------------------------------------------------------------

void GridSceneryBehaviour::SetCintooLightingState(bool isOn) {
  // Acts on a change only, since the update goes through all lights of the world.
  if (std::exchange(cintooLightingState_, isOn) != isOn) UpdateCintooLightingState();
}

void GridSceneryBehaviour::UpdateCintooLightingState() {
  for (Light* light : Owner().World().FindAll<Light>()) light->SetEnabled(!cintooLightingState_);
  // The loop also reaches the room's own light and may have switched it on, but outside the room
  // it has to stay off.
  if (!IsInRoom()) mainSceneLight_->SetEnabled(false);
}

std::vector<Light*> GridSceneryBehaviour::LightsInUse() const {
  std::vector<Light*> lights;
  Light* main = nullptr;
  // Falls back on the room's light if the world scene's lights can't be found.
  if (IsInRoom() || !worldSceneVM_->FindAllLightsInScene(lights, main)) return {mainSceneLight_};
  return lights;
}

void GridSceneryBehaviour::UpdateLightsUnderstanding() {
  if (GraphicsSettingsManager* graphics = GraphicsSettingsManager::Instance)
    graphics->UpdateLightsCollection(LightsInUse());
}

}  // namespace brindlow
