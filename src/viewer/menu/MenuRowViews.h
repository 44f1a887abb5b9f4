#pragma once

#include <functional>

#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

// The menu row that turns the model to one of its six sides. A site can switch it off.
class MenuRowViews : public InteractionMenuRow {
  RECORD(MenuRowViews);

 public:
  struct Actions {
    std::function<void()> front, back, left, right, top, bottom;
  };

  static inline engine::Ref<MenuRowViews> Instance;

  void Initialise() override;
  void SetActions(Actions actions) { actions_ = std::move(actions); }

  void OnFrontPressed() { Run(actions_.front); }
  void OnBackPressed() { Run(actions_.back); }
  void OnLeftPressed() { Run(actions_.left); }
  void OnRightPressed() { Run(actions_.right); }
  void OnTopPressed() { Run(actions_.top); }
  void OnBottomPressed() { Run(actions_.bottom); }

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;
  void OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) override;

 private:
  static void Run(const std::function<void()>& action) {
    if (action) action();
  }

  Actions actions_;
};

}  // namespace brindlow
