/*
 * Aims the beams at the container again whenever its scale changes. OnUpdate notices the change
 * and starts SetBeams, which disables the component, adjusts the stopped beams and enables it
 * again; OnEnable then starts them after a short delay. The remembered scale begins at 0, so a
 * container of any other scale gets its beams aimed on the first update.
 */
#include "experiences/snapshots/figure/AvatarEyeBeamBehaviour.h"

#include "engine/data/Fields.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

using engine::ParticleSystem;

COMPONENT(AvatarEyeBeamBehaviour, METHOD(StartBeams), METHOD(StopBeams), METHOD(RecalculateBeams))

void AvatarEyeBeamBehaviour::OnWake() {
  for (ParticleSystem* beam : SceneObjectExtensions::GetComponentsInDirectChildren<ParticleSystem>(&Owner()))
    beams_.emplace_back(beam);
  if (Owner().Parent()) container_ = Owner().Parent()->Parent();
}

void AvatarEyeBeamBehaviour::OnEnable() {
  constexpr float kDelaySeconds = 0.1f;
  CallAfter(kDelaySeconds, [this] { StartBeams(); });
}

void AvatarEyeBeamBehaviour::OnUpdate() {
  if (ContainerScale() != previousScale_) RecalculateBeams();
}

void AvatarEyeBeamBehaviour::StartBeams() {
  // The delayed call from OnEnable may arrive while SetBeams has the component disabled, and must
  // not start beams that are being adjusted.
  if (!IsEnabled()) return;
  for (ParticleSystem* beam : beams_)
    if (beam) beam->Play();
}

void AvatarEyeBeamBehaviour::StopBeams() {
  for (ParticleSystem* beam : beams_)
    if (beam) beam->Stop();
}

void AvatarEyeBeamBehaviour::RecalculateBeams() {
  if (container_ && Owner().IsActiveInHierarchy() && !setting_.IsRunning()) setting_ = StartRoutine(SetBeams());
}

engine::Routine AvatarEyeBeamBehaviour::SetBeams() {
  struct Paused {  // destroyed even when the routine is stopped
    engine::Ref<Component> component;
    ~Paused() {
      if (component) component->SetEnabled(true);
    }
  };
  // Without this guard, a routine stopped halfway would leave the component disabled.
  const Paused paused{this};
  SetEnabled(false);
  StopBeams();
  co_await engine::NextFrame();
  if (!container_) co_return;
  // Read after the wait, so that a change during that frame is included and doesn't start another
  // round.
  previousScale_ = ContainerScale();
  // A distance of 2 at scale 1 gives 2 + 0.4 + 0.1 = 2.5, which Aim turns into a lifetime of 25
  // seconds.
  const float length = glm::distance(Owner().Position(), container_->Position()) + 0.4f + previousScale_ * 0.1f;
  for (ParticleSystem* beam : beams_)
    if (beam) Aim(*beam, length);
  co_await engine::NextFrame();
}

void AvatarEyeBeamBehaviour::Aim(ParticleSystem& beam, float length) {
  constexpr float kSecondsPerMetre = 10;
  engine::ParticleSettings settings = beam.GetSettings();
  settings.lifetime = kSecondsPerMetre * length;
  // Removes particles that still have the old lifetime and direction.
  beam.Clear();
  beam.SetSettings(settings);
  // Turns each beam inwards by its sideways offset: an x of 0.03 at length 2.5 gives about 0.012
  // radians, so -0.69 degrees.
  beam.Owner().SetLocalAngles({0, -glm::degrees(std::sin(beam.Owner().LocalPosition().x / length)), 0});
}

}  // namespace brindlow
