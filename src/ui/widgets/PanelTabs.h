// Panels that share one place, chosen by tabs.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class PanelTab;
class TabbedPanelManager;

// A panel that a tab shows.
class ITabbedPanel {
 public:
  virtual ~ITabbedPanel() = default;
  // The manager reads this after showing the panel, to remember which tab is active.
  virtual PanelTab* RespectiveTab() const = 0;
  virtual std::string PanelName() const = 0;
  virtual void SetPanelActiveState(bool isActive) = 0;
  virtual void SetRespectiveTab(PanelTab* tab) = 0;
};

// One that needs no code of its own.
class TabbedPanel : public engine::Component, public ITabbedPanel {
  RECORD(TabbedPanel);

 public:
  PanelTab* RespectiveTab() const override { return tab_; }
  std::string PanelName() const override { return panelName_; }
  void SetPanelActiveState(bool isActive) override;
  // If several tabs name this panel, the last one to initialise is kept.
  void SetRespectiveTab(PanelTab* tab) override { tab_ = tab; }

 private:
  std::string panelName_;
  engine::Ref<PanelTab> tab_;
};

class PanelTab : public engine::Component {
  RECORD(PanelTab);

 public:
  // Initialises the tab if needed; null if the panel object has no ITabbedPanel.
  ITabbedPanel* PanelRepresented();
  void SelectTab();                       // its button
  // The manager calls this on each tab with the selected one, and a tab compares itself with it.
  void TabSelected(const PanelTab* tab);  // updates its colour
  void SetTabEnabled(bool isEnabled);
  void SetTabVisible(bool isVisible);
  bool IsVisible() const;
  // True as well while no ButtonBehaviour has been found.
  bool IsEnabled() const;

 protected:
  void OnWake() override;

 private:
  void Initialise();

  engine::Ref<engine::SceneObject> iSideBarPanelObject_;
  engine::Ref<engine::UiImage> bgImage_;
  engine::Color selectedColor_{0, 0, 0, 0};  // the image's own, unless it is given
  // Has no fallback, so it stays fully transparent unless it is given.
  engine::Color defaultColor_{0, 0, 0, 0};
  engine::Ref<TabbedPanelManager> sideBarManager_;
  engine::Ref<ButtonBehaviour> buttonBehaviour_;
  engine::Ref<ITabbedPanel> panelRepresented_;
};

class TabbedPanelManager : public engine::Component {
  RECORD(TabbedPanelManager);

 public:
  virtual void TabSelected(PanelTab* tab, ITabbedPanel* panel);
  // Takes null to hide them all, which leaves ActiveTab as it was.
  void SwitchOnPanel(ITabbedPanel* panel);
  void ShowActiveTab();

 protected:
  void OnStart() override;
  // Null until a panel that knows its tab has been shown.
  PanelTab* ActiveTab() const { return activeTab_; }
  const std::vector<engine::Ref<PanelTab>>& Tabs() const { return tabs_; }

 private:
  engine::Ref<PanelTab> defaultTabToShowOnStart_;
  engine::Ref<engine::UiText> header_;
  // Filled in step with tabs_, with a null entry for a tab without a panel.
  std::vector<engine::Ref<ITabbedPanel>> panels_;
  std::vector<engine::Ref<PanelTab>> tabs_;
  engine::Ref<PanelTab> activeTab_;
};

}  // namespace brindlow
