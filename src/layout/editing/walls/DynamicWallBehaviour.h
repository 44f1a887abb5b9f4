#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class BoxCollider;
class InputField;
class Material;
class MeshRenderer;
class UiText;
}  // namespace engine

namespace brindlow {

// One sketched wall along the x or z axis. It follows the pointer while it is drawn, takes a typed length and height
// afterwards, and changes colour while something intersects it.
class DynamicWallBehaviour : public engine::Component {
  RECORD(DynamicWallBehaviour);

 public:
  struct Start {
    engine::Vec3 origin;  // on the layout's floor
    float height;
    // Of the surface pointed at, above the origin: the line lies on it, and it does not count as intersecting.
    float floorLevel;
  };

  static DynamicWallBehaviour* UnderPointer();

  void SetMaterials(std::shared_ptr<engine::Material> opaque, std::shared_ptr<engine::Material> transparent);
  void StartDrawing(const Start& start);
  void FinishDrawing();  // a wall without a length goes
  void VisibilityStateChanged();

  engine::Vec3 WallEnd() const { return origin_ + Axis() * wallLength_; }
  engine::Vec3 ClosestWallEnd(engine::Vec3 point) const;  // the origin on a tie
  float WallHeight() const { return wallHeight_; }
  float FloorLevel() const { return floorLevel_; }
  bool IsColliding() const { return !intersectingColliders_.empty(); }

  // The input fields, in centimetres. A value is applied when its edit ends.
  void PreciseWallLengthInput(const std::string& text);
  void OnManualWallLengthEditEnd();
  void ManualWallHeightChanged(const std::string& text);
  void OnManualWallHeightEditEnd();

 protected:
  void OnUpdate() override;
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;

 private:
  engine::Vec3 Axis() const { return wallAlongX_ ? engine::kRight : engine::kForward; }
  engine::Routine DrawWall();
  engine::Vec3 FloorPoint(engine::Vec3 previous) const;
  void StretchTowards(engine::Vec3 floorPoint);
  void Reshape();

  engine::Ref<engine::SceneObject> wallObjects_, wallLengthDisplay_, manualWallLengthDisplay_, wallHeightDisplay_;
  engine::Ref<engine::MeshRenderer> wallRenderer_, lineRenderer_;
  engine::Ref<engine::BoxCollider> triggerVolume_;
  engine::Ref<engine::UiText> wallLengthText_;
  engine::Ref<engine::InputField> manualWallLengthInputField_, manualWallHeightInputField_;
  engine::Color fullNoCollisionColor_{1, 1, 1, 1}, fullWithCollisionColor_{1, 0, 0, 1};
  engine::Color ghostNoCollisionColor_{1, 1, 1, 0.3f}, ghostWithCollisionColor_{1, 0, 0, 0.3f};
  engine::LayerMask dynamicWallPlacementLayerMask_;

  std::shared_ptr<engine::Material> wallOpaqueMaterialInstance_, wallTransparentMaterialInstance_;
  engine::Vec3 origin_{0};
  float wallLength_ = 0;  // negative towards negative x or z
  float boxLength_ = 0;   // as it is shown: whole centimetres while it is drawn
  float wallHeight_ = 3;
  float targetWallLength_ = 0, targetWallHeight_ = 3;  // as typed so far
  float floorLevel_ = 0;
  bool wallAlongX_ = true;
  bool isPositive_ = true;
  bool isDrawing_ = false;
  std::vector<engine::Ref<engine::SceneObject>> intersectingColliders_;
};

}  // namespace brindlow
