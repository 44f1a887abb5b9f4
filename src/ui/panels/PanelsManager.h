#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class BasePanelBehaviour;
class PanelsManagerInterface;

// The registry of the floating panels: it gives them their place in the scene and in front of the user.
class PanelsManager : public engine::Component {
  RECORD(PanelsManager);

 public:
  static constexpr int kOrder = -300;  // before the panels
  static inline engine::Ref<PanelsManager> Instance;
  // How far a panel steps back, to the right and up for one that opens in its place, so that both title bars show. Deep
  // enough that panels which turn to the eyes don't cut through each other.
  static constexpr engine::Vec3 kStepAside{0.04f, 0.14f, 0.14f};
  using Panels = std::vector<BasePanelBehaviour*>;                  // for use at once
  using KeptPanels = std::vector<engine::Ref<BasePanelBehaviour>>;  // some may be gone later

  void Initialise();

  engine::SceneObject* PanelsParent() const { return panelsParent_; }
  const KeptPanels& AllPanels() const { return allPanels_; }
  Panels AllAvailablePanels() const;
  Panels GetAvailablePanelsSorted();  // by name

  // The list of panels that the user opens from the menu.
  void LinkInterface(PanelsManagerInterface* list);
  void UpdateInterface();
  void SetPanelsDisplayActiveState(bool isActive);
  static inline engine::Event<bool> DisplayChanged;  // the list was opened or closed

  void LinkPanel(BasePanelBehaviour* panel);
  void UnlinkPanel(BasePanelBehaviour* panel);
  // In front of the eyes, or between them and the list when that is near and not carried on the hand.
  void SummonPanel(BasePanelBehaviour* panel);

  // Gives those it has hidden, for ShowSelectedPanels.
  KeptPanels MinimiseAvailablePanels(const KeptPanels& panelsToKeepMaximised = {});
  void ShowSelectedPanels(const KeptPanels& panelsToShow);

 protected:
  void OnWake() override;

 private:
  engine::Ref<engine::SceneObject> panelsParent_;
  engine::Ref<PanelsManagerInterface> interface_;
  KeptPanels allPanels_;
  bool hasInitialised_ = false;
};

// Makes the panel a child of the object that follows the interaction menu, or of `freePanels` again. It keeps its pose.
void MovePanelWithMenu(engine::SceneObject& panel, bool isLocked, engine::SceneObject* freePanels);

}  // namespace brindlow
