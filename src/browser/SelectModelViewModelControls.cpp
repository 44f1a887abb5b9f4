// What a browser's view list, tabs, toggles, filter field and sort buttons do.
#include "browser/SelectModelViewModel.h"
#include "browser/SortButtonGroup.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "web/IsPlatformEnabled.h"

namespace brindlow {

namespace {

bool IsAnyOf(EDataViewMode mode, std::initializer_list<EDataViewMode> modes) {
  return std::ranges::find(modes, mode) != modes.end();
}

}  // namespace

// The views Loaded and Recent don't show the toggle, and list nothing but what was added as a component.
bool SelectModelViewModel::LoadSceneryAsComponent() const {
  using enum EDataViewMode;
  return IsAnyOf(dataViewMode_, {Loaded, Recent}) || (componentToggle_ && componentToggle_->IsOn());
}

bool SelectModelViewModel::ShowCachedFilesOnly() const {
  return cachedOnlyToggle_->IsOn();
}

bool SelectModelViewModel::UseLayoutHeightOffset() const {
  return layoutHeightOffsetToggle_ && layoutHeightOffsetToggle_->IsOn();
}

bool SelectModelViewModel::CurrentViewCanUsePagedMode() const {
  using enum EDataViewMode;
  return !IsAnyOf(dataViewMode_, {None, Loaded, Recent, Points, Posed, Cintoo});
}

bool SelectModelViewModel::CurrentViewCanShowCachedToggle() const {
  using enum EDataViewMode;
  // Offline the toggle has no use, since FilterOptions then asks for cached files anyway.
  return IsPlatformEnabled() && !IsAnyOf(dataViewMode_, {Loaded, Recent, Posed, Cintoo});
}

// Offline, only cached files are listed, whatever the toggle says. Online without a sign-in, only
// common files are. Offline and signed out, ShowOnlyCommonFiles is false, so cached files of
// projects stay in the listing.
SelectableListingFilterOptions SelectModelViewModel::FilterOptions() const {
  const bool isOnline = IsPlatformEnabled();
  return {.SortType = sortButtons_->SortType(),
          .CachedOnly = !isOnline || ShowCachedFilesOnly(),
          .ProjectsListing = projectsToggle_->IsOn(),
          .ShowCommonFiles = !commonToggle_ || commonToggle_->IsOn(),
          .ShowOnlyCommonFiles = isOnline && !IsSignedIn(),
          .FilterString = filterString_,
          .FilterStringEnabled = filterToggle_->IsOn()};
}

void SelectModelViewModel::ChangeModelDisplayState(ModelsViewType type) {
  using enum EDataViewMode;
  // In the order of ModelsViewType, whose value is the index: Panoramic is 2 and gives Panoramics.
  constexpr EDataViewMode kModes[] = {CADFiles, Guides, Panoramics, Experiences};
  // The new view is stored before the change, because ShowControlsOfView reads it. Choosing the
  // current view again does nothing.
  if (std::exchange(currentViewType_, type) != type) ChangeDataViewMode(kModes[static_cast<int>(type)]);
}

void SelectModelViewModel::ChangeTab(bool isOn, EDataViewMode mode) {
  // A tab that goes off reports here too; only the one that comes on changes the mode.
  if (isOn) ChangeDataViewMode(mode);
}

void SelectModelViewModel::ChangeDataViewMode(EDataViewMode mode) {
  dataViewMode_ = mode;
  // Comes before FilterOptions is read, as it may switch the cached-only toggle off.
  ShowControlsOfView();
  pager_.SetCount(0);
  pageItems_.clear();  // they are of another kind, and the new page may take a while
  // While this browser isn't listing, the shared manager is left alone; SetListingManagerState
  // hands it the mode later.
  if (IsListing()) ListingManager::Instance().ChangeDisplayMode(selectModelMenuType_, mode, FilterOptions());
  RelistFromFirstPage();
  // The requested page comes later, so the emptied tiles are drawn now.
  if (usingPagedMode_) UpdateModelButtons();
}

void SelectModelViewModel::ShowControlsOfView() {
  using enum EDataViewMode;
  if (displayModeList_) displayModeList_->ShowCurrent(currentViewType_);
  modelContainer_->SetActive(dataViewMode_ != Experiences);
  if (experienceContainer_) experienceContainer_->SetActive(dataViewMode_ == Experiences);
  // Follows dataViewMode_, since the experience grid may have another number of tiles: a grid of
  // 12 makes pages of 12.
  pager_.SetPageSize(static_cast<int>(CurrentTiles().size()));

  // Left on, a hidden toggle would go on filtering without the user seeing why.
  if (!CurrentViewCanShowCachedToggle()) cachedOnlyToggle_->SetOnQuietly(false);
  cachedOnlyToggle_->Owner().SetActive(CurrentViewCanShowCachedToggle());
  projectsToggle_->Owner().SetActive(selectModelMenuType_ != MenuType::Layout || dataViewMode_ == Scenery);
  if (componentToggle_) componentToggle_->Owner().SetActive(dataViewMode_ == Scenery);
}

void SelectModelViewModel::ProjectsToggle(bool isOn) {
  // The main browser stores this choice in OnDisable instead.
  if (selectModelMenuType_ == MenuType::Layout)
    ApplicationManager::Instance().SetLayoutsGroupByProjectOnByDefault(isOn);
  RelistFromFirstPage();
}

// Doesn't relist: the toggle is read through LoadSceneryAsComponent, not by FilterOptions.
void SelectModelViewModel::ComponentsToggle(bool isOn) {
  if (selectModelMenuType_ == MenuType::Layout)
    ApplicationManager::Instance().SetLayoutsLoadAsComponentOnByDefault(isOn);
}

void SelectModelViewModel::OnFilterToggleChanged() {
  RelistFromFirstPage();
}

void SelectModelViewModel::OnSortChanged() {
  // Another order leaves as many items as before, so the page number remains valid; a filter can
  // shorten the listing and starts from the first page.
  Relist();
}

void SelectModelViewModel::ClearFilterText() {
  // The two differ while typed text hasn't been applied yet, so both must be empty before there is
  // nothing to do.
  if (filterTextInputField_->Text().empty() && filterString_.empty()) return;
  filterTextInputField_->SetText("");
  filterString_.clear();
  RelistFromFirstPage();
}

void SelectModelViewModel::OnKeyboardClosed(KeyboardViewModel* keyboard) {
  // The keyboard serves other fields too, and their text is no filter.
  if (keyboard->InputField() != filterTextInputField_) return;
  // Quietly, because the relisting below covers it. It must be on before then, or the new text
  // would be ignored.
  filterToggle_->SetOnQuietly(true);
  filterString_ = filterTextInputField_->Text();
  RelistFromFirstPage();
}

}  // namespace brindlow
