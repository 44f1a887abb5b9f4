#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "browser/DisplayModeList.h"
#include "browser/listing/ListingManager.h"
#include "shell/InteractionMenuMode.h"
#include "ui/IModelSelection.h"
#include "ui/lists/Pager.h"

namespace engine {
class InputField;
class Selectable;
class Toggle;
}  // namespace engine

namespace brindlow {

class CircularProgressDisplay;
class KeyboardViewModel;
class LayoutSelectOutput;
class ListingTile;
class SelectedModelOverlay;
class SortButtonGroup;

// A model browser: a grid of tiles that shows one page of a listing, the controls that choose, filter, sort and page
// it, and the steps from a chosen tile to ModelSelected. A page is as long as the grid has tiles.
class SelectModelViewModel : public engine::Component, public IModelSelection {
  RECORD(SelectModelViewModel);

 public:
  using MenuType = BrowserMenuType;
  static constexpr int64_t kLargeFileSize = 104857600;  // larger models are loaded only after a question

  MenuType SelectModelMenuType() const { return selectModelMenuType_; }
  EDataViewMode CurrentDataViewMode() const { return dataViewMode_; }
  bool UsingPagedMode() const { return usingPagedMode_; }  // the platform sends the listing page by page
  bool LoadSceneryAsComponent() const;
  bool ShowCachedFilesOnly() const;
  bool UseLayoutHeightOffset() const override;
  bool CurrentViewCanUsePagedMode() const;
  bool CurrentViewCanShowCachedToggle() const;
  const Selectables& PageItems() const { return pageItems_; }
  CircularProgressDisplay& PagedModeProgressIndicator() const;

  // Showing and leaving (SelectModelViewModel.cpp) ------------------------------------------------------
  void Show() override;
  void Exit();   // hides the browser and raises ExitScene
  void Close();  // runs the close action
  void SetCloseAction(std::function<void()> action) { closeAction_ = std::move(action); }
  // Makes this the browser that the shared listing answers to.
  void SetListingManagerState();
  void ShowError(const std::string& title, const std::string& message);
  void SetCintooAddComponentToggleVisibilityState(bool isActive);

  // The controls (SelectModelViewModelControls.cpp) ----------------------------------------------------------------
  void ChangeModelDisplayState(ModelsViewType type);
  void LibrariesToggle(bool isOn) { ChangeTab(isOn, EDataViewMode::Libraries); }
  void LoadedToggle(bool isOn) { ChangeTab(isOn, EDataViewMode::Loaded); }
  void RecentToggle(bool isOn) { ChangeTab(isOn, EDataViewMode::Recent); }
  void ScansToggle(bool isOn) { ChangeTab(isOn, EDataViewMode::Points); }
  void OtherToggle(bool isOn) { ChangeTab(isOn, EDataViewMode::Scenery); }
  void ManikinsToggle(bool isOn) { ChangeTab(isOn, EDataViewMode::Posed); }
  void CintooToggle(bool isOn) { ChangeTab(isOn, EDataViewMode::Cintoo); }
  void ProjectsToggle(bool isOn);
  void ComponentsToggle(bool isOn);
  void OnFilterToggleChanged();  // cached only, common files, or the filter text
  void ClearFilterText();
  void OnSortChanged();

  // The listing (SelectModelViewModelListing.cpp) ------------------------------------------------------------------
  void PageNext();
  void PageBack();  // from the first page it leaves the folder
  void LeaveFolder();
  void ProjectTileSelected(const std::shared_ptr<ProjectFolder>& folder);
  void RefreshModelData() override;
  void RefreshView(bool resetOffset) override;
  void UpdateModelButtons();  // draws the page again
  void Clear();

