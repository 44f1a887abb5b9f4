/*
 * Fills a panel with one row for each server cache and keeps it in step as caches are cleared.
 * ShowCacheListing stores the list and the options, and Refresh builds the display from them.
 * Clearing goes through a question; on a yes the cache leaves the list, the caller's action does
 * the clearing, and Refresh runs again.
 */
#include "start/cache/CacheSelectionPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "web/cache/ServerCacheHandler.h"

namespace brindlow {

using Buttons = QuestionDialogViewModel::Buttons;

COMPONENT(CacheSelectionPanel, FIELD(backingGraphic_), FIELD(contentArea_).Required(),
          FIELD(clearAllButton_).Required(), FIELD(noCachesBlockingPanel_).Required(), FIELD(rowTemplate_).Required(),
          FIELD(serverCacheTotalText_).Required(), FIELD(questionDialog_).Required(), METHOD(OnClosePanelButtonPressed),
          METHOD(OnClearAllServerCachesButtonPressed))

void CacheSelectionPanel::ShowCacheListing(std::vector<Cache> serverCacheHandlers, Options options) {
  serverCaches_ = std::move(serverCacheHandlers);
  options_ = std::move(options);
  if (backingGraphic_) backingGraphic_->SetActive(options_.showBackingGraphic);
  Owner().SetActive(true);
  Refresh();
}

void CacheSelectionPanel::Refresh() {
  Action clear;
  // Left empty when the caller gave no action. A lambda set regardless would count as an action,
  // and the rows would show their clear button.
  if (options_.onCacheCleared) clear = [this](const Cache& cache) { ClearServerCache(cache); };
  int allFiles = 0, allKilobytes = 0;
  for (size_t i = 0; i < serverCaches_.size(); ++i) {
    // Rows are kept and reused, and a new one is made only when the index runs past them. After a
    // listing of three, a listing of two refills the first two rows and the loop below hides the
    // third.
    if (i == createdCacheRows_.size())
      createdCacheRows_.emplace_back(rowTemplate_->Make(contentArea_)->Get<CacheSelectionRow>());
    createdCacheRows_[i]->SetServerCache(serverCaches_[i], options_.onSelected, clear);
    int files = 0, kilobytes = 0;
    serverCaches_[i]->GetTotals(files, kilobytes);
    allFiles += files;
    allKilobytes += kilobytes;
  }
  for (size_t i = serverCaches_.size(); i < createdCacheRows_.size(); ++i)
    createdCacheRows_[i]->SetRowVisibility(false);

  const bool hasCaches = !serverCaches_.empty();
  noCachesBlockingPanel_->SetActive(!hasCaches);
  clearAllButton_->SetActive(hasCaches && options_.onCacheCleared);
  serverCacheTotalText_->SetText("Total: " + CachedFilesText(allFiles, allKilobytes));
  serverCacheTotalText_->Owner().SetActive(hasCaches && options_.showCacheTotals);
}

void CacheSelectionPanel::OnClosePanelButtonPressed() {
  if (const std::function<void()> onExit = options_.onExit) onExit();
  CloseSelectionPanel();
}

void CacheSelectionPanel::ClearServerCache(const Cache& serverCacheHandler) {
  // Captures the cache by value: the answer comes later, when the reference passed in may no
  // longer hold.
  const auto clear = [this, serverCacheHandler] {
    std::erase(serverCaches_, serverCacheHandler);
    options_.onCacheCleared(serverCacheHandler);
    Refresh();
  };
  questionDialog_->Show("Clear " + serverCacheHandler->ServerName() + " cache?", Buttons::YesCancel, clear);
}

void CacheSelectionPanel::OnClearAllServerCachesButtonPressed() {
  const auto clearAll = [this] {
    // The list is emptied before the first action runs, and the loop walks the detached copy, so
    // changes to serverCaches_ meanwhile don't disturb it.
    for (const Cache& cache : std::exchange(serverCaches_, {})) options_.onCacheCleared(cache);
    Refresh();
  };
  questionDialog_->Show("Clear all caches?", Buttons::YesCancel, clearAll);
}

}  // namespace brindlow
