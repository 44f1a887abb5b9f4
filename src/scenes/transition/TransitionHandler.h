#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Material;
class SphereCollider;
}  // namespace engine

namespace brindlow {

class QuadTreeManager;

// Gives models their grids of cells, and carries the two trigger spheres that follow the user's head. The secondary
// controller's grip also shows and hides the model's bounding box.
class TransitionHandler : public engine::Component {
  RECORD(TransitionHandler);

 public:
  // A root gets its grid once; base scenery that has one is only repositioned.
  void Initialise(const engine::Bounds& modelBounds, std::shared_ptr<engine::Material> boxMaterial,
                  engine::SceneObject& modelRoot, bool isBaseScenery);
  void AddModel(const engine::Bounds& modelBounds, engine::SceneObject& modelRoot, bool isBaseScenery);  // 2 m cells
  // The cell edge for a model of this diagonal, in metres. Also raises the radius sliders' limit to suit.
  int CalculateQuadTreeSize(float dimension) const;
  void UpdateSpheres(float innerRadius, float outerRadius);

  void ActivateQuadTrees();
  void EnableQuadTrees() { SetHoldersActive(true); }
  void DisableQuadTrees() { SetHoldersActive(false); }  // shows every part

  void InitialiseBoundingBox(const engine::SceneObject& box);
  void ToggleBoxContainer();  // only after InitialiseBoundingBox

 private:
  // Its QuadTreeManager is being destroyed. Unbinds the grip for all models, until the next Initialise.
  void Destroy(engine::SceneObject* holder);
  void InitialisePlayerSurrounds();
  void AddGrid(const engine::Bounds& modelBounds, engine::SceneObject& modelRoot, bool isBaseScenery, int cellSize);
  void SetHoldersActive(bool isActive);

  // Size classes, in metres: the model's diagonal, the cell's edge, the largest outer radius.
  float smallTransitioningLimit_ = 50, largeTransitioningLimit_ = 150;
  int smallTransitioningSize_ = 2, mediumTransitioningSize_ = 5, largeTransitioningSize_ = 10;
  float smallOuterRadiusLimit_ = 20, mediumOuterRadiusLimit_ = 50, largeOuterRadiusLimit_ = 100;

  float innerSphereSize_ = 3.5f, outerSphereSize_ = 5;
  std::vector<engine::Ref<engine::SceneObject>> quadTreeHolders_;
  engine::Ref<engine::SphereCollider> innerSphere_, outerSphere_;
  engine::Ref<engine::SceneObject> boxContainer_;
  bool hasGripEvent_ = false;
};

using BaseTransitionHandler = TransitionHandler;

}  // namespace brindlow
