#pragma once

#include "ui/tooltips/TextTipBehaviour.h"

namespace brindlow {

// Shows the tooltip of another object's text while a ray rests on this object.
// In no scene yet.
class InvokeTipBehaviour : public engine::Component,
                           public engine::IPointerEnterHandler,
                           public engine::IPointerExitHandler {
  RECORD(InvokeTipBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override { textTip_->OnPointerEnter(event); }
  void OnPointerExit(const engine::PointerEvent& event) override { textTip_->OnPointerExit(event); }

 private:
  engine::Ref<TextTipBehaviour> textTip_;
};

}  // namespace brindlow
