#pragma once

#include <memory>

#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {

class Material;
class Scene;

// The sky and the light from all sides. Each scene has its own; those of the active scene are drawn.
struct Surroundings {
  RECORD(Surroundings);
  // With a "Skybox/…" shader. None: the bright studio, which is also what metals mirror.
  std::shared_ptr<Material> sky;

  enum class Ambient { ThreeColours, Flat } ambient = Ambient::ThreeColours;
  Color ambientSky{0.72f, 0.74f, 0.77f};  // also the colour of flat light
  Color ambientHorizon{0.66f, 0.66f, 0.66f};
  Color ambientGround{0.46f, 0.45f, 0.43f};
  float ambientIntensity = 1;
  float reflectionIntensity = 1;

  static Surroundings& Of(const Scene& scene);  // stay until the scene's end
  static Surroundings& Active();                // the active scene's; defaults without one
};
ENUM_NAMES(Surroundings::Ambient, ThreeColours, Flat)

}  // namespace engine
