/*
 * Shows a toggle's state in a menu cell through its sprite, its text or an outline, and passes
 * changes on. A change asked for in code starts in SetToggleState, which marks it as requested and
 * sets the linked Toggle; other changes start at the Toggle itself. Both are handled in
 * OnInteractionMenuToggleValueChanged, which redraws the cell, then tells the row, then the toggle
 * group, and raises Changed last.
 */
#include "ui/menu/InteractionMenuToggle.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/InteractionMenuRow.h"
#include "ui/menu/QuickSelectableHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(InteractionMenuToggle, BASE(InteractionMenuSelectable), FIELD(toggleType_), FIELD(interactionToggleGroupKey_),
          FIELD(setToggleOffWhenRowTurnedOff_), FIELD(toggleOnSprite_), FIELD(toggleOffSprite_), FIELD(stringSwapText_),
          FIELD(toggleOnString_), FIELD(toggleOffString_), FIELD(outlineImage_), FIELD(Changed),
          METHOD(OnInteractionMenuToggleValueChanged))

bool InteractionMenuToggle::HasOutline() const {
  return toggleType_ == ToggleType::Outline || toggleType_ == ToggleType::SpriteSwapOutline;
}

bool InteractionMenuToggle::SwapsSprite() const {
  return toggleType_ != ToggleType::Outline && toggleType_ != ToggleType::StringSwap;
}

bool InteractionMenuToggle::SwapsString() const {
  return toggleType_ == ToggleType::StringSwap || toggleType_ == ToggleType::BothSwap;
}

const std::shared_ptr<Sprite>& InteractionMenuToggle::GetSpriteForCurrentToggleState() const {
  return IsOn() ? toggleOnSprite_ : toggleOffSprite_;
}

const std::string& InteractionMenuToggle::GetStringForCurrentToggleState() const {
  return IsOn() ? toggleOnString_ : toggleOffString_;
}

void InteractionMenuToggle::OnInitialise() {
  // The swapped text may be the name label itself, which has to stay visible in types that don't
  // swap text.
  if (stringSwapText_ && stringSwapText_ != NameText()) stringSwapText_->Owner().SetActive(SwapsString());
  if (outlineImage_) outlineImage_->Owner().SetActive(HasOutline());
  ShowState();
}

void InteractionMenuToggle::ShowState() {
  if (SwapsSprite()) SetIconSprite(GetSpriteForCurrentToggleState());
  if (SwapsString() && stringSwapText_) stringSwapText_->SetText(GetStringForCurrentToggleState());
}

void InteractionMenuToggle::SetToggleState(bool isOn, bool isIgnorable) {
  Toggle* toggle = LinkedToggle();
  if (!toggle) return Log::Warning("No Toggle available on {}", Owner().Name());
  // Returning on an equal state also keeps isChangeRequested_ from being set with no change to
  // clear it; the next press would then count as requested.
  if ((isIgnorable && canIgnoreResetRequests_) || toggle->IsOn() == isOn) return;
  isChangeRequested_ = true;
  toggle->SetOn(isOn);
}

void InteractionMenuToggle::OnInteractionMenuToggleValueChanged(bool isOn) {
  Initialise();
  ShowState();
  // The mark is read and cleared before the row is told, so a change that a handler starts from
  // here on gets its own.
  TellRow(isOn, std::exchange(isChangeRequested_, false));
  if (!interactionToggleGroupKey_.empty() && InteractionMenuManager::Instance)
    InteractionMenuManager::Instance->OnGroupedTogglePressed(interactionToggleGroupKey_, this, isOn);
  // If a listener switches the toggle off while `isOn` is true, the nested call has raised
  // Changed(false), and this one stays silent.
  if (IsOn() == isOn) Changed(isOn);  // else a handler has changed it again, and that was raised
}

// A toggle that its group or a reset switches off was not used, so it doesn't take over the quick slot.
void InteractionMenuToggle::TellRow(bool isOn, bool isRequested) {
  InteractionMenuRow* row = LinkedMenuRow();
  // Switching on is reported, and so is switching off by a press. A requested switching off is
  // reported just for the quick action, whose slot has to follow it.
  if (row && (isOn || !isRequested || row->QuickAction() == this)) row->ChildTogglePressed(this, isOn);
}

void InteractionMenuToggle::SetInteractable(bool isInteractable) {
  if (Toggle* toggle = LinkedToggle()) toggle->SetInteractable(isInteractable);
  if (outlineImage_) outlineImage_->SetEnabled(isInteractable);  // it would shine through the dimmed cell
  InteractionMenuSelectable::SetInteractable(isInteractable);
}

void InteractionMenuToggle::SetColors(const ColorPalette& palette) {
  InteractionMenuSelectable::SetColors(palette);
  SetOutlineColor(palette.HighlightPositive);
}

void InteractionMenuToggle::SetOutlineColor(const Color& colour) {
  if (outlineImage_ && HasOutline()) outlineImage_->SetColor(colour);
}

}  // namespace brindlow
