#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

class GazeRayTooltipHandler;
class IGazeRay;

// Beside a text: repeats it in the tooltip close to the controller while that controller's ray rests on it.
class TextTipBehaviour : public engine::Component,
                         public engine::IPointerEnterHandler,
                         public engine::IPointerExitHandler {
  RECORD(TextTipBehaviour);

 public:
  void ShowTip(const IGazeRay* ray);
  void HideTip();
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent&) override { HideTip(); }

 protected:
  void OnDisable() override { HideTip(); }

 private:
  engine::Ref<GazeRayTooltipHandler> shownIn_;
};

}  // namespace brindlow
