/*
 * Collects the models of a layout and shows them as single rows, as one row for each model file,
 * or as the members of one such file. Changes only mark the page as stale; the next late update
 * rebuilds the entries, switches the headers and lists, and then sets the row count. Each entry is
 * a set of models: one in a plain listing, several possibly in a group. Initialise must come
 * first, because no listing is made without a panel.
 */
#include "inspection/structure/ModelListingOverlay.h"

#include <map>

#include "engine/data/Fields.h"
#include "engine/ui/Layout.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/ILayoutEdits.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/box/ManipulationManager.h"
#include "shell/ApplicationManager.h"
#include "web/records/CADFile.h"

namespace brindlow {

COMPONENT(ModelListingOverlay, FIELD(modelButtonTemplate_).Required(), FIELD(groupButtonTemplate_).Required(),
          FIELD(modelListingContainer_).Required(), FIELD(groupedModelListingContainer_).Required(),
          FIELD(headerTextModelListing_).Required(), FIELD(headerTextGroupedModelListing_).Required(),
          FIELD(backToGroupedModelListingButton_).Required(), METHOD(OnGroupModelsChanged),
          METHOD(OnShowGroupedModelsButtonPressed))

namespace {

constexpr float kRowHeight = 124;

// Models without a file share the default id and therefore end up in one group.
engine::Guid FileOf(const CADAssembly& assembly) {
  return assembly.CADFile() ? assembly.CADFile()->Id : engine::Guid();
}

}  // namespace

void ModelListingOverlay::Initialise(ProductStructurePanel& panel) {
  panel_ = &panel;
  const auto fill = [this](ProductStructurePanelModelButton& row, size_t index) {
    // The entries are rebuilt before the row count is set, so a row that is filled in between may
    // have an index beyond the new end.
    if (index < entries_.size()) row.UpdateButton(*this, entries_[index]);
  };
  modelRows_.Initialise(this, *modelListingContainer_, modelButtonTemplate_, kRowHeight, fill);
  groupRows_.Initialise(this, *groupedModelListingContainer_, groupButtonTemplate_, kRowHeight, fill);
  LayoutState::Instance().LockChanged.Add(this, [this](int, bool) { Refresh(); });
  LayoutState::Instance().ComponentPlaced.Add(this, [this](int) { Refresh(); });
}

void ModelListingOverlay::AddCADAssemblyEntry(CADAssembly& assembly) {
  models_.emplace_back(&assembly);
  Refresh();
}

void ModelListingOverlay::RemoveCADAssemblyEntry(const CADAssembly& assembly) {
  std::erase_if(models_, [&](const CADAssembly* model) { return model == &assembly; });
  Refresh();
}

void ModelListingOverlay::RemoveAllEntries() {
  models_.clear();
  Refresh();
}

void ModelListingOverlay::OnGroupModelsChanged(bool isGrouped) {
  // Changing the grouping also leaves a group whose members were being viewed, since ShowPage gets
  // no group.
  isGrouped_ = isGrouped;
  ShowPage(std::nullopt);
}

void ModelListingOverlay::ShowInfoForGroupedModels(const CADAssembly& member) {
  ShowPage(FileOf(member));
}

void ModelListingOverlay::OnShowGroupedModelsButtonPressed() {
  ShowPage(std::nullopt);
}

void ModelListingOverlay::ShowPage(std::optional<engine::Guid> group) {
  panel_->CloseColourPicker();
  currentViewedModelGrouping_ = group;
  Refresh();
}

void ModelListingOverlay::ListEntries() {
  // This has to come first, because FileOf dereferences the models that remain.
  std::erase_if(models_, [](const CADAssembly* model) { return !model; });  // they were destroyed with their scene
  const auto isViewed = [this](const CADAssembly* model) { return FileOf(*model) == currentViewedModelGrouping_; };
  // When the last member of the viewed group has gone, the page falls back to the full listing
  // instead of staying empty. If no group is viewed, no model matches and the reset changes
  // nothing.
  if (std::ranges::none_of(models_, isViewed)) currentViewedModelGrouping_.reset();

  entries_.clear();
  std::map<engine::Guid, size_t> groupIndex;
  for (const engine::Ref<CADAssembly>& model : models_) {
    if (currentViewedModelGrouping_ && !isViewed(model)) continue;
    const bool joinsGroup = isGrouped_ && !currentViewedModelGrouping_;
    // In a grouped listing emplace returns the index already stored for a file, or stores the next
    // free one. Models from files A, B, A get the indices 0, 1, 0, which gives the entries {A, A}
    // and {B}. Otherwise the index is the end of the list, and each model gets an entry of its
    // own.
    const size_t index =
        joinsGroup ? groupIndex.emplace(FileOf(*model), entries_.size()).first->second : entries_.size();
    if (index == entries_.size()) entries_.emplace_back();
    entries_[index].push_back(model);
  }
}

void ModelListingOverlay::OnLateUpdate() {
  // Without a panel the flag is not touched, so a refresh requested before Initialise is still
  // carried out afterwards.
  if (!panel_ || !std::exchange(isStale_, false)) return;
  ListEntries();
  const bool showsGroups = isGrouped_ && !currentViewedModelGrouping_;
  backToGroupedModelListingButton_->SetActive(currentViewedModelGrouping_.has_value());
  headerTextModelListing_->SetActive(!showsGroups);
  headerTextGroupedModelListing_->SetActive(showsGroups);
  modelListingContainer_->Owner().SetActive(!showsGroups);
  groupedModelListingContainer_->Owner().SetActive(showsGroups);
  // The rebuild follows the switches above, so that it measures the list that is now shown, and
  // precedes SetCount, which relies on that height.
  engine::Layout::RebuildNow(panel_->Owner());  // the number of rows follows from the list's height
  (showsGroups ? groupRows_ : modelRows_).SetCount(entries_.size());
}

void ModelListingOverlay::ManipulationBoxEncapsulateModel(const CADAssembly& assembly) {
  ManipulationManager* box = ManipulationManager::Instance;
  engine::SceneObject* top = assembly.TopNodeObject();
  if (!box || !ILayoutEdits::Instance || !top || !top->Parent()) return;
  SceneryAssembly* scenery = SceneryAssembly::Around(*top);
  // Inside a scenery the box takes an instance ensured for the model's own top object; elsewhere
  // it takes the instance found from the top's parent upwards. If there is none, nothing happens
  // and the menu does not switch tools.
  ComponentInstance* target = scenery ? ComponentInstance::EnsureComponentInstance(*top, scenery->Owner())
                                      : top->Parent()->GetInParents<ComponentInstance>();
  if (!target) return;
  if (!box->ManipulationOn()) ILayoutEdits::Instance->ManipulationBoxComponentSelectionMode(true);
  ManipulationBoxRequested();
  const auto failure = box->ManipulateSpecifiedModel(*target, target, !scenery);
  IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay();
  if (failure && errors) errors->ShowError(failure->title, failure->message);
}

}  // namespace brindlow
