/*
 * Keeps a quick slot that stands in for one button or toggle of its row. Linking a cell releases
 * the previous one, copies icon, name and secondary icon into the slot and makes the cell itself
 * non-interactable until it is released. At most one of the two links, currentLinkedQuickButton_
 * and currentLinkedQuickToggle_, is set at a time, and the slot's own button or toggle is active
 * to match. Presses on the slot are passed to the linked cell, which does the actual work. Without
 * a link the slot shows the remembered default icon and name.
 */
#include "ui/menu/QuickSelectableHandler.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/scene/Copy.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "ui/menu/InteractionMenuButton.h"
#include "ui/menu/InteractionMenuRow.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/menu/MenuCell.h"
#include "ui/tooltips/TooltipManager.h"
#include "web/PreferenceManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(QuickSelectableHandler, FIELD(initialSelectableToCopy_), FIELD(iconImage_).Required(),
          FIELD(nameText_).Required(), FIELD(button_).Required(), FIELD(toggle_).Required(),
          FIELD(toggleOutlineImage_).Required(), FIELD(backgroundImage_), FIELD(exclusiveToggle_), FIELD(hasTooltip_),
          FIELD(tooltipName_), FIELD(tooltipDescription_), METHOD(OnQuickButtonPressed),
          METHOD(OnQuickToggleValueChanged), METHOD(OnExclusiveToggleValueChanged), METHOD(SetExclusiveToggleState))

// Also called before the slot wakes: rows are used before they are first shown.
void QuickSelectableHandler::RememberDefaults() {
  // Must happen once, before anything is mirrored: a later reading would take a mirrored cell's
  // icon and name for the defaults.
  if (std::exchange(hasDefaults_, true)) return;
  noQuickActionIcon_ = iconImage_->Sprite();
  noQuickActionName_ = nameText_->Text();
}

void QuickSelectableHandler::OnStart() {
  // A cell that was linked before the start takes precedence over the initial one.
  if (initialSelectableToCopy_ && !CurrentLinkedQuickSelectable()) SetLinkedSelectable(initialSelectableToCopy_);
}

InteractionMenuRow* QuickSelectableHandler::LinkedMenuRow() const {
  return linkedMenuRow_;
}

void QuickSelectableHandler::LinkMenuRow(InteractionMenuRow* row) {
  RememberDefaults();
  linkedMenuRow_ = row;
}

QuickSelectableType QuickSelectableHandler::CurrentQuickSelectableType() const {
  if (currentLinkedQuickButton_) return QuickSelectableType::Button;
  return currentLinkedQuickToggle_ ? QuickSelectableType::Toggle : QuickSelectableType::None;
}

InteractionMenuSelectable* QuickSelectableHandler::CurrentLinkedQuickSelectable() const {
  if (currentLinkedQuickButton_) return currentLinkedQuickButton_.Get();
  return currentLinkedQuickToggle_.Get();
}

void QuickSelectableHandler::SetLinkedSelectable(InteractionMenuSelectable* selectable) {
  if (auto* button = dynamic_cast<InteractionMenuButton*>(selectable)) return SetQuickButton(button);
  if (auto* toggle = dynamic_cast<InteractionMenuToggle*>(selectable)) return SetQuickToggle(toggle);
  // Null also ends here, as both casts give null; the slot then keeps what it shows.
  Log::Error("In SetLinkedSelectable, failed to cast selectable to any known type");
}

// Leaves the slot without a link and with both controls hidden; callers then fill it with a new
// cell or the defaults.
void QuickSelectableHandler::OnNewQuickSelectable() {
  if (InteractionMenuSelectable* previous = CurrentLinkedQuickSelectable()) {
    previous->SetInteractable(true);
    MenuCell::HideTooltip();
  }
  // Has to precede the clearing of the links: only a mirrored toggle that is on has been holding
  // the row unfolded.
  if (currentLinkedQuickToggle_ && toggle_->IsOn()) KeepRowUnfolded(false);
  currentLinkedQuickButton_ = nullptr;
  currentLinkedQuickToggle_ = nullptr;
  button_->Owner().SetActive(false);
  toggle_->Owner().SetActive(false);
  // With no cell mirrored, the outline falls back to the state of the exclusive toggle, where the
  // slot has one.
  toggleOutlineImage_->Owner().SetActive(exclusiveToggle_ && exclusiveToggle_->IsOn());
}

