/*
 * Conducts a ghost: it times the pulse and switches the trail and the material animation on and
 * off. Initialise must come first, as it prepares both handlers; EnableVisuals and DisableVisuals
 * then start and stop the routines. The handlers read the public flags StartPulse and
 * VisualsEnabled through their reference to this object.
 */
#include "ui/ghosts/GhostVisuals.h"

#include <numbers>

#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"

namespace brindlow {

using engine::SceneObject;

COMPONENT(GhostVisuals)

void GhostVisuals::Initialise(SceneObject& start, SceneObject& end, bool useGhostGlowPulse) {
  VisualsEnabled = false;
  // Remembered so that EnableVisuals with the same start skips the search for the trail's ends.
  start_ = &start;
  Line().Initialise(*this, start, end);
  Owner().Get<GhostMatHandler>()->Initialise(*this, useGhostGlowPulse);
  AcquireColliders();
}

void GhostVisuals::OnEnable() {
  // RestartPulse starts nothing on an inactive ghost, so the pulse is started here once it becomes
  // active.
  RestartPulse();
}

void GhostVisuals::EnableVisuals(SceneObject& start, SceneObject& end) {
  if (VisualsEnabled) DisableVisuals();
  if (start_.Get() != &start) {
    Line().Initialise(*this, start, end);
    start_ = &start;
  }
  RestartPulse();
  EnableLine();
  // MovePoint checks this flag after a run and not before, so setting it last does not end the
  // loop.
  VisualsEnabled = true;
}

void GhostVisuals::DisableVisuals() {
  // Stopping the routine during the one frame of StartPulse would otherwise leave it true.
  VisualsEnabled = StartPulse = false;
  SinTime = 0;
  pulse_.Stop();
  DisableLine();
}

void GhostVisuals::EnableLine() {
  line_.Stop();  // two runs would move the same trail
  if (Owner().IsActiveInHierarchy()) line_ = Line().StartRun();
}

void GhostVisuals::DisableLine() {
  line_.Stop();
  // A stopped run no longer hides its own trail.
  Line().PauseTrail();
}

void GhostVisuals::RestartPulse() {
  pulse_.Stop();
  if (Owner().IsActiveInHierarchy()) pulse_ = StartRoutine(CalculateSineTime());
}

// A pulse is one arch of sin², followed by a pause.
engine::Routine GhostVisuals::CalculateSineTime() {
  constexpr float kPulseSeconds = std::numbers::pi_v<float>, kPauseSeconds = 1;
  while (IsEnabled()) {
    StartPulse = true;
    co_await engine::NextFrame();
    StartPulse = false;
    for (float time = engine::Clock::Step(); time < kPulseSeconds && IsEnabled(); time += engine::Clock::Step()) {
      SinTime = std::sin(time) * std::sin(time);
      co_await engine::NextFrame();
    }
    // The loop ends near zero, not exactly on it.
    SinTime = 0;
    if (IsEnabled()) co_await engine::Seconds(kPauseSeconds);
  }
}

void GhostVisuals::AcquireColliders() {
  // An empty result is remembered too, so the search runs once; colliders added later are not
  // found.
  if (colliders_) return;
  const auto found = Owner().GetAllBelow<engine::Collider>(engine::Reach::InactiveToo);
  colliders_.emplace(found.begin(), found.end());
}

void GhostVisuals::SetAllCollidersActiveState(bool areActive) {
  AcquireColliders();
  for (const auto& collider : *colliders_)
    if (collider) collider->SetEnabled(areActive);
}

engine::Vec3 GhostVisuals::GhostPosition() const {
  const auto* renderer = Owner().Get<engine::MeshRenderer>();
  return renderer ? renderer->WorldBounds().Centre() : Owner().Position();
}

}  // namespace brindlow
