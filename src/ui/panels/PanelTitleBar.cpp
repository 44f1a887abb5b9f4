/*
 * Connects the buttons of a title bar to its linked panel and fits the zone where it is grabbed.
 * LinkPanelBehaviour has to come first, since it lets Initialise fill in title and icon and
 * subscribe to size changes. From then on resizing refits the zone by itself, while a changed name
 * or icon needs another call of UpdateAppearance.
 */
#include "ui/panels/PanelTitleBar.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelTitleBar, FIELD(panelRoot_).Required(), FIELD(titleText_).Required(), FIELD(iconImage_).Required(),
          FIELD(closeButton_).Required(), FIELD(lockToggle_).Required(), FIELD(defaultPanelIconSprite_),
          FIELD(resizeable_), FIELD(widthControlTransform_), FIELD(bboxOffsetY_), FIELD(extraButtonSpace_),
          FIELD(PanelLockStateToggleChanged), METHOD(OnMinimiseButtonPressed), METHOD(OnCloseButtonPressed),
          METHOD(OnLockToggleValueChanged), METHOD(SetLockedState))

void PanelTitleBar::LinkPanelBehaviour(BasePanelBehaviour* panel) {
  linkedPanelBehaviour_ = panel;
  Initialise();
}

void PanelTitleBar::Initialise() {
  // A set thisRect_ marks the bar as initialised. It is filled only after the check for a linked
  // panel, so a call that came too early can be repeated, and the Resized handlers are added just
  // once.
  if (thisRect_) return;
  if (!linkedPanelBehaviour_) {
    Log::Error("Attempted to initialise PanelTitleBar with no linked panel behaviour");
    return;
  }
  UpdateAppearance();
  thisRect_ = Owner().Get<RectTransform>();
  thisRect_->Resized.Add(this, &PanelTitleBar::BeginResizing);
  if (widthControlTransform_) widthControlTransform_->Resized.Add(this, &PanelTitleBar::BeginResizing);
  BeginResizing();
}

// Needs a linked panel, which is dereferenced without a check.
void PanelTitleBar::UpdateAppearance() {
  const BasePanelBehaviour& panel = *linkedPanelBehaviour_;
  titleText_->SetText(panel.DisplayName());
  iconImage_->SetSprite(panel.DisplayIcon() ? panel.DisplayIcon() : defaultPanelIconSprite_);
  closeButton_->Owner().SetActive(panel.CloseButtonActive());
}

void PanelTitleBar::BeginResizing() {
  if (!thisRect_ || !resizeable_) return;
  // Another rectangle may set the width, but the height is still the bar's own.
  const RectTransform& wide = widthControlTransform_ ? *widthControlTransform_ : *thisRect_;
  const auto extra = static_cast<float>(extraButtonSpace_);
  interactionZone_.Fit(Owner(), {wide.Size().x, thisRect_->Size().y}, extra, {extra, bboxOffsetY_});
}

void PanelTitleBar::OnMinimiseButtonPressed() {
  if (linkedPanelBehaviour_) linkedPanelBehaviour_->MinimisePanel();
}

void PanelTitleBar::OnCloseButtonPressed() {
  if (linkedPanelBehaviour_) linkedPanelBehaviour_->ClosePanel();
}

void PanelTitleBar::OnLockToggleValueChanged(bool) {
  SetLockedState(lockToggle_->IsOn());
}

void PanelTitleBar::SetLockedState(bool isLocked) {
  SceneObject* freePanels = PanelsManager::Instance ? PanelsManager::Instance->PanelsParent() : nullptr;
  MovePanelWithMenu(*panelRoot_, isLocked, freePanels);
  // The panel is told before the event goes out, so listeners come after its own change of state.
  // The toggle itself isn't set here.
  if (linkedPanelBehaviour_) linkedPanelBehaviour_->SetIsLocked(isLocked);
  PanelLockStateToggleChanged(isLocked);
}

}  // namespace brindlow