void QuickSelectableHandler::Mirror(InteractionMenuSelectable& selectable) {
  RememberDefaults();
  // Clears both links, so the callers set theirs only after Mirror has returned.
  OnNewQuickSelectable();
  // The cell may not have been initialised yet, and its sprite and name are read next.
  selectable.Initialise();
  MenuCell::SetIcon(*iconImage_, selectable.SelectableSprite());
  nameText_->SetText(selectable.SelectableName());
  CopySecondaryIcon(&selectable);
}

void QuickSelectableHandler::SetQuickButton(InteractionMenuButton* button) {
  // Using the same button again skips the copying, which would release the cell and hide its
  // tooltip for nothing.
  if (button != currentLinkedQuickButton_) Mirror(*button);
  currentLinkedQuickButton_ = button;
  button_->Owner().SetActive(true);
  button->SetInteractable(false);
}

void QuickSelectableHandler::SetQuickToggle(InteractionMenuToggle* toggle) {
  // Only the copying is skipped for the same toggle. The lines below run each time, so a repeated
  // call brings the slot up to date with the toggle's state.
  if (toggle != currentLinkedQuickToggle_) Mirror(*toggle);
  currentLinkedQuickToggle_ = toggle;
  const bool isOn = toggle->IsOn();
  // Set quietly, because the state comes from the cell and need not travel back to it through
  // OnQuickToggleValueChanged.
  toggle_->SetOnQuietly(isOn);
  // Replaces the general icon that Mirror has set with the one for on or off, so it must come
  // after it.
  if (toggle->SwapsSprite()) MenuCell::SetIcon(*iconImage_, toggle->GetSpriteForCurrentToggleState());
  if (toggle->SwapsString()) nameText_->SetText(toggle->GetStringForCurrentToggleState());
  toggleOutlineImage_->Owner().SetActive(isOn && toggle->HasOutline());
  toggle_->Owner().SetActive(true);
  toggle->SetInteractable(false);
  KeepRowUnfolded(isOn);
}

void QuickSelectableHandler::SetNoQuickAction() {
  // A slot with an initial cell goes back to mirroring that cell and does not show the defaults.
  if (initialSelectableToCopy_) return SetLinkedSelectable(initialSelectableToCopy_);
  RememberDefaults();
  OnNewQuickSelectable();
  MenuCell::SetIcon(*iconImage_, noQuickActionIcon_);
  nameText_->SetText(noQuickActionName_);
  CopySecondaryIcon(nullptr);
}

void QuickSelectableHandler::RowSelectableDisabled(const InteractionMenuSelectable* selectable) {
  if (selectable == CurrentLinkedQuickSelectable()) SetNoQuickAction();
}

void QuickSelectableHandler::CopySecondaryIcon(const InteractionMenuSelectable* selectable) {
  const UiImage* source = selectable ? selectable->SecondaryIconImage() : nullptr;
  // The second icon is made when a cell first needs one, as a copy beside the main icon. Later
  // cells reuse it, and it is only hidden for those without a secondary icon.
  if (source && !iconImageSecondary_) {
    SceneObject* copy = Copy(iconImage_->Owner(), iconImage_->Owner().Parent());
    copy->SetName("Icon-Secondary");
    iconImageSecondary_ = copy->Get<UiImage>();
  }
  if (iconImageSecondary_) iconImageSecondary_->Owner().SetActive(source != nullptr);
  if (!source) return;
  MenuCell::SetIcon(*iconImageSecondary_, source->Sprite());
  iconImageSecondary_->SetColor(source->Color());
}

void QuickSelectableHandler::SetDefaultName(std::string name) {
  RememberDefaults();
  noQuickActionName_ = std::move(name);
  // While a cell is mirrored the new name is only stored; it appears when the slot returns to its
  // defaults.
  if (!CurrentLinkedQuickSelectable()) nameText_->SetText(noQuickActionName_);
}

