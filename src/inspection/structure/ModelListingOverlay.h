#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "inspection/structure/ProductStructurePanelModelButton.h"
#include "ui/lists/RowWindow.h"

namespace brindlow {

class ProductStructurePanel;

// The panel's page that lists a layout's models: each by itself, or in groups of those that come from one model file.
class ModelListingOverlay : public engine::Component {
  RECORD(ModelListingOverlay);

 public:
  using Models = ProductStructurePanelModelButton::Models;
  // Raised before the manipulation box encloses a model, so that the layout's menu switches to that tool.
  static inline engine::Event<> ManipulationBoxRequested;

  void Initialise(ProductStructurePanel& panel);
  ProductStructurePanel& Panel() const { return *panel_; }
  void AddCADAssemblyEntry(CADAssembly& assembly);
  void RemoveCADAssemblyEntry(const CADAssembly& assembly);
  void RemoveAllEntries();
  size_t ModelButtonsCount() const { return models_.size(); }
  void Refresh() { isStale_ = true; }  // at the end of the frame, because a layout adds hundreds of models at once

  void OnGroupModelsChanged(bool isGrouped);
  void ShowInfoForGroupedModels(const CADAssembly& member);
  void OnShowGroupedModelsButtonPressed();  // back from a group's members
  static void ManipulationBoxEncapsulateModel(const CADAssembly& assembly);

 protected:
  void OnEnable() override { Refresh(); }
  void OnLateUpdate() override;

 private:
  void ShowPage(std::optional<engine::Guid> group);
  void ListEntries();

  std::shared_ptr<engine::Template> modelButtonTemplate_, groupButtonTemplate_;
  engine::Ref<engine::ScrollView> modelListingContainer_, groupedModelListingContainer_;
  engine::Ref<engine::SceneObject> headerTextModelListing_, headerTextGroupedModelListing_,
      backToGroupedModelListingButton_;

  engine::Ref<ProductStructurePanel> panel_;
  Models models_;  // in the order of loading
  bool isGrouped_ = false;
  std::optional<engine::Guid> currentViewedModelGrouping_;  // the model file whose members are listed
  std::vector<Models> entries_;
  bool isStale_ = true;
  RowWindow<ProductStructurePanelModelButton> modelRows_, groupRows_;
};

}  // namespace brindlow
