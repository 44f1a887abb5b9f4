#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/Neighbours.h"
#include "shell/start/StartNeighbours.h"

namespace brindlow {

// Sets up "CoreUI", the menus and panels that live as long as the program, and goes on to the start screen.
// Parts that a build doesn't have are left out.
class CoreUISceneManager : public engine::Component {
  RECORD(CoreUISceneManager);

 public:
  static constexpr int kOrder = -100;  // starts before the interaction menu, which reports from its own start

  void ProgressToStartUp();

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  using Part = engine::Ref<ICoreUIPart>;
  engine::Ref<IInteractionMenu> interactionMenu_;
  Part overlayMenu_, panelsInterface_, tooltipManager_, animationManager_, swapMaterialsPanel_, metaDataPanel_,
      productStructurePanel_, minimapPanel_, pmiManager_;
  bool progressToStartUp_ = false;
  std::string startUpSceneName_ = "StartUp";
  std::vector<engine::Ref<engine::SceneObject>> objectsToKeep_;
};

}  // namespace brindlow
