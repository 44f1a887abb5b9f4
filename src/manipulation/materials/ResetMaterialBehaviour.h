#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

// On a button: gives the parts that were picked last their own material back.
class ResetMaterialBehaviour : public engine::Component,
                               public engine::IPointerEnterHandler,
                               public engine::IPointerExitHandler,
                               public engine::IPointerClickHandler {
  RECORD(ResetMaterialBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;
};

}  // namespace brindlow
