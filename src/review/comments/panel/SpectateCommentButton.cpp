/*
 * Keeps whether a comment is being spectated and makes the button match: "Stop" with the stop icon
 * while it is, otherwise "View" with the start icon.
 */
#include "review/comments/panel/SpectateCommentButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"

using namespace engine;

namespace brindlow {

COMPONENT(SpectateCommentButton, FIELD(spectateCommentButtonText_).Required(),
          FIELD(spectateCommentButtonImage_).Required(), FIELD(startSpectateIcon_), FIELD(stopSpectateIcon_),
          METHOD(SetIsSpectating))

void SpectateCommentButton::SetIsSpectating(bool isSpectating) {
  isSpectatingComment_ = isSpectating;
  UpdateSpectatingCommentButton();
}

// Works from the stored flag alone, so repeating the call changes nothing.
void SpectateCommentButton::UpdateSpectatingCommentButton() {
  spectateCommentButtonText_->SetText(isSpectatingComment_ ? "Stop" : "View");
  spectateCommentButtonImage_->SetSprite(isSpectatingComment_ ? stopSpectateIcon_ : startSpectateIcon_);
}

}  // namespace brindlow
