#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"

namespace engine {
class InputField;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class CachedFile;
class CacheSelectionPanel;
class FileCacheManager;
class QuestionDialogViewModel;
class ScrollViewContentVisibilityHandler;
class ServerCacheHandler;
class SortButton;
class UITooltipBehaviour;

// Lists the files that a server cache keeps, by name, date or size, and deletes them.
class ManageCachePanel : public engine::Component {
  RECORD(ManageCachePanel);

 public:
  enum class SortType { NameAsc, NameDes, DateAsc, DateDes, SizeAsc, SizeDes };
  using Cache = std::shared_ptr<ServerCacheHandler>;
  using Files = std::vector<std::shared_ptr<CachedFile>>;

  // Shows the server cache in use. Call it at every opening, then SetEnabled.
  void SetupManageCachePanel();
  void SetEnabled(bool isEnabled) { Owner().SetActive(isEnabled); }

  // The controls:
  void OnSortNameButtonPressed();
  void OnSortDateButtonPressed();
  void OnSortSizeButtonPressed();
  void OnFilterTextChanged();
  void ClearFilterText();
  void ClearCacheButtonClicked();
  void ShowServerCacheSelection();

  static void Sort(Files& files, SortType type);

 private:
  void SortBy(SortButton& button, SortType ascending, SortType descending);
  void OnServerCacheSelected(const Cache& cache);
  void OnServerCacheCleared(const Cache& cache);
  void PopulateManageCachePanel();
  void SetCacheSelectButtonState();
  void DeleteCachedEntry(const std::shared_ptr<CachedFile>& file);
  void ShowMessage(const std::string& message);

  engine::Ref<engine::SceneObject> rowParent_;
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<ScrollViewContentVisibilityHandler> rowVisibility_;
  engine::Ref<engine::UiText> messageText_, currentCacheText_;
  engine::Ref<SortButton> sortNameButton_, sortDateButton_, sortSizeButton_;
  engine::Ref<engine::InputField> filterTextInputField_;
  engine::Ref<ButtonBehaviour> cacheSelectionButton_, clearCacheButton_;
  engine::Ref<UITooltipBehaviour> cacheSelectionTooltip_;
  engine::Ref<CacheSelectionPanel> cacheSelectionPanel_;
  engine::Ref<QuestionDialogViewModel> questionDialog_;

  std::shared_ptr<FileCacheManager> fileCacheManager_;
  Cache currentCache_;  // on show, which need not be the one in use; none before the first server
  std::vector<Cache> allCachesWithContent_;
  Files cachedFiles_;
  SortType currentSortType_ = SortType::SizeDes;
};

}  // namespace brindlow
