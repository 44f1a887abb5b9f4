/*
 * Declares the tile that shows one colour preset and lets the user select or edit it;
 * SetLinkedColours has to come before the other calls, as they work on what it stores.
 */
#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "scenes/worldscenes/SceneColoursManager.h"

namespace engine {
class UiImage;
}

namespace brindlow {

class WorldSceneViewModel;

// A colour preset's tile on the scene selection panel.
class SceneColourSelectionButton : public engine::Component {
  RECORD(SceneColourSelectionButton);

 public:
  void SetLinkedColours(SceneColours colours, WorldSceneViewModel* viewModel);
  void UpdateSelectedState(const SceneColours& selected);
  void OnButtonPressed();
  void OnEditColoursButtonPressed();

 private:
  engine::Ref<engine::SceneObject> selectedOutline_, editColoursButton_;
  engine::Ref<engine::UiImage> baseExampleImage_, gridExampleImage_, baseColourSwatch_, gridColourSwatch_;
  // Shared with the manager's list, so it is the very object that selection compares and editing
  // changes.
  SceneColours linkedColours_;
  engine::Ref<WorldSceneViewModel> worldSceneVM_;
};

}  // namespace brindlow
