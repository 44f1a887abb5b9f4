/*
 * Records what a tool takes over and undoes it in End. Each taking method calls Begin, which
 * enters the scope in a shared list ordered by start. End removes the scope from that list before
 * giving anything back, so the helpers see only the scopes still running and can restore or hand
 * on what those need.
 */
#include "ui/ToolScope.h"

#include "input/locomotion/NavigationBehaviour.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

namespace {

// In the order in which they began. Never destroyed: scopes may end as late as the program.
std::vector<ToolScope*>& ActiveScopes() {
  static auto& scopes = *new std::vector<ToolScope*>;
  return scopes;
}

}  // namespace

bool ToolScope::IsActive() const {
  return std::ranges::count(ActiveScopes(), this) > 0;
}

void ToolScope::Begin() {
  if (!IsActive()) ActiveScopes().push_back(this);
}

void ToolScope::TakeOver(GestureHandler& hand, ButtonEvent GestureHandler::*button, std::function<void()> handler) {
  Begin();
  buttons_.push_back({&hand, button});
  (hand.*button).Silence(this);
  (hand.*button)
      .Add(
          this, handler ? std::move(handler) : [] {});  // a trigger without handlers would select
}

void ToolScope::ShowHint(ControllerHandedness hand, ControllerTooltipType button,
                         ControllerTooltipsManager::Message message) {
  Begin();
  // A scope keeps one hint per hand and button; a newer message replaces the older one.
  std::erase_if(hints_, [&](const Hint& hint) { return hint.hand == hand && hint.button == button; });
  hints_.push_back({hand, button, message});
  if (ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance)
    hints->SetControllerTooltipMessage(hand, button, std::move(message), false);
}

void ToolScope::ShowOverlay(ControllerOverlayViewModel& overlay, std::string overlayName) {
  Begin();
  // The overlay on show is noted before it is replaced, as the one to return to.
  overlays_.push_back({&overlay, overlayName, overlay.ActiveOverlay()});
  overlay.SetOverlayDataSet(overlayName, true, true);
}

void ToolScope::StopWalking() {
  Begin();
  stopsWalking_ = true;
  NavigationBehaviour* navigation = NavigationBehaviour::Instance;
  // If walking is already off, this scope does not owe a restart; only the scope that really
  // stopped it does.
  if (!navigation || !navigation->IsNavigationActive()) return;
  resumesWalking_ = true;
  navigation->StopNavigation();
}

void ToolScope::End() {
  // Makes a second End, such as the destructor's, do nothing.
  if (std::erase(ActiveScopes(), this) == 0) return;
  for (const auto& [hand, event] : std::exchange(buttons_, {})) {
    if (!hand) continue;
    (*hand.*event).RemoveAll(this);
    (*hand.*event).EndSilence(this);
  }
  for (const Hint& hint : std::exchange(hints_, {})) GiveHintBack(hint);
  // Newest first, so that overlays stacked by this scope come off in reverse order.
  for (; !overlays_.empty(); overlays_.pop_back()) GiveOverlayBack(overlays_.back());
  GiveWalkingBack();
}

void ToolScope::GiveHintBack(const Hint& hint) const {
  ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance;
  if (!hints) return;
  hints->RestoreDefaultControllerTooltipMessage(hint.hand, hint.button);
  // The default comes back first, then the hints of running scopes in starting order, so the scope
  // that began last wins.
  for (const ToolScope* scope : ActiveScopes())
    for (const Hint& other : scope->hints_)
      if (other.hand == hint.hand && other.button == hint.button)
        hints->SetControllerTooltipMessage(other.hand, other.button, other.message, false);
}

void ToolScope::GiveOverlayBack(const Overlay& overlay) const {
  if (!overlay.controller) return;
  // A later tool that covers this overlay goes back to what was there before it.
  for (ToolScope* scope : ActiveScopes())
    for (Overlay& other : scope->overlays_)
      if (other.controller == overlay.controller && other.nameBefore == overlay.name)
        other.nameBefore = overlay.nameBefore;
  // Say A showed "a" over "x", then B showed "b" over "a". When A ends, B's nameBefore becomes "x"
  // and "b" stays on show; B's end then brings back "x".
  if (overlay.controller->ActiveOverlay() != overlay.name) return;
  if (overlay.nameBefore.empty())
    overlay.controller->SetOverlayDataSet(overlay.name, false);
  else
    overlay.controller->SetOverlayDataSet(overlay.nameBefore, true, true);
}

void ToolScope::GiveWalkingBack() {
  stopsWalking_ = false;
  if (!std::exchange(resumesWalking_, false)) return;
  // The duty to restart walking passes to another scope that still wants it stopped. Walking
  // starts again only when none is left.
  const auto heir = std::ranges::find_if(ActiveScopes(), [](const ToolScope* scope) { return scope->stopsWalking_; });
  if (heir != ActiveScopes().end())
    (*heir)->resumesWalking_ = true;
  else if (NavigationBehaviour::Instance)
    NavigationBehaviour::Instance->StartNavigation();
}

}  // namespace brindlow
