/*
 * Decides which tabs of the info panel can be used for a newly highlighted object and makes sure
 * that one panel is showing afterwards. Each optional tab is shown and enabled, or hidden and
 * disabled, by the kind of the object; the main tab is not touched and serves as the fallback.
 * Selecting a tab goes through the panel's own PanelTab.
 */
#include "guides/author/info/AuthorMenuTabbedPanelManager.h"

#include "engine/data/Fields.h"
#include "guides/author/ghosts/GhostArea.h"
#include "guides/author/groups/GroupsPanel.h"
#include "guides/author/info/GuidesTransformConstraintsPanel.h"
#include "guides/author/info/MainSideBarPanel.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/objects/GuidesObject.h"

using namespace engine;

namespace brindlow {

COMPONENT(AuthorMenuTabbedPanelManager, BASE(TabbedPanelManager), FIELD(mainPanel_).Required(),
          FIELD(constraintsPanel_).Required(), FIELD(ghostsPanel_).Required(), FIELD(groupsPanel_).Required())

void AuthorMenuTabbedPanelManager::OnNewObjectHighlighted(const GuidesObject& guidesObject) {
  Offer(*ghostsPanel_, guidesObject.IsGhostParent());
  // An assembly node passes this test and the next, so it gets both tabs, while a group that is
  // neither node nor component gets only this one.
  Offer(*groupsPanel_, guidesObject.IsAssembly() || guidesObject.IsAssemblyNode() || guidesObject.IsGroup());
  Offer(*constraintsPanel_, guidesObject.IsComponent() || guidesObject.IsAssemblyNode());
  // Must follow the offers above, as it reads the visibility they have just set.
  if (!ActiveTabAllowed()) ShowMainPanel();
  EnsurePanelIsActive();
}

void AuthorMenuTabbedPanelManager::Offer(const ITabbedPanel& panel, bool isOffered) {
  SetTabVisible(panel, isOffered);
  SetTabEnabled(panel, isOffered);
}

void AuthorMenuTabbedPanelManager::SetTabVisible(const ITabbedPanel& panel, bool isVisible) {
  panel.RespectiveTab()->SetTabVisible(isVisible);
}

void AuthorMenuTabbedPanelManager::SetTabEnabled(const ITabbedPanel& panel, bool isEnabled) {
  panel.RespectiveTab()->SetTabEnabled(isEnabled);
}

bool AuthorMenuTabbedPanelManager::ActiveTabAllowed() const {
  return ActiveTab() && ActiveTab()->IsVisible() && ActiveTab()->IsEnabled();
}

void AuthorMenuTabbedPanelManager::EnsurePanelIsActive() {
  // An allowed tab does not prove that its panel is switched on, so the scene objects themselves
  // are checked as well.
  if (!mainPanel_->Owner().IsActive() && !groupsPanel_->Owner().IsActive() && !constraintsPanel_->Owner().IsActive() &&
      !ghostsPanel_->Owner().IsActive())
    ShowMainPanel();
}

void AuthorMenuTabbedPanelManager::ShowMainPanel() {
  mainPanel_->RespectiveTab()->SelectTab();
}

void AuthorMenuTabbedPanelManager::ShowGhostsPanel() {
  ghostsPanel_->RespectiveTab()->SelectTab();
}

void AuthorMenuTabbedPanelManager::TabSelected(PanelTab* selectedTab, ITabbedPanel* panelToSwitchOn) {
  if (GuidesManipulationHandler::IsManipulating()) GuidesManipulationHandler::EndManipulation();
  TabbedPanelManager::TabSelected(selectedTab, panelToSwitchOn);
}

}  // namespace brindlow
