/*
 * Applies one status look to a pair of images: the colour goes only to the first and the sprite
 * only to the second.
 */
#include "review/checklists/StepStatusIndicatorSettings.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"

using namespace engine;

namespace brindlow {

FIELDS(StepStatusIndicatorSettings, FIELD(Color), FIELD(Sprite))

void StepStatusIndicatorSettings::ShowOn(UiImage& colourImage, UiImage& iconImage) const {
  colourImage.SetColor(Color);
  iconImage.SetSprite(Sprite);
}

}  // namespace brindlow
