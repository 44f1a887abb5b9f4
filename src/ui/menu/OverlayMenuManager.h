#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/IOverlayMenu.h"

namespace brindlow {

class ControllerTooltipMessage;
class IOverlayPage;
class PlayerManager;

// The system's menu, drawn around the user's head and opened with the left menu button. While it is open, all other
// input is off. Its pages are the IOverlayPage components below it.
class OverlayMenuManager : public engine::Component, public IOverlayMenu {
  RECORD(OverlayMenuManager);

 public:
  static constexpr int kOrder = -360;  // before the menus and panels
  static inline engine::Ref<OverlayMenuManager> Instance;

  void Initialise();  // once; closes it
  bool MenuActive() const { return menuActive_; }
  void Show();
  void Hide();
  void UpdateMenuPosition();         // around the head again
  void FollowUser();                 // who was placed elsewhere while it is open
  void ShowGraphicsSettingsPanel();  // in place of the other pages

  // Opens or closes it. Graphics settings that were changed must be applied or discarded first.
  void OnOverlayMenuButtonPressed();
  void OnCloseMenuButtonPressed() { Hide(); }
  void OnGraphicsSettingsButtonPressed() { ShowGraphicsSettingsPanel(); }

 protected:
  void OnWake() override { Initialise(); }

 private:
  void InitialisePages();
  IOverlayPage* GraphicsPage() const;
  void OnGraphicsSettingsClosed();
  void OnPlayerManagerReadyStatusChanged(PlayerManager* player);

  std::shared_ptr<ControllerTooltipMessage> toggleOverlayMenuTooltipMessage_;
  engine::Ref<engine::SceneObject> overlayContent_;    // its own buttons and all pages but that for graphics
  engine::Ref<engine::SceneObject> graphicsSettings_;  // holds the graphics page
  engine::Ref<engine::SceneObject> graphicsButton_;
  int pageOrder_ = 0;  // the lowest drawing order of its pages: above the veil that dims the scene
  engine::Ref<PlayerManager> playerManager_;
  bool hasInitialised_ = false;
  bool menuActive_ = false;
  bool graphicsSettingsPanelActive_ = false;
};

}  // namespace brindlow
