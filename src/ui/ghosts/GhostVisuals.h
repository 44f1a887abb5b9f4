#pragma once

#include <optional>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/ghosts/GhostLineHandler.h"
#include "ui/ghosts/GhostMatHandler.h"

namespace brindlow {

// On the root of a ghost, a see-through copy that shows where a part must go. Its materials pulse, and with each
// pulse a trail runs from the part to the ghost. Only what lies on the layer "CADModel" takes part.
class GhostVisuals : public engine::Component {
  RECORD(GhostVisuals);

 public:
  using Requires = engine::Companions<GhostLineHandler, GhostMatHandler>;

  bool StartPulse = false;  // for one frame as each pulse begins
  bool VisualsEnabled = false;
  float SinTime = 0;  // the pulse's phase, from 0 to 1 and back

  // Gives the renderers materials of their own; starts nothing. With `useGhostGlowPulse` they also glow.
  void Initialise(engine::SceneObject& start, engine::SceneObject& end, bool useGhostGlowPulse);
  // Starts pulse and trail anew. The trail's ends are looked for again only when `start` is another object.
  void EnableVisuals(engine::SceneObject& start, engine::SceneObject& end);
  void DisableVisuals();
  void EnableLine();
  void DisableLine();

  void SetAllCollidersActiveState(bool areActive);
  engine::Vec3 GhostPosition() const;  // the middle of the root's own mesh, or else the root's position

 protected:
  void OnEnable() override;

 private:
  void RestartPulse();
  engine::Routine CalculateSineTime();
  void AcquireColliders();
  GhostLineHandler& Line() const { return *Owner().Get<GhostLineHandler>(); }

  engine::RoutineHandle pulse_, line_;
  std::optional<std::vector<engine::Ref<engine::Collider>>> colliders_;
  engine::Ref<engine::SceneObject> start_;
};

}  // namespace brindlow
