/*
 * Moves the indicator display from one group to another, hiding the old group's before showing the
 * new one's.
 */
#include "layoutmodel/groups/ShownGroup.h"

#include <utility>

#include "layoutmodel/groups/GroupingManager.h"

namespace brindlow {

void ShownGroup::Show(int index) {
  // Recorded even when there is no manager to tell.
  const int previous = std::exchange(index_, index);
  if (previous == index || !GroupingManager::Instance) return;
  if (previous >= 0) GroupingManager::Instance->SetGroupingVisibility(previous, false);
  if (index >= 0) GroupingManager::Instance->SetGroupingVisibility(index, true);
}

}  // namespace brindlow
