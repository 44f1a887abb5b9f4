/*
 * Shows a server cache's name, other names and size, and passes button presses on to the actions
 * it was given. SetServerCache has to come first, since both button handlers use what it stores.
 */
#include "start/cache/CacheSelectionRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "web/cache/ServerCacheHandler.h"

namespace brindlow {

COMPONENT(CacheSelectionRow, FIELD(serverCacheName_).Required(), FIELD(alternativeNames_).Required(),
          FIELD(serverCacheInfo_).Required(), FIELD(clearCacheButton_).Required(),
          METHOD(OnSelectServerCacheButtonPressed), METHOD(OnClearCacheButtonPressed))

std::string CachedFilesText(int fileCount, int kilobytes) {
  // The limit is in kilobytes, and the division drops the remainder: 9999 gives "9999 KB", 10000
  // gives "9 MB" and 12288 gives "12 MB".
  constexpr int kFirstAsMegabytes = 10000;
  const std::string size =
      kilobytes >= kFirstAsMegabytes ? fmt::format("{} MB", kilobytes / 1024) : fmt::format("{} KB", kilobytes);
  return fmt::format("{} cached {} ({})", fileCount, fileCount == 1 ? "file" : "files", size);
}

void CacheSelectionRow::SetServerCache(Cache serverCacheHandler, Action onSelectedCallback,
                                       Action onClearCacheCallback) {
  serverCacheHandler_ = std::move(serverCacheHandler);
  onSelectedCallback_ = std::move(onSelectedCallback);
  onClearCacheCallback_ = std::move(onClearCacheCallback);
  clearCacheButton_->SetActive(static_cast<bool>(onClearCacheCallback_));

  serverCacheName_->SetText(serverCacheHandler_->ServerName());
  std::string names;
  // Two further names A and B become "Also A, B"; with none the text stays empty and its label is
  // hidden.
  for (const std::string& name : serverCacheHandler_->AlternativeServerNames())
    names += (names.empty() ? "Also " : ", ") + name;
  alternativeNames_->SetText(names);
  alternativeNames_->Owner().SetActive(!names.empty());
  int files = 0, kilobytes = 0;
  serverCacheHandler_->GetTotals(files, kilobytes);
  serverCacheInfo_->SetText(CachedFilesText(files, kilobytes));
  SetRowVisibility(true);
}

void CacheSelectionRow::OnSelectServerCacheButtonPressed() {
  // Copied first, because the action may lead to SetServerCache on this row, which would replace
  // the function while it runs.
  const Action action = onSelectedCallback_;
  action(serverCacheHandler_);
}

void CacheSelectionRow::OnClearCacheButtonPressed() {
  const Action action = onClearCacheCallback_;
  action(serverCacheHandler_);
}

}  // namespace brindlow
