#include "layoutmodel/LayoutState.h"

#include <utility>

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
  SetInteraction(InteractionMode::None);
  SetIsLoading(false);
  SetIsLoaded(false);
}

void LayoutState::SetInteraction(InteractionMode mode) {
  if (std::exchange(interaction_, mode) != mode) InteractionChanged(mode);
}

}  // namespace brindlow
