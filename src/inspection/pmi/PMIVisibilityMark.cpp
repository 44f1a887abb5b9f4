/*
 * Shows the visibility state of one element and passes presses on to it. ToggleElement doesn't
 * touch the image, which changes when the element reports its new state.
 */
#include "inspection/pmi/PMIVisibilityMark.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"

namespace brindlow {

using State = PMIElementVisibilityState;

COMPONENT(PMIVisibilityMark, FIELD(toggleOnImage_).Required(), FIELD(allOnSprite_).Required(),
          FIELD(mixedSprite_).Required())

void PMIVisibilityMark::Follow(std::shared_ptr<PMIElement> element) {
  // The old element can outlive this link, so the handler is removed before the pointer is
  // replaced.
  if (element_) element_->ElementVisibilityStateChanged.RemoveAll(this);
  element_ = std::move(element);
  if (element_) element_->ElementVisibilityStateChanged.Add(this, &PMIVisibilityMark::PMIElementVisibilityStateChanged);
  // Applies the present state at once instead of waiting for the next change; having no element
  // counts as Off.
  PMIElementVisibilityStateChanged(element_ ? element_->ElementVisibilityState() : State::Off);
}

void PMIVisibilityMark::ToggleElement() {
  if (element_) element_->Toggle();
}

void PMIVisibilityMark::PMIElementVisibilityStateChanged(State state) {
  toggleOnImage_->Owner().SetActive(state != State::Off);
  if (state != State::Off) toggleOnImage_->SetSprite(state == State::On ? allOnSprite_ : mixedSprite_);
}

}  // namespace brindlow
