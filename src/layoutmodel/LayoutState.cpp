/*
 * Keeps the open layout's shared state in a single object, clears it between layouts and reports
 * changes of the interaction mode.
 */
#include "layoutmodel/LayoutState.h"

#include <utility>

#include "shell/SessionState.h"

namespace brindlow {

LayoutState& LayoutState::Instance() {
  static LayoutState state;
  return state;
}

void LayoutState::Reset() {
  LastLayoutSaveInfo.reset();
  StoredDate = {};
  Source = {};
  IsAuthoring = CanSplitComponents = false;
  MoveIncrement = 0;
  GuidePathRoot = nullptr;
  // The setters are used from here on so that observers learn of the reset.
  SetInteraction(InteractionMode::None);
  SetIsLoading(false);
  SetIsLoaded(false);
}

bool LayoutState::CanBeSaved() const {
  return !IsAuthoring && !SessionState::Instance().IsFollower();
}

void LayoutState::SetInteraction(InteractionMode mode) {
  // The new mode is stored before the event, so handlers already read it from Interaction().
  // Setting the current mode again raises nothing.
  if (std::exchange(interaction_, mode) != mode) InteractionChanged(mode);
}

}  // namespace brindlow
