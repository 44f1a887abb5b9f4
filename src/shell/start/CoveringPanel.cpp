/*
 * Shows or hides the covered objects through their canvas groups, switching pointer input together
 * with alpha so that hidden ones don't take clicks.
 */
#include "shell/start/CoveringPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"

namespace brindlow {

COMPONENT(CoveringPanel, FIELD(covered_).Required())

void CoveringPanel::Show(bool isShown) {
  for (const engine::Ref<engine::SceneObject>& object : covered_) {
    if (!object) continue;
    auto* group = object->GetOrAdd<engine::CanvasGroup>();
    group->SetAlpha(isShown ? 1 : 0);
    group->SetTakesPointer(isShown);
  }
}

}  // namespace brindlow
