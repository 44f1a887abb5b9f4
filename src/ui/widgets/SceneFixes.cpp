/*
 * Gathers small components that act at a moment in the life of their object: at its start, when
 * they are enabled or disabled, or in a routine. One destroys its object, some adjust a control or
 * a text, and one switches the input module. The routines wait for frames, so their work goes on
 * after the call that started them.
 */
#include "ui/widgets/SceneFixes.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/UiText.h"
#include "input/pointer/EventSystemSwitcher.h"
#include "shell/LogHeader.h"

using namespace engine;

namespace brindlow {

COMPONENT(DestroyOnStart)
COMPONENT(HiddenItem)
COMPONENT(CurvedCanvasHandler)
COMPONENT(ScrollBarFix)
COMPONENT(VersionNumberTextDisplay)
COMPONENT(VersionNumber, BASE(VersionNumberTextDisplay))
COMPONENT(BoxSliderHandleFixer)
COMPONENT(HorizontalTextScroller, FIELD(scrollSpeed_), FIELD(minSizeToScroll_), FIELD(textToScrollRect_).Required(),
          FIELD(allowZeroSize_), METHOD(SetTextScrollingActive))

void DestroyOnStart::OnStart() {
  Owner().World().Destroy(&Owner());
}

namespace {

void SwitchInput(EventSystemSwitcher::UIInputModuleType type) {
  // Without a switcher the request is dropped.
  if (EventSystemSwitcher* switcher = EventSystemSwitcher::Instance) switcher->SetUIInputModuleType(type);
}

}  // namespace

void CurvedCanvasHandler::OnEnable() {
  SwitchInput(EventSystemSwitcher::UIInputModuleType::CurvedCanvas);
}
void CurvedCanvasHandler::OnDisable() {
  SwitchInput(EventSystemSwitcher::UIInputModuleType::XR);
}

void ScrollBarFix::OnEnable() {
  if (auto* bar = Owner().Get<ScrollBar>()) bar->Changed.Add(this, &ScrollBarFix::BarChanged);
}
void ScrollBarFix::OnDisable() {
  // Pairs with OnEnable; otherwise the bar would call BarChanged twice once this has been enabled
  // again.
  if (auto* bar = Owner().Get<ScrollBar>()) bar->Changed.RemoveAll(this);
}
void ScrollBarFix::BarChanged(float) {
  // An empty pointer release after each change ends the press.
  Owner().Get<ScrollBar>()->OnPointerUp({});
}

void BoxSliderHandleFixer::OnStart() {
  StartRoutine(Centre());
}
void VersionNumberTextDisplay::OnStart() {
  if (auto* text = Owner().Get<UiText>()) text->SetText(fmt::format("Version: {}", ApplicationVersion()));
}

Routine BoxSliderHandleFixer::Centre() {
  co_await EndOfFrame();
  RectOf(Owner()).SetAnchoredPosition({0, 0});
}

void HorizontalTextScroller::SetTextScrollingActive(bool isActive) {
  // A minimum of 0 that isn't allowed is replaced by the owner's width.
  if (minSizeToScroll_ == 0 && !allowZeroSize_) minSizeToScroll_ = RectOf(Owner()).Size().x;
  textScrollingActive_ = isActive;
  if (isActive) StartRoutine(Scroll());
}

Routine HorizontalTextScroller::Scroll() {
  // A second start while one routine runs does nothing, and a text of exactly the minimum width
  // still scrolls.
  if (currentlyScrolling_ || textToScrollRect_->Size().x < minSizeToScroll_) co_return;
  currentlyScrolling_ = true;
  const Vec2 start = textToScrollRect_->AnchoredPosition();
  // However the routine ends, the text is back in its place and the next one can begin.
  struct Running {
    HorizontalTextScroller& self;
    Vec2 start;
    ~Running() {
      self.currentlyScrolling_ = false;
      // The text may be gone before the routine is.
      if (self.textToScrollRect_) self.textToScrollRect_->SetAnchoredPosition(start);
    }
  } const running{*this, start};
  double pauseEnd = Clock::Now() + 1;
  while (textScrollingActive_) {
    if (Clock::Now() >= pauseEnd) {
      const Vec2 moved = textToScrollRect_->AnchoredPosition() - Vec2(scrollSpeed_ * Clock::Step(), 0);
      // With a start of 10 and a width of 100, the text goes back once its position is below -95.
      const bool isGone = moved.x + textToScrollRect_->Size().x < start.x - 5;
      textToScrollRect_->SetAnchoredPosition(isGone ? start : moved);
      if (isGone) pauseEnd = Clock::Now() + 1;
    }
    co_await NextFrame();
  }
}

}  // namespace brindlow
