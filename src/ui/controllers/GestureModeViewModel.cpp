/*
 * Polls the current gesture in each update and puts the matching sprite on the icon, with the
 * badge shown only for a gesture that has one.
 */
#include "ui/controllers/GestureModeViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "input/gestures/GestureManager.h"

namespace brindlow {

COMPONENT(GestureModeViewModel, FIELD(badge_).Required(), FIELD(icon_).Required(), FIELD(followSprite_),
          FIELD(revolveSprite_), FIELD(rotateSprite_), FIELD(zoomSprite_))

std::shared_ptr<engine::Sprite> GestureModeViewModel::SpriteOfGesture() const {
  // A missing gesture manager counts as no gesture, which gives a null sprite like the gestures
  // not listed here.
  switch (GestureManager::Instance ? GestureManager::Instance->CurrentGesture() : GestureAction::None) {
    case GestureAction::Zoom:
      return zoomSprite_;
    case GestureAction::RotateHV:
      return rotateSprite_;
    case GestureAction::RotateAboutY:
      return revolveSprite_;
    case GestureAction::Follow:
      return followSprite_;
    default:
      return nullptr;
  }
}

void GestureModeViewModel::OnUpdate() {
  const auto sprite = SpriteOfGesture();
  // The icon's own sprite is the record of what is shown.
  if (sprite == icon_->Sprite()) return;
  icon_->SetSprite(sprite);
  badge_->SetActive(sprite != nullptr);
}

}  // namespace brindlow
