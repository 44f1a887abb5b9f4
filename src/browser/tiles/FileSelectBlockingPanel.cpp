/*
 * Switches a covering panel on or off and sets its message. Both Block methods end in
 * SetPanelActiveState, so each call replaces the outcome of the one before, even when it finds no
 * reason to block. A caller with several reasons therefore has to test IsShown between them.
 */
#include "browser/tiles/FileSelectBlockingPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "web/IsPlatformEnabled.h"

namespace brindlow {

COMPONENT(FileSelectBlockingPanel, FIELD(messageText_).Required())

void FileSelectBlockingPanel::SetPanelActiveState(bool isActive, const std::string& message) {
  messageText_->SetText(message);
  Owner().SetActive(isActive);
}

bool FileSelectBlockingPanel::IsShown() const {
  return Owner().IsActive();
}

void FileSelectBlockingPanel::BlockIfUnavailable(bool isCached, const std::string& message) {
  const bool isUnavailable = !isCached && !IsPlatformEnabled();
  SetPanelActiveState(isUnavailable, isUnavailable ? message : "");
}

void FileSelectBlockingPanel::BlockIfLoadedAsScenery(engine::Guid id) {
  BaseComponentManager* layout = BaseComponentManager::Instance;
  // Without a layout manager nothing counts as loaded and the panel is hidden. The message is set
  // regardless, as it can't be seen then.
  SetPanelActiveState(layout && layout->IsSceneryAlreadyLoaded(id), "Loaded as Scenery");
}

}  // namespace brindlow
