#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class Template;
}  // namespace engine

namespace brindlow {

class BasePanelBehaviour;
class PanelInterfaceListRow;
class PanelsManager;

// The list of the floating panels that the user opens from the menu, and its button that arranges them.
class PanelsManagerInterface : public engine::Component {
  RECORD(PanelsManagerInterface);

 public:
  static constexpr int kOrder = -290;  // after the manager, before the panels

  void Initialise();  // once; closes the list

  engine::SceneObject* PanelsParent() const { return panelsParent_; }
  const std::shared_ptr<engine::Sprite>& PanelShowingIcon() const { return panelShowingIcon_; }
  const std::shared_ptr<engine::Sprite>& PanelHiddenIcon() const { return panelHiddenIcon_; }

  void UpdateInterface();    // the rows again
  void AutoSortAllPanels();  // all shown panels on rings around the user

  // Where a ring begins whose first panel is the one of this index, so that it is even on both sides. Degrees.
  float DetermineRotation(int panelStart) const;

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void PlaceOnRings();

  engine::Ref<engine::SceneObject> panelsParent_;
  std::shared_ptr<engine::Template> row_;
  engine::Ref<engine::SceneObject> rowParent_;
  std::shared_ptr<engine::Sprite> panelShowingIcon_, panelHiddenIcon_;
  float startingRingHeight_ = 0.5f;  // above the menu, metres
  float dynamicMaxWidth_ = 180;      // degrees of a ring
  engine::Ref<PanelsManager> panelsManager_;
  std::vector<engine::Ref<PanelInterfaceListRow>> instantiatedRows_;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
