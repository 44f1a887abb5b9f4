/*
 * Ties a definition to the model that is loaded at that moment, and passes on each later toggle.
 */
#include "inspection/shrinkwrap/ShrinkwrapViewModel.h"

#include "engine/data/Fields.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(ShrinkwrapViewModel)

void ShrinkwrapViewModel::ShowShrinkwrapView(std::shared_ptr<ShrinkwrapDefinition> definition) {
  shrinkwrapDef_ = std::move(definition);
  if (engine::SceneObject* model = ApplicationManager::Instance().ModelRoot())
    shrinkwrapDef_->InitializeReferences(*model);
  // A new definition regards its parts as visible, so this first toggle is what hides them.
  ToggleShrinkwrapVisibility();
}

void ShrinkwrapViewModel::ToggleShrinkwrapVisibility() {
  if (shrinkwrapDef_) shrinkwrapDef_->ToggleInternalObjectsVisibility();
}

}  // namespace brindlow
