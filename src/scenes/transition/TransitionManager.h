#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Material;
}

namespace brindlow {

class TransitionHandler;

// Room transition draws a large model in full only near the user, as boxes further away, and beyond that not at all.
// This is its entry point in a scene; a newer one replaces the one before.
class TransitionManager : public engine::Component {
  RECORD(TransitionManager);

 public:
  static constexpr float kEverythingRadius = 5000;  // of both spheres while room transition is switched off
  static inline engine::Ref<TransitionManager> Instance;

  // Lays a grid of cells over the model; a large one takes some frames.
  void Initialise(const engine::Bounds& modelBounds, engine::SceneObject& modelRoot, bool isBaseScenery = false);
  void ActivateQuadTrees();
  void DisableQuadTrees();  // shows every part
  void EnableQuadTrees();
  void UpdateSpheres(float innerRadius, float outerRadius);
  void InitialiseBoundingBox(const engine::SceneObject& box);
  engine::SceneObject* GetTransitionHandlerTransform() const;

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<TransitionHandler> transitionHandler_;
  std::shared_ptr<engine::Material> transitionerBoxMaterial_;
};

}  // namespace brindlow
