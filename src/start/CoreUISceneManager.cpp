/*
 * Prepares the panels of the scene and then hands over to the start-up scene. OnStart initialises
 * those panels that are linked, sets the guard for unsaved work, and registers ProgressToStartUp
 * with the interaction menu's OnReady. ProgressToStartUp marks the objects to keep and loads the
 * next scene, so the panels are initialised before that load can happen.
 */
#include "start/CoreUISceneManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "inspection/metadata/MetaDataPanelViewModel.h"
#include "inspection/pmi/PMIManager.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "manipulation/materials/SwapMaterialsViewModel.h"
#include "manipulation/sectioning/SectioningViewModel.h"
#include "scenes/minimap/MinimapPanel.h"
#include "shell/ApplicationManager.h"
#include "shell/UnsavedWork.h"
#include "ui/menu/InteractionMenuManager.h"

namespace brindlow {

COMPONENT(CoreUISceneManager, FIELD(progressToStartUp_), FIELD(startUpSceneName_), FIELD(objectsToKeep_),
          FIELD(productStructurePanel_), FIELD(metaDataPanel_), FIELD(pmiManager_), FIELD(swapMaterialsPanel_),
          FIELD(sectioningPanel_), FIELD(minimapPanel_))

void CoreUISceneManager::OnStart() {
  // Each panel reference is optional: a scene that lacks one of them skips its step.
  if (swapMaterialsPanel_) swapMaterialsPanel_->Initialise();
  if (sectioningPanel_) sectioningPanel_->Initialise();
  if (productStructurePanel_) productStructurePanel_->Initialise();
  if (minimapPanel_) minimapPanel_->Initialise();
  if (pmiManager_) pmiManager_->Initialise();
  if (metaDataPanel_) {
    metaDataPanel_->Initialise();
    // The panel is handed over only after Initialise, and minimised last.
    ApplicationManager::Instance().SetMetaDataDisplay(metaDataPanel_);
    metaDataPanel_->MinimisePanel();
  }
  UnsavedWork::Instance().GuardProgram();
  // With the flag off, nothing is registered here, and the scene changes only if ProgressToStartUp
  // is called from elsewhere.
  if (progressToStartUp_) InteractionMenuManager::Instance->OnReady.Set(this, [this] { ProgressToStartUp(); });
}

void CoreUISceneManager::ProgressToStartUp() {
  // Marking must come before the load, or these objects would not be kept through it. Empty
  // entries are skipped.
  for (const engine::Ref<engine::SceneObject>& object : objectsToKeep_)
    if (object) engine::World::Get().KeepAcrossLoads(object);
  engine::Scenes::Load(startUpSceneName_);
}

}  // namespace brindlow
