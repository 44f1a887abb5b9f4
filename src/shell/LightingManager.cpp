/*
 * Chooses a scene's lighting once, in OnStart, so a later change of the quality level isn't
 * followed.
 */
#include "shell/LightingManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Surroundings.h"
#include "shell/QualityManager.h"

namespace brindlow {

COMPONENT(LightingManager, FIELD(highQualityLights_), FIELD(ambientColour_), FIELD(qualityLevel_))

void LightingManager::OnStart() {
  const int level = QualityManager::Instance ? QualityManager::Instance->Level() : 0;
  // A smaller level is a better quality: with qualityLevel_ 1, levels 0 and 1 keep the lights and
  // level 2 loses them. Without a quality manager the level is 0.
  const bool hasGoodLights = qualityLevel_ >= level;
  if (highQualityLights_) highQualityLights_->SetActive(hasGoodLights);
  engine::Surroundings& surroundings = engine::Surroundings::Of(Owner().Scene());
  surroundings.ambient =
      hasGoodLights ? engine::Surroundings::Ambient::Flat : engine::Surroundings::Ambient::ThreeColours;
  surroundings.ambientSky = hasGoodLights ? ambientColour_ : engine::Color{1, 1, 1, 1};
}

}  // namespace brindlow
