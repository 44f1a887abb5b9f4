/*
 * Gives a menu cell its icon, label, colours, tooltip and pointer feedback, and connects it with
 * its row. Initialise takes effect once, from OnWake or from the row's listing, whichever comes
 * first, and ends in OnInitialise for derived cells. The link set by SetLinkedRow carries the ways
 * back: hiding the cell tells the row's quick slot, and RemoveSelectable passes the removal to the
 * row. Hover and tap feedback depend on the CanvasGroup that SetInteractable works on.
 */
#include "ui/menu/InteractionMenuSelectable.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "ui/menu/InteractionMenuRow.h"
#include "ui/menu/MenuCell.h"
#include "ui/menu/QuickSelectableHandler.h"
#include "ui/tooltips/TooltipManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(InteractionMenuSelectable, FIELD(isQuickSelectable_), FIELD(selectableIconImage_).Required(),
          FIELD(selectableNameText_), FIELD(backgroundImage_), FIELD(ignoreIconColorChanges_),
          FIELD(secondaryIconImage_), FIELD(useNegativeColorForSecondary_), FIELD(hasTooltip_), FIELD(tooltipName_),
          FIELD(tooltipDescription_), METHOD(SetInteractable), METHOD(SetSelectableActiveState))

void InteractionMenuSelectable::Initialise() {
  if (std::exchange(hasInitialised_, true)) return;
  if (selectableNameText_) name_ = selectableNameText_->Text();
  // Takes over the sprite that the image was given, so SelectableSprite() matches the image from
  // the start. OnInitialise comes after it, so a derived cell can replace the icon there, as
  // InteractionMenuToggle does.
  SetIconSprite(selectableIconImage_->Sprite());
  OnInitialise();
}

InteractionMenuRow* InteractionMenuSelectable::LinkedMenuRow() const {
  return linkedRow_;
}

void InteractionMenuSelectable::SetLinkedRow(InteractionMenuRow* row) {
  linkedRow_ = row;
}

UiImage* InteractionMenuSelectable::SecondaryIconImage() const {
  return secondaryIconImage_;
}

UiText* InteractionMenuSelectable::NameText() const {
  return selectableNameText_;
}

void InteractionMenuSelectable::RemoveSelectable() {
  // A cell without a row stays as it is. With one, the row destroys the cell, so callers shouldn't
  // go on using it.
  if (linkedRow_) linkedRow_->RemoveSelectable(this);
}

void InteractionMenuSelectable::SetIconSprite(std::shared_ptr<Sprite> sprite) {
  iconSprite_ = std::move(sprite);
  MenuCell::SetIcon(*selectableIconImage_, iconSprite_);
}

void InteractionMenuSelectable::SetTextElements(const std::string& tooltipName, const std::string& tooltipDescription,
                                                const std::string& selectableName) {
  if (!tooltipName.empty()) tooltipName_ = tooltipName;
  if (!tooltipDescription.empty()) tooltipDescription_ = tooltipDescription;
  if (!selectableName.empty() && selectableNameText_) selectableNameText_->SetText(selectableName);
}

void InteractionMenuSelectable::SetInteractable(bool isInteractable) {
  MenuCell::SetInteractable(*Owner().Get<CanvasGroup>(), isInteractable);
}

void InteractionMenuSelectable::SetSelectableActiveState(bool isActive) {
  Owner().SetActive(isActive);
  if (isActive || !linkedRow_) return;
  if (QuickSelectableHandler* slot = linkedRow_->LinkedQuickSelectable()) slot->RowSelectableDisabled(this);
}

void InteractionMenuSelectable::SetColors(const ColorPalette& palette) {
  if (backgroundImage_) MenuCell::SetBackground(*backgroundImage_, palette.BackgroundColor);
  if (selectableNameText_) selectableNameText_->SetColor(palette.IconColor);
  // The flag keeps both icons as they are, while background and label have already taken the
  // palette's colours.
  if (ignoreIconColorChanges_) return;
  selectableIconImage_->SetColor(palette.IconColor);
  if (secondaryIconImage_)
    secondaryIconImage_->SetColor(useNegativeColorForSecondary_ ? palette.HighlightNegative
                                                                : palette.HighlightPositive);
}

void InteractionMenuSelectable::SetRectSize(Vec2 size) {
  MenuCell::SetSize(Owner(), size);
}

void InteractionMenuSelectable::OnPointerEnter(const PointerEvent& event) {
  if (!IsInteractable()) return;
  MenuCell::PlayHoverFeedback(Owner(), event);
  if (hasTooltip_ && TooltipManager::Instance) TooltipManager::Instance->ShowTooltipOnSelectable(this);
}

void InteractionMenuSelectable::OnPointerExit(const PointerEvent&) {
  // Not tied to IsInteractable(), because the cell may have been switched off while its tooltip
  // was showing.
  MenuCell::HideTooltip();
}

void InteractionMenuSelectable::OnPointerClick(const PointerEvent&) {
  if (IsInteractable()) MenuCell::PlayTap(Owner());
}

}  // namespace brindlow
