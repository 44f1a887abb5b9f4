/*
 * Fills a list row from an entry and a callback, and lets go of the element and the callback when
 * it is unlinked. A press on the visibility mark goes to the linked element through
 * PMIVisibilityMark, while a press on the expand control only runs the callback.
 */
#include "inspection/pmi/PMIElementRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "inspection/pmi/PMIVisibilityMark.h"

namespace brindlow {

COMPONENT(PMIElementRow, FIELD(pmiElementText_).Required(), FIELD(indentOffsetElement_).Required(),
          FIELD(expandState_).Required(), FIELD(expandStateImage_).Required(), FIELD(expandedSprite_).Required(),
          FIELD(collapsedSprite_).Required(), FIELD(visibilityMark_).Required(), FIELD(indentValue_),
          METHOD(OnPMIElementVisibilityPressed), METHOD(OnExpandPMIStatePresssed))

void PMIElementRow::LinkElementRow(const PMIListEntry& entry, const std::shared_ptr<PMIElement>& definition,
                                   std::function<void()> toggleExpansion) {
  constexpr int kDeepestIndent = 12;  // deeper rows would have no room for their text
  toggleExpansion_ = std::move(toggleExpansion);
  Owner().SetName(entry.element->PMIElementName());
  pmiElementText_->SetText(entry.element->PMIElementName());
  // With the initial indent of 15, depth 3 gives 45; depth 20 is held at 12 and gives 180.
  indentOffsetElement_->SetMinimum({indentValue_ * static_cast<float>(std::min(entry.depth, kDeepestIndent)), 0});
  expandState_->SetActive(entry.expandState != PMIExpandState::None);
  expandStateImage_->SetSprite(entry.expandState == PMIExpandState::Expanded ? expandedSprite_ : collapsedSprite_);
  // This shared pointer points at the element but shares ownership of the definition, so the
  // element stays valid for as long as the mark follows it.
  visibilityMark_->Follow({definition, entry.element});
}

void PMIElementRow::UnlinkElementRow() {
  toggleExpansion_ = nullptr;
  visibilityMark_->Follow(nullptr);
}

void PMIElementRow::OnPMIElementVisibilityPressed() {
  visibilityMark_->ToggleElement();
}

void PMIElementRow::OnExpandPMIStatePresssed() {
  if (const auto toggle = toggleExpansion_) toggle();  // copied first, because the call links this row again
}

}  // namespace brindlow