void QuickSelectableHandler::SetSprite(std::shared_ptr<Sprite> sprite) {
  RememberDefaults();
  MenuCell::SetIcon(*iconImage_, std::move(sprite));
}

void QuickSelectableHandler::SetExclusiveToggleState(bool isOn) {
  if (exclusiveToggle_) exclusiveToggle_->SetOn(isOn);
}

void QuickSelectableHandler::SetInteractableState(bool isInteractable) {
  MenuCell::SetInteractable(*Owner().Get<CanvasGroup>(), isInteractable);
  // The request is not ignorable, so even a toggle that passes over resets goes off when the slot
  // is disabled.
  if (!isInteractable && currentLinkedQuickToggle_) currentLinkedQuickToggle_->SetToggleState(false, false);
}

void QuickSelectableHandler::SetRectSize(Vec2 size) {
  MenuCell::SetSize(Owner(), size);
}

void QuickSelectableHandler::SetColors(const Color& background, const Color& icon, const Color& outline) {
  if (backgroundImage_)
    MenuCell::SetBackground(*backgroundImage_, background);
  else
    Log::Warning("No Background Image for {}", Owner().Name());
  nameText_->SetColor(icon);
  iconImage_->SetColor(icon);
  toggleOutlineImage_->SetColor(outline);
}

void QuickSelectableHandler::ClearAll() {
  button_->Clicked.Clear();
  toggle_->Changed.Clear();
}

void QuickSelectableHandler::OnQuickButtonPressed() {
  // A press counts only while a button is mirrored and the slot's own button is really visible in
  // the hierarchy.
  if (!currentLinkedQuickButton_ || !button_->Owner().IsActiveInHierarchy()) return;
  OnPointerClick({});  // the click itself ends at the slot's button or toggle
  currentLinkedQuickButton_->SimulateButtonClick();
}

void QuickSelectableHandler::OnQuickToggleValueChanged(bool isOn) {
  if (!currentLinkedQuickToggle_) return;
  OnPointerClick({});
  KeepRowUnfolded(isOn);
  // Sent as a request that cannot be ignored, since the user has switched the toggle by hand.
  currentLinkedQuickToggle_->SetToggleState(isOn, false);
}

void QuickSelectableHandler::OnExclusiveToggleValueChanged(bool isOn) {
  // The toggle can also be changed by SetExclusiveToggleState; the tap sounds only if the pointer
  // is on it.
  if (exclusiveToggle_ && exclusiveToggle_->IsPointedAt()) OnPointerClick({});
  toggleOutlineImage_->Owner().SetActive(isOn);
  KeepRowUnfolded(isOn);
}

void QuickSelectableHandler::KeepRowUnfolded(bool isOn) {
  // The row is held open only if it asks for this and the user's preference for persistent rows is
  // on; otherwise its state is left alone.
  if (linkedMenuRow_ && linkedMenuRow_->MuteRowWhenQuickSelectableOn() &&
      PreferenceManager::Instance().PersistentMenuRowsEnabled())
    linkedMenuRow_->SetRowAlwaysOnState(isOn);
}

void QuickSelectableHandler::OnPointerEnter(const PointerEvent& event) {
  if (!IsInteractable()) return;
  MenuCell::PlayHoverFeedback(Owner(), event);
  TooltipManager* tooltips = TooltipManager::Instance;
  if (!tooltips) return;
  // A mirrored cell's tooltip goes before the slot's own, but it is shown at the slot's rectangle.
  if (const InteractionMenuSelectable* mirrored = CurrentLinkedQuickSelectable())
    tooltips->ShowTooltip(mirrored->TooltipName(), mirrored->TooltipDescription(), &RectOf(Owner()));
  else if (hasTooltip_)
    tooltips->ShowTooltip(tooltipName_, tooltipDescription_, &RectOf(Owner()));
}

void QuickSelectableHandler::OnPointerExit(const PointerEvent&) {
  MenuCell::HideTooltip();
}

void QuickSelectableHandler::OnPointerClick(const PointerEvent&) {
  // The press handlers above call this too, so a disabled slot makes no tap sound by any of these
  // ways.
  if (IsInteractable()) MenuCell::PlayTap(Owner());
}

}  // namespace brindlow
