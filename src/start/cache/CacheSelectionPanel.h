#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Template.h"
#include "start/cache/CacheSelectionRow.h"

namespace brindlow {

class QuestionDialogViewModel;

// Lists server caches for the user to choose one, and to clear them after a question.
class CacheSelectionPanel : public engine::Component {
  RECORD(CacheSelectionPanel);

 public:
  using Cache = CacheSelectionRow::Cache;
  using Action = CacheSelectionRow::Action;

  struct Options {
    Action onSelected;
    Action onCacheCleared = nullptr;  // does the clearing; without it caches can't be cleared here
    std::function<void()> onExit = nullptr;
    bool showBackingGraphic = false;
    bool showCacheTotals = false;
  };
  void ShowCacheListing(std::vector<Cache> serverCacheHandlers, Options options);
  void CloseSelectionPanel() { Owner().SetActive(false); }

  void OnClosePanelButtonPressed();
  void OnClearAllServerCachesButtonPressed();

 private:
  void Refresh();
  void ClearServerCache(const Cache& serverCacheHandler);

  engine::Ref<engine::SceneObject> backingGraphic_, contentArea_, clearAllButton_, noCachesBlockingPanel_;
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::UiText> serverCacheTotalText_;
  engine::Ref<QuestionDialogViewModel> questionDialog_;

  std::vector<engine::Ref<CacheSelectionRow>> createdCacheRows_;
  std::vector<Cache> serverCaches_;
  Options options_;
};

}  // namespace brindlow
