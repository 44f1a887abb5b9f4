#pragma once

#include <memory>
#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Material;
class Sprite;
class Template;
}  // namespace engine

namespace brindlow {

class DynamicWallBehaviour;
class InteractionMenuSelectable;
class InteractionMenuToggle;

// Lets the user sketch straight walls on the floor. They are neither saved nor shared, and hidden in the tabletop view:
// its object stays at the world's origin, without rotation or scale.
class DynamicWallManager : public engine::Component {
  RECORD(DynamicWallManager);

 public:
  enum class WallVisibilityState { Full, Ghost, Line, None = 99 };
  static inline engine::Ref<DynamicWallManager> Instance;

  void IsInDrawingMode(bool isOn);                        // while on, the trigger draws a wall and the grip deletes one
  bool DrawsWalls() const { return actionsSubscribed_; }  // the mode is on
  void StartDrawing();
  void StopDrawing();
  void DestroyWall();  // the one under the pointer
  void WallSelfDestruct(DynamicWallBehaviour& wall);
  void ChangeWallVisibility();  // of all walls: full, ghost, line, and full again

  bool IsDrawing() const { return isDrawing_; }
  DynamicWallBehaviour* CurrentWall() const { return currentWall_; }  // the one started last
  WallVisibilityState CurrentState() const { return currentState_; }
  float WallHeight() const { return wallHeight_; }  // of new walls, in metres
  void SetWallHeight(float metres) { wallHeight_ = metres; }

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;

 private:
  void OnTableTopChanged(bool isTableTop);

  std::shared_ptr<engine::Template> wallTemplate_;
  engine::Ref<InteractionMenuToggle> drawingToggle_;
  engine::Ref<InteractionMenuSelectable> visibilityButton_;
  std::shared_ptr<engine::Sprite> fullWallSprite_, ghostWallSprite_, lineWallSprite_;
  std::shared_ptr<engine::Material> wallOpaqueMaterial_, wallTransparentMaterial_;
  engine::LayerMask dynamicWallPlacementLayerMask_;

  std::vector<engine::Ref<DynamicWallBehaviour>> walls_;
  engine::Ref<DynamicWallBehaviour> currentWall_;
  WallVisibilityState currentState_ = WallVisibilityState::Full;
  float wallHeight_ = 3;
  bool isDrawing_ = false;
  bool actionsSubscribed_ = false;
};

}  // namespace brindlow
