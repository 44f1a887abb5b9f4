#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "input/IOverlayMenu.h"

namespace brindlow {

// The system's menu, drawn around the user's head. While it is open everything else waits.
class OverlayMenuManager : public engine::Component, public IOverlayMenu {
  RECORD(OverlayMenuManager);

 public:
  static constexpr int kOrder = -360;  // before the menus and panels
  static inline engine::Ref<OverlayMenuManager> Instance;

  void Initialise();  // once; closes it
  bool MenuActive() const { return menuActive_; }
  void Show();
  void Hide();

 protected:
  void OnWake() override;

 private:
  bool hasInitialised_ = false;
  bool menuActive_ = false;
};

enum class OverlayMenuReactType { MatchActiveState, InvertActiveState };
ENUM_NAMES(OverlayMenuReactType, MatchActiveState, InvertActiveState)

// Shows or hides its object with the overlay menu.
class OverlayMenuReactBehaviour : public engine::Component {
  RECORD(OverlayMenuReactBehaviour);

 protected:
  void OnWake() override;

 private:
  void MenuChanged(bool isOpen);
  OverlayMenuReactType reaction_ = OverlayMenuReactType::InvertActiveState;
};

}  // namespace brindlow
