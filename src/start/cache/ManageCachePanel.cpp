/*
 * Shows the files of one server cache as filtered, sorted rows, and deletes single files or whole
 * caches. SetupManageCachePanel loads the caches and picks the one in use; OnServerCacheSelected
 * then fetches its files into cachedFiles_. Filtering, sorting and deleting all end in
 * PopulateManageCachePanel, which rebuilds the rows from that list. Changes to the files or caches
 * are followed by SetCacheSelectButtonState, so that the buttons match what is left.
 */
#include "start/cache/ManageCachePanel.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "shell/Managers.h"
#include "shell/SceneObjectExtensions.h"
#include "start/cache/CachedFileRow.h"
#include "start/cache/CacheSelectionPanel.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/lists/ScrollViewContentVisibilityHandler.h"
#include "ui/lists/SortButton.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/tooltips/HoverTooltips.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

COMPONENT(ManageCachePanel, FIELD(rowParent_).Required(), FIELD(rowTemplate_).Required(),
          FIELD(rowVisibility_).Required(), FIELD(messageText_).Required(), FIELD(currentCacheText_).Required(),
          FIELD(sortNameButton_).Required(), FIELD(sortDateButton_).Required(), FIELD(sortSizeButton_).Required(),
          FIELD(filterTextInputField_).Required(), FIELD(cacheSelectionButton_).Required(),
          FIELD(clearCacheButton_).Required(), FIELD(cacheSelectionTooltip_).Required(),
          FIELD(cacheSelectionPanel_).Required(), FIELD(questionDialog_).Required(), METHOD(OnSortNameButtonPressed),
          METHOD(OnSortDateButtonPressed), METHOD(OnSortSizeButtonPressed), METHOD(OnFilterTextChanged),
          METHOD(ClearFilterText), METHOD(ClearCacheButtonClicked), METHOD(ShowServerCacheSelection),
          METHOD(SetEnabled))

void ManageCachePanel::SetupManageCachePanel() {
  fileCacheManager_ = Managers::Get<FileCacheManager>();
  // The answer arrives through a callback, and the setup goes on without waiting for it. The
  // callback holds the manager itself, not this panel.
  if (fileCacheManager_->IsOldCacheSystemDetected())
    questionDialog_->Show(
        "Old cache system detected. This is no longer usable in this version of the application. Do you wish to clear "
        "the old cache files?",
        QuestionDialogViewModel::Buttons::YesNo, [cache = fileCacheManager_] { cache->ClearOldCacheSystem(); });
  allCachesWithContent_ = fileCacheManager_->AllCachesWithContent();
  // The sort type and the three buttons are set separately and have to agree: largest first, with
  // only the size button selected.
  currentSortType_ = SortType::SizeDes;
  sortSizeButton_->SetInitialSelectedSortButton(true);
  sortDateButton_->SetButtonUnselected();
  sortNameButton_->SetButtonUnselected();
  // Comes last, because it removes an empty cache from allCachesWithContent_ and fills the list by
  // currentSortType_.
  OnServerCacheSelected(fileCacheManager_->CurrentServerCache());
}

// The cache may be null, which gives an empty list and an empty title.
void ManageCachePanel::OnServerCacheSelected(const Cache& cache) {
  currentCache_ = cache;
  cachedFiles_ = cache ? cache->GetListOfAllCachedFiles() : Files();
  currentCacheText_->SetText(cache ? cache->ServerName() : "");
  // A cache without files is not offered for selection, even though it can be the one on show.
  if (cachedFiles_.empty()) std::erase(allCachesWithContent_, cache);
  PopulateManageCachePanel();
  cacheSelectionPanel_->CloseSelectionPanel();
  SetCacheSelectButtonState();
}

void ManageCachePanel::SetCacheSelectButtonState() {
  // The selection button is of use only if there is a cache other than the one shown. With A on
  // show, the list {A, B} enables it and {A} does not.
  const bool hasOthers = std::ranges::any_of(allCachesWithContent_, [&](const Cache& c) { return c != currentCache_; });
  cacheSelectionButton_->SetInteractable(hasOthers);
  clearCacheButton_->SetInteractable(!cachedFiles_.empty());
  cacheSelectionTooltip_->SetName(currentCache_ ? "Current Server Cache '" + currentCache_->ServerName() + "'" : "");
  cacheSelectionTooltip_->SetDescription(
      hasOthers ? "Multiple server cache entries detected, click to open cache selection panel" : "");
}

// Relies on the order of SortType: each ascending value stands directly before its descending one,
// name before date before size. A new value in between would change which branch the <= tests
// take.
void ManageCachePanel::Sort(Files& files, SortType type) {
  const auto compare = [type](const CachedFile& a, const CachedFile& b) -> int64_t {
    if (type <= SortType::NameDes) return engine::Compare(a.FileName(), b.FileName());
    if (type <= SortType::DateDes) return a.DateCreated < b.DateCreated ? -1 : b.DateCreated < a.DateCreated;
    return a.FileSize() - b.FileSize();
  };
  const bool isDescending = type == SortType::NameDes || type == SortType::DateDes || type == SortType::SizeDes;
  // Descending order swaps the arguments instead of reversing the result, so equal files keep
  // their cache order both ways. Sizes 3, 7 (first), 7 (second) become 7 (first), 7 (second), 3.
  std::ranges::stable_sort(
      files, [&](const auto& a, const auto& b) { return isDescending ? compare(*b, *a) < 0 : compare(*a, *b) < 0; });
}

