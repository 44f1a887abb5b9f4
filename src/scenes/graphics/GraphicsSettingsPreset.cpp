/*
 * Registers the fields that presets are stored with, and tests a preset's numbers against fixed
 * ranges and steps.
 */
#include "scenes/graphics/GraphicsSettingsPreset.h"

#include <cmath>

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

FIELDS(GraphicsSettingsPreset, FIELD(AntiAliasing), FIELD(SmallMeshScreenPercentage), FIELD(CastShadows),
       FIELD(ShadowCastDistance), FIELD(UseSoftShadows), FIELD(ShadowQuality), FIELD(Vsync), FIELD(FrameRateLimit),
       FIELD(EyeTextureResolutionScale))
FIELDS(AuthoredGraphicsPreset, BASE(GraphicsSettingsPreset), FIELD(Name), FIELD(Index))

bool MultipleOfWithinRange::Allows(float value) const {
  // The remainder must be exactly zero: with a divisor of 0.5, 2.5 passes and 2.3 does not. Both
  // ends of the range are allowed.
  return value >= MinValue && value <= MaxValue && std::fmod(value, Divisor) == 0;
}

// Frame rate limit and eye texture scale are not checked here.
bool GraphicsSettingsPreset::MeetsConstraints() const {
  constexpr MultipleOfWithinRange kSmallMesh{SmallMeshScreenPercentageIncrement, 0, 5};
  constexpr MultipleOfWithinRange kShadowDistance{ShadowCastDistanceIncrement, 0, 150};
  return AntiAliasing >= 0 && AntiAliasing <= 3 && ShadowQuality >= 0 && ShadowQuality <= 2 &&
         kSmallMesh.Allows(SmallMeshScreenPercentage) && kShadowDistance.Allows(ShadowCastDistance);
}

}  // namespace brindlow
