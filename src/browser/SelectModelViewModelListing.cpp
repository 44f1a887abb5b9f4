// Gets the browser's page, from a whole listing or from the platform, and draws it.
#include "browser/listing/ListedName.h"
#include "browser/listing/PagedListingManager.h"
#include "browser/overlays/LayoutSelectOutput.h"
#include "browser/SelectModelViewModel.h"
#include "browser/SortButtonGroup.h"
#include "browser/tiles/ListingTile.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "ui/messages/KeptListText.h"
#include "ui/messages/ProgressDisplays.h"
#include "web/PreferenceManager.h"

namespace brindlow {

namespace {

// Asked anew on each call, since another listing can become current between two calls.
SelectableListingManager& CurrentListing() {
  return ListingManager::Instance().Current();
}

}  // namespace

// A browser that is hidden, or has handed the listing to another, lists again when it is next shown.
bool SelectModelViewModel::IsListing() const {
  return IsActiveAndEnabled() && ListingManager::Instance().CurrentMenuType() == selectModelMenuType_;
}

void SelectModelViewModel::RelistFromFirstPage() {
  pager_.SetPage(0);
  Relist();
}

// A remembered page is forgotten first, even by a hidden browser, so that a later failure cannot
// jump back to a page left over from an earlier turn.
void SelectModelViewModel::Relist() {
  pageBeforeTurn_.reset();
  if (!IsListing()) return;
  const SelectableListingFilterOptions options = FilterOptions();
  // The manager hears of the options before anything is listed, because ShowLocalPage asks it for
  // the current listing without passing them.
  ListingManager::Instance().FilterOptionsChanged(options);
  const bool canPage =
      PreferenceManager::Instance().UsePagedModelListing() && CurrentViewCanUsePagedMode() && !options.CachedOnly;
  // At the root, the libraries and an unsearched projects listing show only folders, which the
  // local listing supplies, so no page is requested. A search term at the root of a projects
  // listing makes this false; at the root of the libraries it stays true.
  const bool showsOnlyFolders =
      !CurrentListing().CurrentFolder() &&
      (dataViewMode_ == EDataViewMode::Libraries || (options.ProjectsListing && options.SearchTerm().empty()));
  if (canPage && !showsOnlyFolders)
    RequestPage();
  else
    ShowLocalPage(canPage);
}

void SelectModelViewModel::ShowLocalPage(bool usePagedFolderSanitization) {
  // An answer still on its way would otherwise replace the local page when it arrived.
  CancelPageRequest();
  usingPagedMode_ = false;
  // Null means that the listing is still to come, which is not the same as an empty one. The tiles
  // are cleared in both cases, but UpdateModelButtons withholds the empty message while waiting.
  const ListedRecords* listing = ListingManager::Instance().GetCurrentListing(usePagedFolderSanitization);
  isWaitingForListing_ = !listing;
  pageItems_.clear();
  if (listing) {
    // The count goes in before the page is taken, since a shorter listing can move the pager to an
    // earlier page.
    pager_.SetCount(static_cast<int>(listing->size()));
    for (ModelListingSelectable* item : pager_.PageOf(*listing)) pageItems_.push_back(item->shared_from_this());
  }
  UpdateModelButtons();
}

// Pages from the platform ---------------------------------------------------------------------------

void SelectModelViewModel::RequestPage() {
  // The old items stay in pageItems_ and on the tiles until an answer comes, so that a failure
  // leaves something to show.
  usingPagedMode_ = isWaitingForListing_ = true;
  emptyMessage_->SetActive(false);
  UpdatePageBackForwardButtons();
  // The answer may come after the browser is gone, so the callback holds a Ref and tests it before
  // use.
  CurrentListing().RequestCurrentListingPageAsync(GetPageQueryFromCurrentOptions(),
                                                  [browser = engine::Ref(this)](const ListingPageResult& result) {
                                                    if (browser) browser->RequestCurrentListingPageComplete(result);
                                                  });
  pagedListingProgressIndicator_->ShowProgressIndeterminate("");
}

// The request is found by its requester, the same this that GetPageQueryFromCurrentOptions puts
// into the query.
void SelectModelViewModel::CancelPageRequest() {
  if (!PagedListingManager::Instance().HasActiveQueryForRequester(*this)) return;
  PagedListingManager::Instance().CancelRequestForRequester(*this);
  if (pagedListingProgressIndicator_) pagedListingProgressIndicator_->Hide();
}

// Offset and page size are read from the pager here, so the page must be set before the request is
// made.
std::shared_ptr<BaseListingPageQuery> SelectModelViewModel::GetPageQueryFromCurrentOptions() {
  const SelectableListingFilterOptions options = FilterOptions();
  const ProjectFolder* folder = CurrentListing().CurrentFolder().get();
  std::optional<engine::Guid> folderId;
  if (folder && !folder->Id.IsEmpty()) folderId = folder->Id;  // a library has none
  // Inside a library the query also carries the folder's name, because a folder without an id
  // leaves folderId unset and could not be told from the root by it.
  if (folder && dataViewMode_ == EDataViewMode::Libraries)
    return std::make_shared<ListingPageQueryLibraryComponents>(dataViewMode_, pager_.Offset(), pager_.PageSize(),
                                                               options.SortType, !options.ShowCommonFiles,
                                                               options.SearchTerm(), folderId, this, folder->Name);
  return std::make_shared<ListingPageQuery>(dataViewMode_, pager_.Offset(), pager_.PageSize(), options.SortType,
                                            !options.ShowCommonFiles, options.SearchTerm(), folderId, this);
}

void SelectModelViewModel::RequestCurrentListingPageComplete(const ListingPageResult& result) {
  pagedListingProgressIndicator_->Hide();
  // Taken out and cleared in one step, so the remembered page serves this answer alone.
  const std::optional<int> pageOnShow = std::exchange(pageBeforeTurn_, std::nullopt);
  // An answer without a query is a failure. The pager goes back to the page whose tiles are still
  // shown, and if there are any, the message also tells of the kept list.
  if (!result.Query) {
    if (pageOnShow) pager_.SetPage(*pageOnShow);
    UpdatePageBackForwardButtons();
    if (pageItems_.empty()) return ShowError("Model Listing Error", result.Error);
    return ShowError("Model Listing Error",
                     "The listing could not be fetched anew.\n" + result.Error + KeptListText(pageListedAt_));
  }
  const int requested = pager_.Page();
  // The immediate folders are added to the total in 64 bits, and a negative total counts as zero.
  // The count may not fall below what has been seen either: at offset 40, with 12 items, no
  // folders and a reported total of 0, the pager gets 52.
  const int64_t count = int64_t{std::max(result.TotalCount, 0)} + result.Query->ImmediateFolderCount;
  const int64_t seen = result.Selectables.empty() ? 0 : pager_.Offset() + std::ssize(result.Selectables);
  pager_.SetCount(static_cast<int>(std::min<int64_t>(std::max(count, seen), INT32_MAX)));
  // SetCount moved the page because the count no longer reaches it. The items received belong to
  // the page that was left, so they are dropped and the new page is requested.
  if (pager_.Page() != requested) return RequestPage();  // the listing has shrunk
  isWaitingForListing_ = false;
  pageItems_ = result.Selectables;
  pageListedAt_ = engine::DateTime::Now();
  UpdateModelButtons();
}

// Drawing -------------------------------------------------------------------------------------------

const SelectModelViewModel::Tiles& SelectModelViewModel::CurrentTiles() const {
  return dataViewMode_ == EDataViewMode::Experiences ? experienceButtonVMs_ : modelButtonVMs_;
}

void SelectModelViewModel::UpdateModelButtons() {
  const Tiles& tiles = CurrentTiles();
  // Tiles past the end of the page get null, so a short last page keeps nothing of the one before.
  for (size_t i = 0; i < tiles.size(); ++i) tiles[i]->SetFile(i < pageItems_.size() ? pageItems_[i] : nullptr);
  const bool isSearch = !FilterOptions().SearchTerm().empty();
  emptyMessage_->Get<engine::UiText>()->SetText(
      !isSearch                          ? "Nothing to show here."
      : CurrentListing().CurrentFolder() ? "Nothing in this folder has that name. The arrow above leaves the folder."
                                         : "Nothing here has that name.");
  emptyMessage_->SetActive(pageItems_.empty() && !isWaitingForListing_);
  UpdatePageBackForwardButtons();
  pageText_->SetText(pageItems_.empty() ? "" : pager_.Text());
  const ProjectFolder* folder = CurrentListing().CurrentFolder().get();
  SetCurrentProject(folder);
  sortButtons_->SetHasDates(dataViewMode_ != EDataViewMode::Libraries || folder);
  if (layoutOutputSelectOverlay_) layoutOutputSelectOverlay_->Hide();
}

void SelectModelViewModel::UpdatePageBackForwardButtons() {
  // The same button leaves a folder, so on the first page it stays usable while there is somewhere
  // to go back to.
  pageUp_->SetInteractable(pager_.HasPrevious() || CurrentListing().PageBackAvailable());
  // Without items there is nothing to turn from, even if the pager still holds the count of an
  // earlier listing.
  pageDown_->SetInteractable(pager_.HasNext() && !pageItems_.empty());
}

void SelectModelViewModel::SetCurrentProject(const ProjectFolder* folder) {
  projectPanel_->SetActive(folder != nullptr);
  if (!folder) return;
  std::string path;
  folder->GetProjectFolderPath(path, true);
  path.pop_back();  // the last line's end
  projectText_->SetText(DisplayName(folder->Name));
  fullProjectText_->SetText(DisplayName(path));
}

// Moving through the listing --------------------------------------------------------------------------

void SelectModelViewModel::PageNext() {
  if (pager_.HasNext()) TurnPage(1);
}

void SelectModelViewModel::PageBack() {
  if (pager_.HasPrevious())
    TurnPage(-1);
  else
    LeaveFolder();
}

// Quick turns are undone together. With page 2 on show, two presses request 3 and then 4, yet the
// remembered page stays 2, and a failure returns there. It is read before Relist, which clears it,
// and stored afterwards, when usingPagedMode_ tells whether an answer is awaited.
void SelectModelViewModel::TurnPage(int pages) {
  const int pageOnShow = pageBeforeTurn_.value_or(pager_.Page());
  pager_.SetPage(pager_.Page() + pages);
  Relist();
  if (usingPagedMode_) pageBeforeTurn_ = pageOnShow;
}

void SelectModelViewModel::LeaveFolder() {
  CurrentListing().PageBack();
  RelistFromFirstPage();
}

void SelectModelViewModel::ProjectTileSelected(const std::shared_ptr<ProjectFolder>& folder) {
  // Names the folder at once; for a requested page, UpdateModelButtons would do so only when the
  // answer arrives.
  SetCurrentProject(folder.get());
  CurrentListing().OpenProjectFolder(folder);
  RelistFromFirstPage();
}

void SelectModelViewModel::RefreshModelData() {
  pager_.SetPage(0);
  ListingManager& listings = ListingManager::Instance();
  listings.RefreshListingData();
  if (!listings.RefreshManager().IsRefreshing()) Relist();  // otherwise the end of the refresh relists
}

void SelectModelViewModel::RefreshView(bool resetOffset) {
  if (dataViewMode_ != EDataViewMode::Scenery && dataViewMode_ != EDataViewMode::Loaded) return;
  if (resetOffset) pager_.SetPage(0);
  // Without this the listing could be drawn again from data prepared earlier.
  CurrentListing().ForceRefreshCurrentListing();
  Relist();
}

void SelectModelViewModel::RefreshSelectableFilterListing() {
  CurrentListing().ForceFilterListing();
  Relist();
}

void SelectModelViewModel::Clear() {
  if (commonToggle_) commonToggle_->Owner().SetActive(false);
  RelistFromFirstPage();
}

void SelectModelViewModel::OnCachedFilesChanged() {
  // A change in the cache alters the listing only while it is limited to cached files.
  if (FilterOptions().CachedOnly) Relist();
}

}  // namespace brindlow
