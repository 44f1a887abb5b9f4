/*
 * Shows a tooltip beside a target, with delays for its coming and going. Both kinds of ShowTooltip
 * fill the texts and the target through SetTooltip, which makes a request to the timer and enables
 * the component. OnUpdate then switches the panel as the timer says, and OnLateUpdate keeps it at
 * the target. HideTooltip cancels the timer, forgets the target and disables the component again.
 */
#include "ui/tooltips/BaseTooltipManager.h"

#include "engine/app/DesktopView.h"
#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiText.h"
#include "ui/menu/InteractionMenuSelectable.h"
#include "ui/text/WrapLongText.h"
#include "ui/tooltips/HoverTooltips.h"

using namespace engine;

namespace brindlow {

FIELDS(BaseTooltipManager, FIELD(tooltipPanel_).Required(), FIELD(tooltipNameText_).Required(),
       FIELD(tooltipDescriptionText_).Required(), FIELD(waitToTurnTooltipOn_), FIELD(waitToTurnTooltipOff_),
       FIELD(defaultNameSize_), FIELD(defaultDescriptionSize_))

void BaseTooltipManager::OnWake() {
  Initialise();
}

void BaseTooltipManager::Initialise() {
  // A second run would hide a tooltip that is already up.
  if (hasInitialised_) return;
  hasInitialised_ = true;
  canvasGroup_ = tooltipPanel_->GetOrAdd<CanvasGroup>();
  canvasGroup_->SetTakesPointer(false);
  HideTooltip();
}

void BaseTooltipManager::ShowTooltipOnSelectable(InteractionMenuSelectable* selectable) {
  ShowTooltip(selectable->TooltipName(), selectable->TooltipDescription(), selectable->SelectableRect());
  // Must follow ShowTooltip, because SetTooltip clears this field.
  currentTargetSelectable_ = selectable;
}

void BaseTooltipManager::ShowTooltip(const std::string& name, const std::string& description, RectTransform* target) {
  currentTooltipBehaviour_ = nullptr;
  // A size of 0 below leaves the fonts alone, so sizes from an earlier tooltip have to be undone
  // here.
  SetDefaultSizes();
  SetTooltip(name, description, target, 0, true);
}

void BaseTooltipManager::ShowTooltip(UITooltipBehaviour* element, int fontSize) {
  currentTooltipBehaviour_ = element;
  SetTooltip(element->Name(), element->Description(), element->Rect(), fontSize, element->TooltipMatchesZRotation());
}

void BaseTooltipManager::SetTooltip(const std::string& name, const std::string& description, RectTransform* target,
                                    int fontSize, bool matchesZRotation) {
  tooltipNameText_->SetText(name);
  tooltipDescriptionText_->SetText(description);
  if (fontSize != 0) {
    tooltipNameText_->SetFontSize(static_cast<float>(fontSize));
    tooltipDescriptionText_->SetFontSize(static_cast<float>(fontSize));
  }
  constexpr float kWidestLine = 520;
  // Comes after the font sizes, on which the measured width depends.
  for (UiText* text : {tooltipNameText_, tooltipDescriptionText_}) WrapLongText(*text, kWidestLine);
  matchTargetZRotation_ = matchesZRotation;
  // An empty name or description has its object switched off.
  tooltipNameText_->Owner().SetActive(!name.empty());
  tooltipDescriptionText_->Owner().SetActive(!description.empty());
  currentTargetSelectable_ = nullptr;
  currentTargetRectTransform_ = target;
  Place();
  timer_.Request(tooltipPanel_->IsActiveInHierarchy(), waitToTurnTooltipOn_, waitToTurnTooltipOff_);
  SetEnabled(true);
}

void BaseTooltipManager::HideTooltip() {
  currentTooltipBehaviour_ = nullptr;
  currentTargetSelectable_ = nullptr;
  currentTargetRectTransform_ = nullptr;
  SetDefaultSizes();
  timer_.Cancel();
  tooltipPanel_->SetActive(false);
  SetEnabled(false);
}

void BaseTooltipManager::SetDefaultSizes() {
  tooltipNameText_->SetFontSize(static_cast<float>(defaultNameSize_));
  tooltipDescriptionText_->SetFontSize(static_cast<float>(defaultDescriptionSize_));
}

void BaseTooltipManager::OnUpdate() {
  if (timer_.MustShow(waitToTurnTooltipOff_)) {
    // Made transparent before it is activated, so that the unsettled layout is never seen.
    canvasGroup_->SetAlpha(0);
    tooltipPanel_->SetActive(true);
    StartRoutine(Reveal());
  }
  // A target that can no longer be used loses its tooltip without the usual delay. This comes
  // before MustHide is asked, so that the same update can act on it.
  if (currentTargetSelectable_ && !currentTargetSelectable_->IsInteractable()) timer_.HideNow();
  if (timer_.MustHide()) tooltipPanel_->SetActive(false);
}

// Stays transparent until its layout has settled.
Routine BaseTooltipManager::Reveal() {
  co_await EndOfFrame();
  co_await EndOfFrame();
  canvasGroup_->SetAlpha(1);
}

void BaseTooltipManager::OnLateUpdate() {
  if (!tooltipPanel_->IsActiveInHierarchy()) return;
  Place();
  // Has to follow Place, which would otherwise undo the correction.
  if (DesktopView::IsInUse()) DesktopView::KeepInside(Owner(), RectOf(*tooltipPanel_));
}

void BaseTooltipManager::Place() {
  if (currentTargetRectTransform_) PlaceAt(*currentTargetRectTransform_);
}

void BaseTooltipManager::PlaceAt(const RectTransform& target) {
  Vec3 angles = target.Owner().Angles();
  // Keeps the tooltip upright beside a target that is rolled, unless it is to match.
  if (!matchTargetZRotation_) angles.z = 0;
  Owner().SetPosition(target.WorldCorners()[0]);
  Owner().SetAngles(angles);
}

void BaseTooltipManager::OnDisable() {
  // A disabled component gets no updates that could close the panel later.
  tooltipPanel_->SetActive(false);
}

}  // namespace brindlow