  // From a tile to a load (SelectModelViewModelHandOff.cpp) ---------------------------------------------------
  void TileSelected(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience);
  void GuideTileSelected(const std::shared_ptr<Guide>& guide);
  void PanoramicTileSelected(const PanoramicFile& panoramic);
  void LoadModel(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience);
  void SelectedModelLoaded(const std::shared_ptr<CADFile>& loadedFile) override;
  // Fetches the record again and lists it. None while offline, and in paged mode.
  engine::Task<std::shared_ptr<CADFile>> UpdateIndividualCADFile(engine::Guid modelID);

  // No caller yet.
  int SelectablesTotalCount() const { return pager_.Count(); }
  void RefreshSelectableFilterListing();

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;

 private:
  using Tiles = std::vector<engine::Ref<ListingTile>>;

  Tiles CollectTiles(const engine::SceneObject* container);
  void ApplyStoredChoices();
  void ShowSignInState();
  void UpdateWebStatus();
  void OnMenuModeChanged(InteractionMenuMode mode);
  void RefreshDataError(const std::string& title, const std::string& message);

  SelectableListingFilterOptions FilterOptions() const;
  void ChangeTab(bool isOn, EDataViewMode mode);
  void ChangeDataViewMode(EDataViewMode mode);
  void ShowControlsOfView();
  void OnKeyboardClosed(KeyboardViewModel* keyboard);

  bool IsListing() const;
  void Relist();
  void RelistFromFirstPage();
  void TurnPage(int pages);
  void ShowLocalPage(bool usePagedFolderSanitization);
  void RequestPage();
  void CancelPageRequest();
  std::shared_ptr<BaseListingPageQuery> GetPageQueryFromCurrentOptions();
  void RequestCurrentListingPageComplete(const ListingPageResult& result);
  void UpdatePageBackForwardButtons();
  void SetCurrentProject(const ProjectFolder* folder);
  void OnCachedFilesChanged();
  const Tiles& CurrentTiles() const;

  void AskBeforeLoading(const std::shared_ptr<CADFile>& file, const std::shared_ptr<Experience>& experience);
  engine::Routine LoadGuide(std::shared_ptr<Guide> guide);
  engine::Routine UpdateLoadedFile(engine::Guid modelID);
  engine::Routine LaunchPanoramaInKioskMode();

  // Set in the scene. Only a layout's browser has tabs, and only the main one has experiences and a view list.
  MenuType selectModelMenuType_ = MenuType::None;
  engine::Ref<engine::SceneObject> modelContainer_, experienceContainer_;
  engine::Ref<SelectedModelOverlay> selectedModelOverlay_;
  engine::Ref<LayoutSelectOutput> layoutOutputSelectOverlay_;
  engine::Ref<DisplayModeList> displayModeList_;
  engine::Ref<SortButtonGroup> sortButtons_;
  engine::Ref<engine::Selectable> backButton_, pageUp_, pageDown_, refreshButton_;
  engine::Ref<engine::Toggle> cachedOnlyToggle_, projectsToggle_, commonToggle_, filterToggle_;
  engine::Ref<engine::Toggle> componentToggle_, layoutHeightOffsetToggle_, cintooToggle_;
  engine::Ref<engine::InputField> filterTextInputField_;
  engine::Ref<engine::UiText> statusText_, projectText_, fullProjectText_, pageText_;
  engine::Ref<engine::SceneObject> projectPanel_, emptyMessage_;
  engine::Ref<CircularProgressDisplay> pagedListingProgressIndicator_;

  Tiles modelButtonVMs_, experienceButtonVMs_;
  EDataViewMode dataViewMode_ = EDataViewMode::None;
  ModelsViewType currentViewType_ = ModelsViewType::Models;
  std::string filterString_;  // as it was when the keyboard closed
  Pager pager_;
  Selectables pageItems_;
  engine::DateTime pageListedAt_;  // of those that the platform sent as a page
  bool isWaitingForListing_ = false;
  bool usingPagedMode_ = false;
  std::optional<int> pageBeforeTurn_;  // still on show while the next one is requested
  std::function<void()> closeAction_;
  engine::RoutineHandle guideChoice_;
};

}  // namespace brindlow
