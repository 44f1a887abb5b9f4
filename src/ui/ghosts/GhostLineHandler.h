#pragma once

#include <array>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class TrailRenderer;
}

namespace brindlow {

class GhostVisuals;

// The trail that runs from a part to its ghost, along a new random curve for each run.
class GhostLineHandler : public engine::Component {
  RECORD(GhostLineHandler);

 public:
  // A point that moves with the mesh it sits on.
  struct LinePoint {
    engine::Ref<engine::SceneObject> MeshTransform;
    engine::Vec3 Vertex{0};  // in that object's frame
    engine::Vec3 GlobalPos() const { return MeshTransform ? MeshTransform->ToWorld(Vertex) : Vertex; }
  };

  // Makes the trails at the first call; looks for the two ends at each.
  void Initialise(GhostVisuals& visuals, engine::SceneObject& start, engine::SceneObject& end);
  // Runs once for each pulse, until the visuals are disabled or one of the two ends is gone.
  engine::RoutineHandle StartRun() { return StartRoutine(MovePoint()); }
  void PauseTrail();

  std::vector<engine::Vec3> DrawCurve() const;  // from the start to just short of the end

  // Of about ten vertices of each mesh below the container, the one nearest to the middle of `closestTo`.
  static LinePoint GetPointOnMesh(engine::SceneObject& meshContainer, const engine::SceneObject* closestTo);
  static engine::Vec3 DetermineCurveOffset(engine::Vec3 start, engine::Vec3 end);  // random; zero for near points
  static engine::Vec3 CubicCurve(engine::Vec3 start, engine::Vec3 control1, engine::Vec3 control2, engine::Vec3 end,
                                 float t);

  // No caller yet.
  static LinePoint GetLinePointAtRendererCentre(engine::SceneObject& rendererParent);

 private:
  engine::Routine MovePoint();
  engine::Task<> RunAlong(std::vector<engine::Vec3> curve);
  void ShowTrails(bool areShown);

  engine::Ref<GhostVisuals> visuals_;
  engine::Ref<engine::SceneObject> head_;
  std::array<engine::Ref<engine::TrailRenderer>, 2> trails_;  // the wide one, and the narrow one within it
  LinePoint start_, end_;
};

}  // namespace brindlow
