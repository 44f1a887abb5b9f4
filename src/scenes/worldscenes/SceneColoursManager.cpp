/*
 * Keeps the list of colour presets: the built-in ones are available from OnWake, the user's own
 * are appended once a file cache is found. Adding and deleting change the list first and then
 * raise events, so listeners see the new state; neither writes to the cache itself, which is left
 * to SaveCustomSceneColoursToCache.
 */
#include "scenes/worldscenes/SceneColoursManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(SceneColoursManager, FIELD(sceneColours_), FIELD(sceneSkyboxes_))

void SceneColoursManager::OnWake() {
  Instance = this;
  for (const SceneColours& colours : sceneColours_) colours->InitialiseAfterDeserialization();
  allSceneColours_ = sceneColours_;
}

void SceneColoursManager::Initialise() {
  // The cache pointer doubles as the done flag: while no cache is registered it stays null, and a
  // later call tries again.
  if (fileCacheManager_) return;
  fileCacheManager_ = Managers::Get<FileCacheManager>();
  if (fileCacheManager_) GetAllAvailableSceneColours();
}

void SceneColoursManager::GetAllAvailableSceneColours() {
  // Starts over from the built-in presets, so that repeated calls do not append the stored ones
  // twice.
  allSceneColours_ = sceneColours_;
  GetSceneColoursFromCache();
}

void SceneColoursManager::GetSceneColoursFromCache() {
  auto stored = fileCacheManager_ ? fileCacheManager_->GetSceneColours() : std::nullopt;
  if (!stored) return;
  for (SceneColoursDefinition& colours : *stored) {
    colours.InitialiseAfterDeserialization();
    allSceneColours_.push_back(std::make_shared<SceneColoursDefinition>(std::move(colours)));
  }
}

void SceneColoursManager::SaveCustomSceneColoursToCache() {
  Initialise();
  if (!fileCacheManager_) return;
  std::vector<SceneColoursDefinition> custom;
  for (const SceneColours& colours : allSceneColours_) {
    if (!colours->IsCustom) continue;
    // Prepares the shared preset before the copy is taken, so the saved copy carries the prepared
    // state.
    colours->PrepareForXMLSerialization();
    custom.push_back(*colours);
  }
  fileCacheManager_->SaveCustomSceneColours(custom);
}

void SceneColoursManager::AddNewColoursDefinition(SceneColours colours) {
  allSceneColours_.push_back(colours);
  NewSceneColourAdded(colours);
  AvailableSceneColoursChanged();
}

void SceneColoursManager::DeleteColoursDefinition(SceneColours colours) {
  if (!colours || !colours->IsCustom)
    return Log::Error("Attempting to delete Colour definition which is not flagged as Custom");
  // Erases by pointer: a different object with equal colours does not count as being in the list.
  if (std::erase(allSceneColours_, colours) == 0)
    return Log::Error("Attempting to delete Colour definition which is not in the list");
  SceneColourDeleted(colours);
  AvailableSceneColoursChanged();
}

}  // namespace brindlow
