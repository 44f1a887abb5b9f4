#include "ui/tooltips/MenuTipViewModel.h"

#include "engine/core/Clock.h"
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
  if (toolTipRoot_->IsActiveInHierarchy())
    tipShowTime_ = Clock::Now() + tooltipShowTime_;
  else
    tipDelayTime_ = Clock::Now() + tooltipDelayTime_;
  SetEnabled(true);
}

void MenuTipViewModel::HideTooltip() {
  if (!IsEnabled()) return;
  tipDelayTime_ = tipShowTime_ = 0;
  if (toolTipRoot_) toolTipRoot_->SetActive(false);
  SetEnabled(false);
}

void MenuTipViewModel::OnUpdate() {
  const double now = Clock::Now();
  if (tipDelayTime_ > 0 && now >= tipDelayTime_) {
    tipDelayTime_ = 0;
    tipShowTime_ = now + tooltipShowTime_;
    toolTipRoot_->SetActive(true);
  }
  if (tipShowTime_ > 0 && now >= tipShowTime_) {
    tipShowTime_ = 0;
    toolTipRoot_->SetActive(false);
  }
}

void MenuTipViewModel::OnDisable() {
  if (toolTipRoot_) toolTipRoot_->SetActive(false);
}

}  // namespace brindlow
