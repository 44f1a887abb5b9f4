#pragma once

#include <filesystem>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/data/Record.h"
#include "scenes/worldscenes/WorldSceneDefinition.h"

namespace brindlow {

using WorldScene = std::shared_ptr<WorldSceneDefinition>;

// Finds the world scenes on this computer when it wakes, and remembers which one was loaded last.
class WorldSceneManager : public engine::Component {
  RECORD(WorldSceneManager);

 public:
  static constexpr int kOrder = -60;  // before the view model
  static constexpr std::string_view PPREFKEY_LAST_SCENE = "LastLoadedWorldScene";
  static inline engine::Ref<WorldSceneManager> Instance;

  engine::Event<> AvailableWorldScenesChanged;

  const std::vector<WorldScene>& WorldScenes() const { return worldScenes_; }
  int Count() const { return static_cast<int>(worldScenes_.size()); }

  // Of several scenes with one name, the first found is listed.
  void GetAllAvailableWorldScenes();
  void GetWorldScenesInFolders(const std::filesystem::path& folder, WorldSceneFileLocation location);  // its subfolders
  void GetWorldScenes(const std::filesystem::path& folder, WorldSceneFileLocation location);           // itself

  bool WorldSceneContainsSceneWithName(std::string_view name) const { return Find(name) != nullptr; }
  bool WorldSceneContainsSceneWithName(std::string_view name, WorldScene& found) const;
  WorldScene GetWorldSceneByName(std::string_view name) const;  // logs an error when there is none
  void RemoveWorldScene(std::string_view name);
  // Also forgets it as the last loaded one, or every start would fail on it again.
  void ReportWorldSceneBroken(const WorldScene& scene);

  void SaveLastLoadedWorldScene(const WorldScene& scene);
  void ClearLastLoadedWorldScene();
  WorldScene GetLastLoadedWorldScene() const;

 protected:
  void OnWake() override;

 private:
  WorldScene Find(std::string_view name) const;
  engine::Routine LoadThumbnails();
  void ScanLocation(const std::filesystem::path& path, WorldSceneFileLocation location,
                    const std::vector<std::filesystem::path>& sceneFolders);

  std::vector<WorldScene> worldScenes_;
  engine::RoutineHandle thumbnails_;
};

}  // namespace brindlow
