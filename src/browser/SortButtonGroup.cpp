/*
 * Keeps one sort order for a list and shows it on the buttons, redrawing them after a press before
 * listeners hear of it.
 */
#include "browser/SortButtonGroup.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(SortButtonGroup, FIELD(sortNameButton_).Required(), FIELD(sortDateButton_).Required(), FIELD(sortSizeButton_),
          FIELD(sortType_), FIELD(Changed), METHOD(OnSortNameButtonPressed), METHOD(OnSortDateButtonPressed),
          METHOD(OnSortSizeButtonPressed))

void SortButtonGroup::SetHasDates(bool hasDates) {
  hasDates_ = hasDates;
  sortDateButton_->Owner().SetActive(hasDates);
  for (SortButton* button : Buttons())
    if (button) button->SetButtonUnselected();
  // Value 3, for example, gives button 1, the date, and its odd remainder means descending.
  SortButton* current = Buttons()[static_cast<int>(sortType_) / 2];
  // sortType_ is left alone here, so the date order returns with the dates.
  if (current == sortDateButton_ && !hasDates)
    sortNameButton_->SetButtonSelected();
  else if (current)
    current->SetInitialSelectedSortButton(static_cast<int>(sortType_) % 2 == 1);
}

void SortButtonGroup::Press(int key) {
  SortButton* pressed = Buttons()[key];
  pressed->OnSortButtonPressed();
  sortType_ = static_cast<brindlow::SortType>(2 * key + pressed->SortDescending());
  SetHasDates(hasDates_);
  Changed();
}

}  // namespace brindlow
