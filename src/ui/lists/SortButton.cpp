/*
 * Keeps one sort button's direction and selection, and shows them through a sprite and the colour
 * of the button image. Each action runs the one-time setup first, directly or through another, so
 * it may be called before the component has woken. Pressing the button that is already selected
 * reverses the direction; pressing another one selects it with the direction it last had.
 */
#include "ui/lists/SortButton.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "ui/UIHelpers.h"

namespace brindlow {

COMPONENT(SortButton, FIELD(directionImage_).Required(), FIELD(upSprite_), FIELD(downSprite_), FIELD(unselectedAlpha_),
          FIELD(buttonImage_).Required(), FIELD(sortDescending_), METHOD(OnSortButtonPressed),
          METHOD(SetButtonSelected), METHOD(SetButtonUnselected), METHOD(DeactivateButton))

void SortButton::OnWake() {
  Initialise();
}

void SortButton::Initialise() {
  if (hasInitialised_) return;
  hasInitialised_ = true;
  ShowDirection();
  // The image's own colour is taken as the selected one, so it has to be read before the dimmed
  // colour is written. A second run would read the dimmed colour instead.
  selectedColor_ = buttonImage_->Color();
  unselectedColor_ = UIHelpers::GetColorWithAlpha(selectedColor_, unselectedAlpha_);
  buttonImage_->SetColor(unselectedColor_);
}

void SortButton::ShowDirection() {
  directionImage_->SetSprite(sortDescending_ ? downSprite_ : upSprite_);
}

void SortButton::OnSortButtonPressed() {
  Initialise();
  if (isCurrentSelection_) sortDescending_ = !sortDescending_;
  SetButtonSelected();
}

void SortButton::SetButtonSelected() {
  Initialise();
  isCurrentSelection_ = true;
  ShowDirection();
  buttonImage_->SetColor(selectedColor_);
}

void SortButton::SetButtonUnselected() {
  Initialise();
  isCurrentSelection_ = false;
  buttonImage_->SetColor(unselectedColor_);
}

void SortButton::SetInitialSelectedSortButton(bool sortDescending) {
  Initialise();
  sortDescending_ = sortDescending;
  SetButtonSelected();
}

void SortButton::DeactivateButton() {
  SetButtonUnselected();
  Owner().SetActive(false);
}

}  // namespace brindlow
