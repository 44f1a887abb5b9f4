#include "ui/tooltips/TooltipManager.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiText.h"
#include "ui/tooltips/HoverTooltips.h"

using namespace engine;

namespace brindlow {

COMPONENT(TooltipManager, FIELD(tooltipPanel_).Required(), FIELD(tooltipNameText_).Required(),
          FIELD(tooltipDescriptionText_).Required(), FIELD(waitToTurnTooltipOn_), FIELD(waitToTurnTooltipOff_),
          FIELD(defaultNameSize_), FIELD(defaultDescriptionSize_))

void TooltipManager::OnWake() {
  Initialise();
}

void TooltipManager::Initialise() {
  if (hasInitialised_) return;
  hasInitialised_ = true;
  Instance = this;
  canvasGroup_ = tooltipPanel_->GetOrAdd<CanvasGroup>();
  canvasGroup_->SetTakesPointer(false);
  HideTooltip();
}

void TooltipManager::ShowTooltip(const std::string& name, const std::string& description, RectTransform* target) {
  currentTooltipBehaviour_ = nullptr;
  SetTooltip(name, description, target, 0, true);
}

void TooltipManager::ShowTooltip(UITooltipBehaviour* element, int fontSize) {
  currentTooltipBehaviour_ = element;
  SetTooltip(element->Name(), element->Description(), element->Rect(), fontSize, element->TooltipMatchesZRotation());
}

void TooltipManager::SetTooltip(const std::string& name, const std::string& description, RectTransform* target,
                                int fontSize, bool matchesZRotation) {
  tooltipNameText_->SetText(name);
  tooltipDescriptionText_->SetText(description);
  if (fontSize != 0) {
    tooltipNameText_->SetFontSize(static_cast<float>(fontSize));
    tooltipDescriptionText_->SetFontSize(static_cast<float>(fontSize));
  }
  matchTargetZRotation_ = matchesZRotation;
  tooltipNameText_->Owner().SetActive(!name.empty());
  tooltipDescriptionText_->Owner().SetActive(!description.empty());
  currentTargetRectTransform_ = target;
  Place();
  if (tooltipPanel_->IsActiveInHierarchy())
    timeToTurnTooltipOff_ = Clock::Now() + waitToTurnTooltipOff_;
  else
    timeToTurnTooltipOn_ = Clock::Now() + waitToTurnTooltipOn_;
  SetEnabled(true);
}

void TooltipManager::HideTooltip() {
  currentTooltipBehaviour_ = nullptr;
  currentTargetRectTransform_ = nullptr;
  tooltipNameText_->SetFontSize(static_cast<float>(defaultNameSize_));
  tooltipDescriptionText_->SetFontSize(static_cast<float>(defaultDescriptionSize_));
  timeToTurnTooltipOn_ = timeToTurnTooltipOff_ = 0;
  tooltipPanel_->SetActive(false);
  SetEnabled(false);
}

void TooltipManager::OnUpdate() {
  const double now = Clock::Now();
  if (timeToTurnTooltipOn_ > 0 && now >= timeToTurnTooltipOn_) {
    timeToTurnTooltipOn_ = 0;
    timeToTurnTooltipOff_ = now + waitToTurnTooltipOff_;
    canvasGroup_->SetAlpha(0);
    tooltipPanel_->SetActive(true);
    StartRoutine(Reveal());
  }
  if (timeToTurnTooltipOff_ > 0 && now >= timeToTurnTooltipOff_) {
    timeToTurnTooltipOff_ = 0;
    tooltipPanel_->SetActive(false);
  }
}

// Seen only once its layout has settled.
Routine TooltipManager::Reveal() {
  co_await EndOfFrame();
  co_await EndOfFrame();
  canvasGroup_->SetAlpha(1);
}

void TooltipManager::OnLateUpdate() {
  if (tooltipPanel_->IsActiveInHierarchy()) Place();
}

void TooltipManager::Place() {
  const RectTransform* target = currentTargetRectTransform_;
  if (!target) return;
  Vec3 angles = target->Owner().Angles();
  if (!matchTargetZRotation_) angles.z = 0;
  Owner().SetPosition(target->WorldCorners()[0]);
  Owner().SetAngles(angles);
}

void TooltipManager::OnDisable() {
  tooltipPanel_->SetActive(false);
}

}  // namespace brindlow
