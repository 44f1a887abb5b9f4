/*
 * Fills and positions the tooltip at once but leaves its appearance to a timer, which OnUpdate
 * polls. The component's enabled state switches that polling on and off.
 */
#include "ui/tooltips/MenuTipViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiText.h"

using namespace engine;

namespace brindlow {

COMPONENT(MenuTipViewModel, FIELD(toolTipRoot_).Required(), FIELD(titleText_).Required(),
          FIELD(descriptionText_).Required(), FIELD(tooltipDelayTime_), FIELD(tooltipShowTime_), METHOD(HideTooltip))

void MenuTipViewModel::ShowTooltip(const std::string& title, const std::string& description,
                                   const RectTransform* owner) {
  titleText_->SetText(title);
  descriptionText_->SetText(description);
  toolTipRoot_->SetPosition(owner->WorldCorners()[0]);
  // The timer is also told whether the tooltip is already visible.
  timer_.Request(toolTipRoot_->IsActiveInHierarchy(), tooltipDelayTime_, tooltipShowTime_);
  SetEnabled(true);
}

void MenuTipViewModel::HideTooltip() {
  // While disabled there is no polling and OnDisable has already hidden the root.
  if (!IsEnabled()) return;
  timer_.Cancel();
  if (toolTipRoot_) toolTipRoot_->SetActive(false);
  SetEnabled(false);
}

void MenuTipViewModel::OnUpdate() {
  if (timer_.MustShow(tooltipShowTime_)) toolTipRoot_->SetActive(true);
  if (timer_.MustHide()) toolTipRoot_->SetActive(false);
}

void MenuTipViewModel::OnDisable() {
  // Also covers disabling from elsewhere, after which OnUpdate could no longer hide the root.
  if (toolTipRoot_) toolTipRoot_->SetActive(false);
}

}  // namespace brindlow
