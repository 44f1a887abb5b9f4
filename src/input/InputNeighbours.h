// The little that controllers ask of features built on top of them. Those with an `Instance` set it
// when they wake; until then the controllers go without.
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "shell/InteractionMenuMode.h"

namespace brindlow {

// The system's overlay menu. Give it to GestureManager::LinkOverlayMenuManager and
// ControllerTooltipsManager::LinkOverlayMenuManager: while it is open, controllers steer nothing else.
class IOverlayMenu {
 public:
  virtual ~IOverlayMenu() = default;
  engine::Event<bool> OverlayMenuActiveStateChanged;
};

// The interaction menu. Give it to ControllerTooltipsManager::LinkInteractionMenuManager.
class IMenuModes {
 public:
  virtual ~IMenuModes() = default;
  engine::Event<InteractionMenuMode> MenuModeChanged;
};

class IMenuSummoner {
 public:
  static inline engine::Ref<IMenuSummoner> Instance;
  virtual ~IMenuSummoner() = default;
  virtual void SummonMenuInFrontOfUser() = 0;
};

// The menu row that chooses how to move about.
class INavigationMenuRow {
 public:
  static inline engine::Ref<INavigationMenuRow> Instance;
  virtual ~INavigationMenuRow() = default;
  virtual bool ResetNavigationRow() const = 0;  // whether gestures that end put it back
  virtual void ResetRow(bool ignorable, bool keepQuickSelectable) = 0;
};

// The small menus on the controllers themselves.
class IControllerCanvases {
 public:
  static inline engine::Ref<IControllerCanvases> Instance;
  virtual ~IControllerCanvases() = default;
  virtual void PositionControllerCanvas() = 0;
};

// Takes parts of a layout with one controller.
class IGrabBehaviour {
 public:
  virtual ~IGrabBehaviour() = default;
  virtual bool IsGrabbing() const = 0;
};

}  // namespace brindlow
