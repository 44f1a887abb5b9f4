/*
 * Compares the gestures with the last known state on each update and acts only when the menu
 * starts or stops being in the way.
 */
#include "manipulation/materials/FloatingMenuBehaviour.h"

#include "engine/data/Fields.h"
#include "input/gestures/GestureManager.h"

namespace brindlow {

COMPONENT(FloatingMenuBehaviour, FIELD(moveScripts_))

bool FloatingMenuBehaviour::PinMenu(bool isPinned) {
  if (std::exchange(isPinned_, isPinned) == isPinned) return false;
  for (const auto& script : moveScripts_)
    if (script) script->SetEnabled(!isPinned);
  return true;
}

void FloatingMenuBehaviour::OnUpdate() {
  const GestureManager* gestures = GestureManager::Instance;
  const bool isInTheWay = !isPinned_ && gestures && (gestures->IsPositioning() || gestures->IsFollowing());
  if (std::exchange(isTempRemoved_, isInTheWay) == isInTheWay) return;
  // Only children that are active now are remembered, so one that was already hidden stays hidden
  // afterwards. Pinning the menu during a gesture brings them back too.
  if (isInTheWay)
    for (engine::SceneObject* child : Owner().Children())
      if (child->IsActive()) hiddenChildren_.push_back(child);
  for (const auto& child : hiddenChildren_)
    if (child) child->SetActive(!isInTheWay);
  if (!isInTheWay) hiddenChildren_.clear();
}

}  // namespace brindlow
