/*
 * Builds the list of world scenes from four places and keeps it for the view model. Scanning runs
 * when the component wakes and finishes before the list is announced; thumbnails follow one by
 * one, each with a further announcement. Names identify scenes throughout: they decide which
 * duplicates are dropped, and the last loaded scene is stored by name, so it can be found again
 * after a restart.
 */
#include "scenes/worldscenes/WorldSceneManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "shell/ApplicationManager.h"
#include "shell/DataFolders.h"

using namespace engine;

namespace brindlow {

COMPONENT(WorldSceneManager)

namespace {

namespace fs = std::filesystem;

// By name: file systems list in no particular order. Empty for what is no readable folder.
std::vector<fs::path> EntriesOf(const fs::path& folder) {
  std::vector<fs::path> entries;
  std::error_code error;
  // The error code versions don't throw. A folder that can't be opened gives no entries, and an
  // error on the way ends the loop with what was collected so far.
  for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
    entries.push_back(at->path());
  std::ranges::sort(entries);
  return entries;
}

bool IsSceneFile(const fs::path& file) {
  std::error_code error;
  // The regular file test turns away a folder whose name happens to end like a scene file. The
  // ending is compared with its case.
  return file.extension() == WorldSceneDefinition::WORLD_SCENE_FILE_EXTENSION && fs::is_regular_file(file, error);
}

}  // namespace

void WorldSceneManager::OnWake() {
  Instance = this;
  GetAllAvailableWorldScenes();
}

void WorldSceneManager::GetAllAvailableWorldScenes() {
  using enum WorldSceneFileLocation;
  // getenv returns null when the variable isn't set, and a path can't be built from null.
  const char* named = std::getenv("QXVR_SCENES");
  // The order of these calls is a ranking, since the first scene of a name stays: a "Loft" in this
  // folder hides a "Loft" in the three below.
  GetWorldScenesInFolders(named ? named : "", EnvVar);
  GetWorldScenesInFolders(StreamingAssetsFolder().parent_path() / "Scenes", BuildAdjacent);
  GetWorldScenesInFolders(ApplicationManager::CommonXRFolderPath() / "Scenes", XRCommon);
  GetWorldScenesInFolders(PersistentDataFolder() / "Scenes", PlatformSpecific);
  Log::Warning("Found {} unique World Scene file names in all locations", Count());
  // Announced before any picture is read, so that the tiles can appear with their default
  // thumbnail.
  AvailableWorldScenesChanged();
  thumbnails_ = StartRoutine(LoadThumbnails());
}

engine::Routine WorldSceneManager::LoadThumbnails() {
  // A copy, because the list may lose scenes while a thumbnail is awaited. The shared pointers
  // also keep a removed scene alive until its turn is over.
  const std::vector<WorldScene> scenes = worldScenes_;
  for (const WorldScene& scene : scenes) {
    co_await scene->FindLinkedThumbnail();
    if (scene->HasImage()) AvailableWorldScenesChanged();
  }
}

void WorldSceneManager::GetWorldScenesInFolders(const fs::path& folder, WorldSceneFileLocation location) {
  // Goes one level down: each entry of the folder is searched as a folder itself. A scene file
  // lying directly in it isn't found, as it has no entries of its own.
  ScanLocation(folder, location, EntriesOf(folder));
}

void WorldSceneManager::GetWorldScenes(const fs::path& folder, WorldSceneFileLocation location) {
  ScanLocation(folder, location, {folder});
}

void WorldSceneManager::ScanLocation(const fs::path& path, WorldSceneFileLocation location,
                                     const std::vector<fs::path>& sceneFolders) {
  if (std::error_code error; !fs::is_directory(path, error))
    return Log::Warning("Found no directory with name: {}", path.string());
  const int countBefore = Count();
  int found = 0;
  for (const fs::path& folder : sceneFolders)
    for (const fs::path& file : EntriesOf(folder)) {
      if (!IsSceneFile(file)) continue;
      // Counts duplicates too. Three scene files of which one has a known name are logged as 3
      // total and 2 new.
      ++found;
      auto scene = std::make_shared<WorldSceneDefinition>(folder, file.filename(), location);
      // Checked before the metadata is read, so a duplicate costs no parsing.
      if (Find(scene->Name)) continue;
      scene->GetLinkedMetaData();
      worldScenes_.push_back(std::move(scene));
    }
  Log::Warning("Found {} total scenes, and {} new scene names in {}", found, Count() - countBefore, path.string());
}

WorldScene WorldSceneManager::Find(std::string_view name) const {
  // Names are compared exactly, including their case.
  const auto found = std::ranges::find(worldScenes_, name, &WorldSceneDefinition::Name);
  return found == worldScenes_.end() ? nullptr : *found;
}

bool WorldSceneManager::WorldSceneContainsSceneWithName(std::string_view name, WorldScene& found) const {
  found = Find(name);
  return found != nullptr;
}

WorldScene WorldSceneManager::GetWorldSceneByName(std::string_view name) const {
  WorldScene scene = Find(name);
  if (!scene) Log::Error("Could not find a WorldScene with Name {}", name);
  return scene;
}

void WorldSceneManager::RemoveWorldScene(std::string_view name) {
  // For an unknown name Find returns null, which matches nothing in the list. Listeners are told
  // all the same.
  std::erase(worldScenes_, Find(name));
  AvailableWorldScenesChanged();
}

void WorldSceneManager::ReportWorldSceneBroken(const WorldScene& scene) {
  // Another scene's stored name is left alone, so a broken scene tried in between doesn't cost the
  // user the remembered one.
  if (Preferences::Instance().GetText(PPREFKEY_LAST_SCENE) == scene->Name) ClearLastLoadedWorldScene();
  RemoveWorldScene(scene->Name);
}

void WorldSceneManager::SaveLastLoadedWorldScene(const WorldScene& scene) {
  Log::Info("Last loaded World Scene: {}", scene->Name);
  Preferences::Instance().SetText(PPREFKEY_LAST_SCENE, scene->Name);
}

void WorldSceneManager::ClearLastLoadedWorldScene() {
  Preferences::Instance().Delete(PPREFKEY_LAST_SCENE);
}

WorldScene WorldSceneManager::GetLastLoadedWorldScene() const {
  // Tells a start without any stored scene, which is only a warning, from a stored name that no
  // longer matches a listed scene, which is an error. Both return null, and the caller has to
  // choose something else.
  if (!Preferences::Instance().Has(PPREFKEY_LAST_SCENE)) {
    Log::Warning("No Last Loaded World Scene is stored");
    return nullptr;
  }
  const std::string name = Preferences::Instance().GetText(PPREFKEY_LAST_SCENE);
  WorldScene scene = Find(name);
  if (!scene) Log::Error("Had pref value for Last Loaded World Scene, but could not find scene with name {}", name);
  return scene;
}

}  // namespace brindlow
