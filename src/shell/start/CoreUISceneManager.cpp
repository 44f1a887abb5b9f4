/*
 * Initialises the parts of the core UI in two phases, on wake and on start, then loads the start
 * screen if progressToStartUp_ is set. With an interaction menu that last step waits for its
 * OnReady; without one it follows at once.
 */
#include "shell/start/CoreUISceneManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(CoreUISceneManager, FIELD(interactionMenu_), FIELD(overlayMenu_), FIELD(panelsInterface_),
          FIELD(tooltipManager_), FIELD(animationManager_), FIELD(swapMaterialsPanel_), FIELD(metaDataPanel_),
          FIELD(productStructurePanel_), FIELD(minimapPanel_), FIELD(pmiManager_), FIELD(progressToStartUp_),
          FIELD(startUpSceneName_), FIELD(objectsToKeep_))

void CoreUISceneManager::OnWake() {
  for (const Part& part : {overlayMenu_, panelsInterface_})
    if (part) part->Initialise();
}

void CoreUISceneManager::OnStart() {
  // The order of this list is the order of initialisation. The overlay menu was in the wake list
  // too, so its Initialise runs twice.
  for (const Part& part : {tooltipManager_, overlayMenu_, animationManager_, swapMaterialsPanel_, metaDataPanel_,
                           productStructurePanel_, minimapPanel_, pmiManager_})
    if (part) part->Initialise();
  if (IMetaDataPanel* panel = IMetaDataPanel::Instance) {
    ApplicationManager::Instance().SetMetaDataDisplay(panel);
    panel->MinimisePanel();
  }
  if (!progressToStartUp_) return;
  if (interactionMenu_)
    interactionMenu_->OnReady.Set(this, [this] { ProgressToStartUp(); });
  else
    ProgressToStartUp();
}

void CoreUISceneManager::ProgressToStartUp() {
  // Has to come before the load, which these objects are meant to survive. Empty references are
  // skipped.
  for (const engine::Ref<engine::SceneObject>& object : objectsToKeep_)
    if (object) engine::World::Get().KeepAcrossLoads(object);
  engine::Scenes::Load(startUpSceneName_);
}

}  // namespace brindlow
