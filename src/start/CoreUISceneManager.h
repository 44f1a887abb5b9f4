#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class MetaDataPanelViewModel;
class MinimapPanel;
class ProductStructurePanel;
class PMIManager;
class SectioningViewModel;
class SwapMaterialsViewModel;

// Keeps the menus and panels of "CoreUI" for the whole run, and loads the start screen once they are ready.
class CoreUISceneManager : public engine::Component {
  RECORD(CoreUISceneManager);

 public:
  static constexpr int kOrder = -400;  // before the interaction menu, which tells when it is ready
  void ProgressToStartUp();

 protected:
  void OnStart() override;

 private:
  bool progressToStartUp_ = false;
  std::string startUpSceneName_ = "StartUp";
  std::vector<engine::Ref<engine::SceneObject>> objectsToKeep_;
  engine::Ref<MetaDataPanelViewModel> metaDataPanel_;
  engine::Ref<PMIManager> pmiManager_;
  engine::Ref<MinimapPanel> minimapPanel_;
  engine::Ref<ProductStructurePanel> productStructurePanel_;
  engine::Ref<SwapMaterialsViewModel> swapMaterialsPanel_;
  engine::Ref<SectioningViewModel> sectioningPanel_;
};

}  // namespace brindlow
