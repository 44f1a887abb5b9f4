#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "guides/model/IStepMonitor.h"
#include "guides/objects/Shape.h"

namespace engine {
class Material;
}

namespace brindlow {

class GuideShape;

// Keeps the shape library, makes a guide's shapes from it, and fades them in on every step.
class ShapesManager : public engine::Component, public IStepMonitor {
  RECORD(ShapesManager);

 public:
  using Materials = std::vector<std::shared_ptr<engine::Material>>;
  static inline engine::Ref<ShapesManager> Instance;

  engine::Event<bool> OnFadeRoutineChange;  // true as a fade begins, false as it ends

  const std::vector<Shape>& ShapeLibrary() const { return library_; }
  const Shape* FindShape(std::string_view name) const;  // or none

  GuideShape* LoadNewShape(const Shape& shape);
  GuideShape* LoadShapeFromData(const Shape& shape, int instanceIndex);
  void LoadStartingShapes();  // in slices; those that the library lacks are skipped
  bool StartingShapesLoaded() const { return startingShapesLoaded_; }
  void UnloadAllShapes();

  float FadeProgress() const { return fadeProgress_; }
  void AddMaterialToList(const std::shared_ptr<engine::Material>& material);  // an area's own

  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid stepId) override;

  // No caller yet.
  const Materials& ShapeMaterials() const { return shapeMaterials_; }
  const Materials& AreaMaterials() const { return areaMaterials_; }

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  engine::Routine ManageShapeLoad();
  engine::Routine FadeMaterialsIn();
  void ShowFade(float progress);

  engine::Ref<engine::SceneObject> shapeContainer_;
  std::vector<Shape> library_;
  Materials shapeMaterials_, areaMaterials_, lineMaterials_;

  size_t authoredAreaMaterials_ = 0;  // how many the scene gave
  float fadeProgress_ = 1;
  engine::RoutineHandle loading_, fade_;
  bool startingShapesLoaded_ = false;
};

}  // namespace brindlow
