/*
 * Passes the guide's start and its changes of mode on to the author menu, and can hide the menu
 * for a while without forgetting that it was on.
 */
#include "guides/author/menu/AuthorMenuManager.h"

#include "engine/data/Fields.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/author/media/MediaPanel.h"
#include "guides/author/menu/AuthorMenu.h"
#include "guides/model/GuidesManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(AuthorMenuManager, FIELD(authorMenu_).Required(), FIELD(mediaPanel_).Required())

void AuthorMenuManager::OnWake() {
  Instance = this;
  GuidesManager& session = *GuidesManager::Instance;
  session.OnModeChange.Add(this, [this] { SetAuthorMenuActive(GuidesManager::Instance->IsAuthorMode()); });
  session.OnGuideStarted.Add(this, &AuthorMenuManager::OnGuideStarted);
}

void AuthorMenuManager::OnGuideStarted() {
  authorMenu_->StartGuide();
  AuthorMenuInfoPanel::Instance->SetNoObjectHighlightedPanelActive();
}

void AuthorMenuManager::SetAuthorMenuActive(bool active) {
  // Records the mode's wish, not whether the menu is visible now.
  isOn_ = active;
  authorMenu_->SetMenuActive(active);
  if (!active) mediaPanel_->SetPanelActiveState(false);  // which ends delete mode
}

void AuthorMenuManager::SetSuspended(bool isSuspended) {
  // isOn_ stays as it is, so ending the suspension brings the menu back, while a menu switched off
  // by the mode stays hidden.
  if (isOn_) authorMenu_->SetMenuActive(!isSuspended);
}

}  // namespace brindlow
