#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/physics/BoxCollider.h"
#include "scenes/worldscenes/SceneColoursManager.h"

namespace engine {
class Light;
class ReflectionProbe;
}  // namespace engine

namespace brindlow {

class WorldSceneViewModel;

// One size of the grid room, in metres.
struct GridSizeOptions {
  RECORD(GridSizeOptions);
  float Width = 0;
  float ModelDiameter = 0;  // a larger model gets at least this room
  float Height = 0;         // of the space to move in
};

// The grid room: floor, four walls and sky around the model while no world scene is loaded. It grows with the
// models that are loaded and never shrinks.
class GridSceneryBehaviour : public engine::Component {
  RECORD(GridSceneryBehaviour);

 public:
  using Requires = engine::Companions<engine::BoxCollider>;
  static constexpr int kOrder = 10;  // wakes after the player rig has been created
  static constexpr float GRID_TEX_SCALE_FACTOR = 0.125f;
  static constexpr float TELEPORT_AREA_TEX_SCALE_FACTOR = 0.125f;
  static constexpr float TeleportAreaTexScaleFactor() { return TELEPORT_AREA_TEX_SCALE_FACTOR; }
  static inline engine::Ref<GridSceneryBehaviour> Instance;

  void Initialise();  // once

  void SetRoomSize(float modelDiameter);
  const engine::Bounds& NavigableBounds() const { return navigableBounds_; }
  void SetNavigationBoundsFromCurrentRoomSize();
  void SetGridColours(const SceneColoursDefinition& colours);
  void SetSkybox(const SceneSkyboxDefinition& skybox);

  void PrepareScene();   // shows the room and hands its bounds to locomotion
  void HideGridScene();  // for panoramas: neither room nor world scene
  void SetWallFloorActiveStates(bool isActive);
  void SetFloorColliderActive(bool isActive);
  // Switches the room's light and colliders by whether a world scene has taken its place.
  void EnsureCorrectSceneElements();

  void SetCintooLightingState(bool isOn);  // scans bring their own lighting: while on, the lights are off
  void UpdateCintooLightingState();
  std::vector<engine::Light*> LightsInUse() const;  // the room's, or the world scene's
  void UpdateLightsUnderstanding();
  void OnMixedRealityModeChanged(bool isOn);

 protected:
  void OnWake() override { Initialise(); }

 private:
  using MaterialPointer = std::shared_ptr<engine::Material>;

  void GetMaterialInstances();
  void AssignMaterialInstances();
  void AddCustomMaximumSize();
  void ResizeFloorAndWalls(float width);
  void ResizeTeleportArea(float edge);
  void PlaceWalls(float width);
  engine::Routine ExpandWalls(float width);
  bool IsInRoom() const;
  void LeaveWorldScene();
  void RenderReflectionProbe();
  void OnSceneColourSelected(const SceneColours& colours);
  void OnSceneSkyboxSelected(const SceneSkybox& skybox);
  void OnWorldSceneLoadCompleted();
  void OnTeleportModeChange(bool isTeleporting);

  engine::Ref<WorldSceneViewModel> worldSceneVM_;
  engine::Ref<engine::Light> mainSceneLight_;
  engine::Ref<engine::SceneObject> floorCollider_, floorTeleportPlane_, teleportArea_, floorGrid_, floorBase_;
  std::vector<engine::Ref<engine::SceneObject>> walls_;  // north, south, east, west; the first child is the base
  int height_ = 4;                                       // of the walls
  std::vector<GridSizeOptions> sizeSettings_;            // by rising model diameter
  // Authored as the shared materials; the room's own copies from Initialise on.
  MaterialPointer floorBaseMaterial_, floorBaseTransparentMaterial_, floorGridMaterial_, teleportAreaMaterial_;
  MaterialPointer wallBaseMaterial_, wallGridMaterial_;
  engine::Ref<engine::ReflectionProbe> realtimeReflectionProbe_;
  int floorScaleThresholdWidth_ = 0;  // the floor grows only with rooms wider than this

  engine::Bounds navigableBounds_{engine::Vec3(0), engine::Vec3(0)};
  engine::RoutineHandle expand_;
  int currentSize_ = -1;
  bool hasInitialised_ = false;
  bool cintooLightingState_ = false;
};

}  // namespace brindlow
