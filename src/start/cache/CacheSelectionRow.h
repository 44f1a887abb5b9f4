/*
 * Declares the list row for a server cache, which can be filled again and again with another cache
 * and other actions, and the size text that the row and its panel share.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

class ServerCacheHandler;

// "3 cached files (12 MB)"
std::string CachedFilesText(int fileCount, int kilobytes);

// One server cache in the CacheSelectionPanel.
class CacheSelectionRow : public engine::Component {
  RECORD(CacheSelectionRow);

 public:
  using Cache = std::shared_ptr<ServerCacheHandler>;
  using Action = std::function<void(const Cache&)>;

  // Without a clear action there is no clear button.
  void SetServerCache(Cache serverCacheHandler, Action onSelectedCallback, Action onClearCacheCallback);
  // Hides a spare row without destroying it; SetServerCache shows it again.
  void SetRowVisibility(bool isVisible) { Owner().SetActive(isVisible); }

  void OnSelectServerCacheButtonPressed();
  void OnClearCacheButtonPressed();

 private:
  engine::Ref<engine::UiText> serverCacheName_, alternativeNames_, serverCacheInfo_;
  engine::Ref<engine::SceneObject> clearCacheButton_;
  Cache serverCacheHandler_;
  // The clear action may be empty, and its button is then hidden, so its handler calls it without
  // a test.
  Action onSelectedCallback_, onClearCacheCallback_;
};

}  // namespace brindlow
