#pragma once

#include <memory>
#include <string>

#include "engine/core/Ref.h"
#include "guides/author/ghosts/GhostRowUI.h"
#include "ui/lists/RowList.h"
#include "ui/widgets/PanelTabs.h"

namespace engine {
class SceneObject;
class Template;
class Toggle;
}  // namespace engine

namespace brindlow {

class GhostParent;
class GuidesGhost;
class GuidesObject;

// The tab that lists the ghosts which the displayed part has on this step.
class GhostArea : public TabbedPanel {
  RECORD(GhostArea);

 public:
  std::string PanelName() const override { return "Ghosts"; }

  void NewObjectHighlighted(GuidesObject& guidesObject);
  void ShowGhostRow(GuidesGhost& ghost);  // both ignore the ghosts of other parts
  void HideGhostRow(GuidesGhost& ghost);

  void SetAutoMoverButtonsActive(GuidesGhost* ghost, bool active);
  GuidesGhost* TargetGhost() const { return targetGhost_; }  // whose tool is being chosen
  void SetNoGhostsTextActive(bool active);

 protected:
  void OnWake() override;

 private:
  void ListGhosts(const GuidesGhost* leftOut = nullptr);
  void OnManipulationStateChange(GuidesObject* guidesObject, bool isOn);

  engine::Ref<engine::SceneObject> ghostRowContainer_, autoMoverButtons_, noGhostsText_;
  std::shared_ptr<engine::Template> ghostRowPrefab_;
  engine::Ref<engine::Toggle> linkAutomoversToggle_;
  engine::Ref<GhostParent> parent_;
  engine::Ref<GuidesGhost> targetGhost_;
  engine::Ref<GuidesObject> manipulatedObject_;
  RowList<GhostRowUI> rows_;
};

}  // namespace brindlow
