#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/DynamicRenderable.h"

namespace engine {

struct ParticleSettings {
  RECORD(ParticleSettings);
  float rate = 10;          // new ones a second
  float lifetime = 1;       // seconds
  float speed = 1;          // metres a second
  float spread = 15;        // degrees off the forward direction, at most
  float startSize = 0.02f;  // metres
  float endSize = 0.02f;
  Color startColor;
  Color endColor{1, 1, 1, 0};
  Vec3 acceleration{0};  // metres a second, each second
  int maximum = 1000;
};

// Small pictures that fly out from the owner's place along its forward direction. Needs a material, of the
// "Particle" shader.
// In no scene yet.
class ParticleSystem : public DynamicRenderable {
  RECORD(ParticleSystem);
  const ParticleSettings& GetSettings() const { return settings_; }
  void SetSettings(const ParticleSettings& settings);

  bool IsPlaying() const { return isPlaying_; }
  void Play() { isPlaying_ = true; }
  void Stop() { isPlaying_ = false; }  // those in the air fly on
  void Clear();
  void Emit(int count);
  int Count() const { return static_cast<int>(particles_.size()); }

  void UpdateMesh() override;

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  struct Particle {
    Vec3 position;
    Vec3 velocity;
    float age;
  };
  void Fly(float seconds);

  ParticleSettings settings_;
  std::vector<Particle> particles_;
  float due_ = 0;
  uint32_t random_ = 1;
  bool isPlaying_ = true;
  bool changed_ = false;
};

}  // namespace engine
