/*
 * Steers one fading routine with flags. Pointer events and the menu button decide what holds the
 * popup open, FadeIn and FadeOut set the direction, and Fade reads it each frame, so a change of
 * mind continues from the alpha reached. A faded-out popup deactivates itself, and one with a
 * parent passes entering and leaving on to it.
 */
#include "ui/popups/PopupMenuViewModel.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "ui/feedback/ButtonBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(PopupMenuViewModel, FIELD(optionButtons_).Required(), FIELD(parentMenu_), FIELD(hasActiveButtons_),
          METHOD(Show), METHOD(Hide), METHOD(SetOption), METHOD(StayOpen), METHOD(CanClose))

void PopupMenuViewModel::OnWake() {
  canvasGroup_ = Owner().GetOrAdd<CanvasGroup>();
  canvasGroup_->SetAlpha(0);
  // Only children active at this moment count, and their order here is the index compared with
  // activeOption_.
  for (const SceneObject* child : optionButtons_->Children())
    if (ButtonBehaviour* button = child->Get<ButtonBehaviour>(); button && child->IsActive())
      buttons_.emplace_back(button);
}

void PopupMenuViewModel::OnEnable() {
  if (!hasActiveButtons_) return;
  for (int i = 0; i < static_cast<int>(buttons_.size()); ++i)
    if (buttons_[i]) buttons_[i]->SetInteractable(i != activeOption_ && !inactiveButtons_.contains(buttons_[i].Key()));
}

void PopupMenuViewModel::OnDisable() {
  // Disabling ends the routine, so isAnimating_ must be cleared or no later fade could start.
  isAnimating_ = mouseOverActivator_ = isMouseOver_ = isShowing_ = isHiding_ = false;
  canvasGroup_->SetAlpha(0);
}

void PopupMenuViewModel::Show(int activeOption) {
  // Set before activating, as OnEnable reads it to block the chosen button.
  activeOption_ = activeOption;
  Owner().SetActive(true);
  mouseOverActivator_ = true;
  FadeIn();
}

void PopupMenuViewModel::Hide(bool isForced) {
  mouseOverActivator_ = false;
  if (isMouseOver_ && !isForced) return;
  isMouseOver_ = false;
  FadeOut();
}

void PopupMenuViewModel::FadeIn() {
  isShowing_ = true;
  isHiding_ = false;
  StartFading();
}

void PopupMenuViewModel::FadeOut() {
  isShowing_ = false;
  isHiding_ = true;
  StartFading();
}

void PopupMenuViewModel::StartFading() {
  if (isAnimating_ || !Owner().IsActiveInHierarchy()) return;
  isAnimating_ = true;
  StartRoutine(Fade());
}

Routine PopupMenuViewModel::Fade() {
  constexpr float kPerSecond = 2;
  while (isShowing_ || isHiding_) {
    co_await NextFrame();
    const float step = kPerSecond * Clock::Step();
    // Two a second: a full fade takes half a second, and one turned round at 0.6 is gone after
    // 0.3.
    canvasGroup_->SetAlpha(std::clamp(canvasGroup_->Alpha() + (isHiding_ ? -step : step), 0.0f, 1.0f));
    if (isHiding_ && canvasGroup_->Alpha() <= 0) {
      isHiding_ = false;
      Owner().SetActive(false);  // which ends this routine
    } else if (isShowing_ && canvasGroup_->Alpha() >= 1) {
      isShowing_ = false;
    }
  }
  isAnimating_ = false;
}

void PopupMenuViewModel::OnPointerEnter(const PointerEvent&) {
  isMouseOver_ = true;
  if (isHiding_ || !isShowing_) FadeIn();
  if (parentMenu_) parentMenu_->StayOpen();
}

void PopupMenuViewModel::StayOpen() {
  mouseOverActivator_ = true;
  if (isHiding_ || !isShowing_) FadeIn();
}

void PopupMenuViewModel::OnPointerExit(const PointerEvent&) {
  isMouseOver_ = false;
  Leave();
}

void PopupMenuViewModel::Leave() {
  if (!mouseOverActivator_) FadeOut();
  if (!parentMenu_) return;
  // The parent loses the hold that this popup gave it through StayOpen. The climb stops at a
  // parent that is pointed at itself.
  parentMenu_->mouseOverActivator_ = false;
  if (!parentMenu_->isMouseOver_) parentMenu_->Leave();
}

void PopupMenuViewModel::CanClose() {
  mouseOverActivator_ = false;
  if (!isMouseOver_) Leave();
}

void PopupMenuViewModel::SetOption(int option) {
  // Runs a copy, so a handler that replaces OnSetOption doesn't destroy the function it is running
  // in.
  const auto choose = OnSetOption;
  if (choose) choose(option);
  canvasGroup_->SetAlpha(0);
  isShowing_ = isHiding_ = false;
  Owner().SetActive(false);
}

// The set outlasts a closing, so OnEnable blocks the button again. Enabling one that isn't in the
// set changes nothing.
void PopupMenuViewModel::SetButtonState(ButtonBehaviour* button, bool isActive) {
  if (!isActive)
    inactiveButtons_.insert(button->Key());
  else if (inactiveButtons_.erase(button->Key()) == 0)
    return;
  button->SetInteractable(isActive);
}

}  // namespace brindlow
