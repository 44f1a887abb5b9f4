/*
 * Binds the rows of the filter to their entries. A press changes only the entry; the entry's event
 * then updates the picture, so a row also follows changes that were made elsewhere, such as those
 * for a whole category.
 */
#include "inspection/metadata/FilteringRows.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"

namespace brindlow {

COMPONENT(FilteringRowCategory, FIELD(dataText_).Required(), FIELD(toggleOnImage_).Required(),
          FIELD(allOnSprite_).Required(), FIELD(allOffSprite_).Required(), FIELD(mixedSprite_).Required(),
          METHOD(OnRowButtonPressed))
COMPONENT(FilteringRowData, BASE(StripedRow), FIELD(dataText_).Required(), FIELD(toggleOnImage_).Required(),
          METHOD(OnRowButtonPressed))

void FilteringRowCategory::Initialise(std::shared_ptr<FilteringInfoCategory> category) {
  // Rows are reused, so the old subscription has to go: otherwise the former category would still
  // change this row's picture.
  if (linkedFilteringCategory_) linkedFilteringCategory_->CompoundVisibilityStateChanged.RemoveAll(this);
  linkedFilteringCategory_ = category;
  category->CompoundVisibilityStateChanged.Add(this, &FilteringRowCategory::SetVisibilityState);
  dataText_->SetText(category->CategoryName());
  // The event reports only changes, so the present state is fetched once by hand.
  SetVisibilityState(category->GetCompoundVisibilityState());
}

void FilteringRowCategory::OnRowButtonPressed() {
  FilteringInfoCategory& category = *linkedFilteringCategory_;
  // Mixed counts as not hidden: the first press hides all fields, and the second shows them all.
  category.SetAllStates(category.GetCompoundVisibilityState() == CategoryVisibilityState::AllOff);
}

void FilteringRowCategory::SetVisibilityState(CategoryVisibilityState state) {
  using enum CategoryVisibilityState;
  toggleOnImage_->SetSprite(state == AllOn ? allOnSprite_ : state == AllOff ? allOffSprite_ : mixedSprite_);
  toggleOnImage_->SetTone(state == AllOff ? engine::Tone::TextFaint : engine::Tone::Accent);
}

void FilteringRowData::Initialise(std::shared_ptr<FilteringInfoData> entry) {
  // This also prevents a double subscription when the row is given the same entry again.
  if (linkedData_) linkedData_->VisibleStateChanged.RemoveAll(this);
  linkedData_ = entry;
  entry->VisibleStateChanged.Add(this, &FilteringRowData::SetVisibilityState);
  dataText_->SetText(entry->ItemKey());
  SetVisibilityState(entry->Visible());
}

void FilteringRowData::OnRowButtonPressed() {
  linkedData_->SetVisibleState(!linkedData_->Visible(), true);
}

void FilteringRowData::SetVisibilityState(bool isVisible) {
  toggleOnImage_->SetActive(isVisible);
}

}  // namespace brindlow
