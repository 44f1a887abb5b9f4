#pragma once

#include "engine/core/Ref.h"
#include "ui/widgets/PanelTabs.h"

namespace brindlow {

class GhostArea;
class GroupsPanel;
class GuidesObject;
class GuidesTransformConstraintsPanel;
class MainSideBarPanel;

// The tabs of the info panel. Which of them are offered depends on the kind of the highlighted object.
class AuthorMenuTabbedPanelManager : public TabbedPanelManager {
  RECORD(AuthorMenuTabbedPanelManager);

 public:
  void OnNewObjectHighlighted(const GuidesObject& guidesObject);
  void ShowMainPanel();
  void ShowGhostsPanel();
  void SetTabVisible(const ITabbedPanel& panel, bool isVisible);
  void SetTabEnabled(const ITabbedPanel& panel, bool isEnabled);
  bool ActiveTabAllowed() const;
  void EnsurePanelIsActive();
  void TabSelected(PanelTab* selectedTab, ITabbedPanel* panelToSwitchOn) override;  // ends a manipulation first

 private:
  void Offer(const ITabbedPanel& panel, bool isOffered);

  engine::Ref<MainSideBarPanel> mainPanel_;
  engine::Ref<GuidesTransformConstraintsPanel> constraintsPanel_;
  engine::Ref<GhostArea> ghostsPanel_;
  engine::Ref<GroupsPanel> groupsPanel_;
};

}  // namespace brindlow
