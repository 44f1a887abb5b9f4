/*
 * Keeps a list of flying particles and turns it into a mesh of small quads. Each late update first
 * ages and moves those in the air, then emits the new ones that are due. Whatever alters the list
 * or the settings sets changed_, and UpdateMesh builds the vertices again only when it finds that
 * flag set.
 */
#include "engine/render/ParticleSystem.h"

#include <glm/gtc/constants.hpp>

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace engine {

FIELDS(ParticleSettings, FIELD(rate), FIELD(lifetime), FIELD(speed), FIELD(spread), FIELD(startSize), FIELD(endSize),
       FIELD(startColor), FIELD(endColor), FIELD(acceleration), FIELD(maximum))
COMPONENT(ParticleSystem, BASE(Renderable), FIELD(settings_), FIELD(isPlaying_), METHOD(Play), METHOD(Stop))

namespace {

float Random(uint32_t& state) {  // 0..1
  // The sum wraps at 32 bits. The low bits of such a generator repeat soonest, so the lowest 8 are
  // dropped; the other 24 fit a float exactly, and the result stays below 1.
  state = state * 1664525 + 1013904223;
  return static_cast<float>(state >> 8) / (1 << 24);
}

}  // namespace

void ParticleSystem::OnEnable() {
  // Particles are kept in world coordinates, so those in the air don't follow the owner when it
  // moves.
  SetInWorldSpace(true);
  DynamicRenderable::OnEnable();
  SetCastsShadows(false);
}

void ParticleSystem::SetSettings(const ParticleSettings& settings) {
  settings_ = settings;
  changed_ = true;
}

void ParticleSystem::Clear() {
  particles_.clear();
  changed_ = true;
}

void ParticleSystem::Emit(int count) {
  // The owner's pose is read when particles are emitted and doesn't affect them afterwards. At the
  // maximum the loop ends, and the rest of `count` is dropped.
  const Quat rotation = Owner().Rotation();
  const float slope = std::cos(glm::radians(settings_.spread));
  for (int i = 0; i < count && Count() < settings_.maximum; ++i) {
    // Equal steps in height cut equal areas from a sphere, so directions spread evenly over the
    // cap around +Z. With a spread of 15 degrees, slope is 0.966 and height lies between that and
    // 1.
    const float height = 1 - Random(random_) * (1 - slope), angle = Random(random_) * glm::two_pi<float>();
    const float out = std::sqrt(std::max(1 - height * height, 0.0f));
    const Vec3 direction = rotation * Vec3(std::cos(angle) * out, std::sin(angle) * out, height);
    particles_.push_back({Owner().Position(), direction * settings_.speed, 0});
    changed_ = true;
  }
}

void ParticleSystem::Fly(float seconds) {
  if (particles_.empty()) return;
  changed_ = true;
  for (Particle& particle : particles_) {
    particle.age += seconds;
    // Velocity changes before position, so the new speed already counts for this step.
    particle.velocity += settings_.acceleration * seconds;
    particle.position += particle.velocity * seconds;
  }
  std::erase_if(particles_, [&](const Particle& particle) { return particle.age >= settings_.lifetime; });
}

void ParticleSystem::OnLateUpdate() {
  const float step = Clock::Step();
  // Flying comes before emitting, so new particles are first drawn at their starting place with
  // age 0.
  Fly(step);
  if (!isPlaying_) return;
  // The fraction is carried over: at 10 a second and steps of 0.016 s, due_ reaches 1.12 in the
  // seventh frame, which emits one and leaves 0.12.
  due_ += settings_.rate * step;
  const auto count = static_cast<int>(due_);
  due_ -= static_cast<float>(count);
  Emit(count);
}

void ParticleSystem::UpdateMesh() {
  if (!std::exchange(changed_, false)) return;
  vertices_.clear();
  indices_.clear();
  const auto mix = [](float a, float b, float share) { return a + (b - a) * share; };
  for (const Particle& particle : particles_) {
    // With a lifetime of 0, a particle is still drawn once at its starting look, until the next
    // Fly removes it.
    const float share = settings_.lifetime > 0 ? particle.age / settings_.lifetime : 0;
    const float half = std::max(mix(settings_.startSize, settings_.endSize, share), 1e-6f) / 2;
    const Color &start = settings_.startColor, &end = settings_.endColor;
    const Color32 color = ToColor32({mix(start.r, end.r, share), mix(start.g, end.g, share), mix(start.b, end.b, share),
                                     mix(start.a, end.a, share)});
    const auto first = static_cast<uint32_t>(vertices_.size());
    // All four vertices have the particle's position and differ only in the corner offset.
    for (Vec2 corner : {Vec2(-half, -half), Vec2(half, -half), Vec2(-half, half), Vec2(half, half)})
      vertices_.push_back({particle.position, {}, {}, corner, color});
    indices_.insert(indices_.end(), {first, first + 2, first + 1, first + 1, first + 2, first + 3});
  }
  Draw("Particles", std::max(settings_.startSize, settings_.endSize));
}

}  // namespace engine
