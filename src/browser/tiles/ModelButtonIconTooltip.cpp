/*
 * Keeps two sprites, a default tone and a hover flag, and redraws from them after each change.
 * Because the flag is stored apart from the sprites, new ones that arrive during hovering appear
 * at once in their hovered form.
 */
#include "browser/tiles/ModelButtonIconTooltip.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"

namespace brindlow {

COMPONENT(ModelButtonIconTooltip, FIELD(explanation_), FIELD(iconImage_))

void ModelButtonIconTooltip::SetSprites(std::shared_ptr<engine::Sprite> defaultSprite,
                                        std::shared_ptr<engine::Sprite> hoveredSprite, engine::Tone defaultTone) {
  defaultTone_ = defaultTone;
  defaultSprite_ = std::move(defaultSprite);
  alternateSprite_ = std::move(hoveredSprite);
  UpdateAppearance();
}

void ModelButtonIconTooltip::SetHovered(bool isHovered) {
  isHovered_ = isHovered;
  UpdateAppearance();
}

void ModelButtonIconTooltip::UpdateAppearance() {
  if (explanation_) explanation_->SetActive(isHovered_);
  // Until a default sprite is set the image keeps its own picture and tone, while the explanation
  // still follows the pointer.
  if (!iconImage_ || !defaultSprite_) return;
  iconImage_->SetSprite(isHovered_ ? alternateSprite_ : defaultSprite_);
  // The default tone, such as a warning, gives way to the text tone during hovering.
  iconImage_->SetTone(isHovered_ ? engine::Tone::Text : defaultTone_);
}

}  // namespace brindlow
