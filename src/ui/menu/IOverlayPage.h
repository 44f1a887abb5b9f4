#pragma once

#include <functional>

#include "engine/core/Event.h"

namespace brindlow {

// A page of the overlay menu, put into one of the slots of the OverlayMenu template.
class IOverlayPage {
 public:
  virtual ~IOverlayPage() = default;

  // Once, before the menu first reports that it is closed; the page may not have woken yet.
  virtual void Initialise() {}
  virtual void OnOverlayMenuShown() {}  // after OverlayMenuActiveStateChanged

  // The rest concerns only the graphics page, which replaces the others while it is open.
  engine::Callback<> OnClosed;  // for the page to call when it has closed
  virtual void CloseUI() {}
  virtual bool PendingChanges() const { return false; }
  // Asks the user to apply or discard the changes, and runs the action after that.
  virtual void RequirePendingChangesAction(std::function<void()> action) { action(); }
};

}  // namespace brindlow
