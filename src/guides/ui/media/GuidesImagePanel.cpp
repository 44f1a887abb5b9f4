/*
 * Puts a title and a sprite on the panel, with the sprite also on the second image if there is
 * one, and then fits the panel to it.
 */
#include "guides/ui/media/GuidesImagePanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/ui/media/FitMediaFrame.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesImagePanel, FIELD(image_).Required(), FIELD(secondaryImage_), FIELD(titleText_).Required())

void GuidesImagePanel::Initialise(const std::shared_ptr<Sprite>& sprite, const std::string& title) {
  constexpr float kLeastWidth = 500;
  titleText_->SetText(title);
  image_->SetSprite(sprite);
  if (secondaryImage_) secondaryImage_->SetSprite(sprite);
  // The sprite must not be null, as its size is read here.
  FitMediaFrame(*image_, sprite->Size(), kLeastWidth);
}

}  // namespace brindlow