// Works on a copy, so cachedFiles_ keeps every file of the cache in its original order and a
// changed filter can bring files back without fetching them again.
void ManageCachePanel::PopulateManageCachePanel() {
  const std::string& filter = filterTextInputField_->Text();
  Files shown;
  std::ranges::copy_if(cachedFiles_, std::back_inserter(shown), [&](const std::shared_ptr<CachedFile>& file) {
    return engine::ContainsIgnoringCase(file->FileName(), filter);
  });
  Sort(shown, currentSortType_);

  TransformExtensions::RemoveContents(rowParent_);
  ScrollViewContentVisibilityHandler::Rows rows;
  for (const std::shared_ptr<CachedFile>& file : shown) {
    engine::SceneObject* row = rowTemplate_->Make(rowParent_);
    // The row is linked right after it is made, since it reads its file only once, on waking. It
    // may still be inactive, hence the search that includes inactive objects. The callback holds
    // its own pointer to the file, independent of cachedFiles_.
    row->GetBelow<CachedFileRow>(engine::Reach::InactiveToo)->SetLinkedFile(file, [this, file] {
      DeleteCachedEntry(file);
    });
    rows.emplace_back(row->Get<ScrollViewElementActiveStateHandler>());
  }
  rowVisibility_->SetViewContent(std::move(rows));

  // Tells apart three cases: rows to show, files that the filter hides, and no files at all. The
  // last one names the server only if there is a current cache.
  if (!shown.empty())
    ShowMessage("");
  else if (!cachedFiles_.empty())
    ShowMessage("No files in the cache containing this filter text.");
  else
    ShowMessage(currentCache_ ? "No cached data associated with " + currentCache_->ServerName()
                              : "Nothing has been downloaded yet.");
}

// An empty message also switches the text's object off.
void ManageCachePanel::ShowMessage(const std::string& message) {
  messageText_->SetText(message);
  messageText_->Owner().SetActive(!message.empty());
}

// The press is handled first and the direction read afterwards, so the sort follows the button's
// state after the press. The other two buttons are deselected, leaving one active sort key.
void ManageCachePanel::SortBy(SortButton& button, SortType ascending, SortType descending) {
  button.OnSortButtonPressed();
  for (SortButton* other : {sortNameButton_.Get(), sortDateButton_.Get(), sortSizeButton_.Get()})
    if (other != &button) other->SetButtonUnselected();
  currentSortType_ = button.SortDescending() ? descending : ascending;
  PopulateManageCachePanel();
}

void ManageCachePanel::OnSortNameButtonPressed() {
  SortBy(*sortNameButton_, SortType::NameAsc, SortType::NameDes);
}

void ManageCachePanel::OnSortDateButtonPressed() {
  SortBy(*sortDateButton_, SortType::DateAsc, SortType::DateDes);
}

void ManageCachePanel::OnSortSizeButtonPressed() {
  SortBy(*sortSizeButton_, SortType::SizeAsc, SortType::SizeDes);
}

void ManageCachePanel::OnFilterTextChanged() {
  PopulateManageCachePanel();
}

void ManageCachePanel::ClearFilterText() {
  filterTextInputField_->SetText("");
}

void ManageCachePanel::ClearCacheButtonClicked() {
  if (!currentCache_) return;
  // The callback keeps the cache that the question names, so a yes clears that one even if another
  // has been selected in the meantime.
  questionDialog_->Show("Clear " + currentCache_->ServerName() + " cache?", QuestionDialogViewModel::Buttons::YesCancel,
                        [this, cache = currentCache_] { OnServerCacheCleared(cache); });
}

// Called from the question and from the selection panel, so the cache need not be the one on show.
// The rows are rebuilt only if it is, but the buttons are updated either way because the choice of
// other caches may have shrunk.
void ManageCachePanel::OnServerCacheCleared(const Cache& cache) {
  fileCacheManager_->ClearServerCache(cache);
  std::erase(allCachesWithContent_, cache);
  if (cache == currentCache_) {
    cachedFiles_.clear();
    PopulateManageCachePanel();
  }
  SetCacheSelectButtonState();
}

void ManageCachePanel::ShowServerCacheSelection() {
  // Selecting a cache closes the selection panel through OnServerCacheSelected;
  // OnServerCacheCleared does not close it.
  cacheSelectionPanel_->ShowCacheListing(allCachesWithContent_,
                                         {.onSelected = [this](const Cache& cache) { OnServerCacheSelected(cache); },
                                          .onCacheCleared = [this](const Cache& cache) { OnServerCacheCleared(cache); },
                                          .showCacheTotals = true});
}

void ManageCachePanel::DeleteCachedEntry(const std::shared_ptr<CachedFile>& file) {
  file->DeleteCachedFile();  // first, or it could be taken back into the list
  // currentCache_ is set here: without a cache there are no files, and so no rows to delete from.
  currentCache_->RemoveFromCachedUnderstanding(file);
  std::erase(cachedFiles_, file);
  if (cachedFiles_.empty()) std::erase(allCachesWithContent_, currentCache_);
  PopulateManageCachePanel();
  SetCacheSelectButtonState();
}

}  // namespace brindlow
