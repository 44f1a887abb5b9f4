/*
 * Declares the tile that stands for one world scene. The panel's data reaches it through
 * SetLinkedWorldScene, which must run before the tile can be pressed or outlined.
 */
#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "scenes/worldscenes/WorldSceneManager.h"

namespace engine {
class AspectFitter;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class WorldSceneViewModel;

// A world scene's tile on the scene selection panel.
class WorldSceneSelectionButton : public engine::Component {
  RECORD(WorldSceneSelectionButton);

 public:
  void SetLinkedWorldScene(WorldScene scene, WorldSceneViewModel* viewModel);
  void UpdateSelectedState(const WorldScene& selected);
  void OnButtonPressed();

 private:
  engine::Ref<engine::SceneObject> selectedOutline_;
  engine::Ref<engine::UiImage> thumbnailImage_;
  engine::Ref<engine::AspectFitter> thumbnailAspectFitter_;
  // Must be set, as its size is used for the aspect ratio whenever a scene has no picture.
  std::shared_ptr<engine::Sprite> defaultThumbnail_;
  engine::Ref<engine::UiText> nameText_, sizeOnDiskText_, locationText_, dimensionsText_, sizeText_;
  // Shared, so the definition outlives its removal from the manager's list while a tile shows it.
  WorldScene linkedWorldScene_;
  engine::Ref<WorldSceneViewModel> worldSceneVM_;
};

}  // namespace brindlow
