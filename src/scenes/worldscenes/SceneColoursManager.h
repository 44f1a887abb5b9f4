#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "scenes/worldscenes/SceneSkyboxDefinition.h"
#include "web/records/SceneColoursDefinition.h"

namespace brindlow {

class FileCacheManager;

// Presets and skyboxes are told apart by identity: two presets may have the same colours.
using SceneColours = std::shared_ptr<SceneColoursDefinition>;
using SceneSkybox = std::shared_ptr<SceneSkyboxDefinition>;

// The grid room's colour presets, built-in and the user's own, and its skyboxes. Lives for the whole run.
class SceneColoursManager : public engine::Component {
  RECORD(SceneColoursManager);

 public:
  static constexpr int kOrder = -400;  // before the menus
  static inline engine::Ref<SceneColoursManager> Instance;

  engine::Event<> AvailableSceneColoursChanged;
  engine::Event<SceneColours> NewSceneColourAdded, SceneColourEdited, SceneColourDeleted;

  // Reads the user's presets, once. Does nothing until a file cache is registered.
  void Initialise();
  void GetAllAvailableSceneColours();
  void SaveCustomSceneColoursToCache();

  const std::vector<SceneColours>& Colours() const { return allSceneColours_; }  // the built-in ones first
  int ColoursCount() const { return static_cast<int>(allSceneColours_.size()); }
  const std::vector<SceneSkybox>& Skyboxes() const { return sceneSkyboxes_; }
  int SkyboxesCount() const { return static_cast<int>(sceneSkyboxes_.size()); }

  void AddNewColoursDefinition(SceneColours colours);
  void DeleteColoursDefinition(SceneColours colours);  // custom ones only
  void NotifySceneColourEdited(SceneColours colours) { SceneColourEdited(std::move(colours)); }
  void NotifyAvailableSceneColoursChanged() { AvailableSceneColoursChanged(); }

 protected:
  void OnWake() override;

 private:
  void GetSceneColoursFromCache();

  std::vector<SceneColours> sceneColours_;
  std::vector<SceneSkybox> sceneSkyboxes_;
  std::vector<SceneColours> allSceneColours_;
  std::shared_ptr<FileCacheManager> fileCacheManager_;  // set once it has initialised
};

}  // namespace brindlow
