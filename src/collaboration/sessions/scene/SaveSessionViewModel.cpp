/*
 * Puts up the question about saving and keeps its answer in two flags, which the waiting routine
 * polls.
 */
#include "collaboration/sessions/scene/SaveSessionViewModel.h"

#include "engine/data/Fields.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

COMPONENT(SaveSessionViewModel, FIELD(PanelShowCallback), METHOD(SaveSession), METHOD(DontSaveSession))

void SaveSessionViewModel::Show() {
  // Otherwise an earlier answer would end the next wait at once.
  hasAnswer_ = isSaved_ = false;
  SceneObjectExtensions::EnsureActive(&Owner());
  PanelShowCallback();
}

void SaveSessionViewModel::Answer(bool isSaved) {
  hasAnswer_ = true;
  isSaved_ = isSaved;
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
}

}  // namespace brindlow
