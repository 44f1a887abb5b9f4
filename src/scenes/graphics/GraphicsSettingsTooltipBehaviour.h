#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"

namespace brindlow {

// An area that asks for its control's tooltip while it is pointed at.
class GraphicsSettingsTooltipBehaviour : public engine::Component,
                                         public engine::IPointerEnterHandler,
                                         public engine::IPointerExitHandler {
  RECORD(GraphicsSettingsTooltipBehaviour);

 public:
  engine::Event<bool, engine::RectTransform*> OnTooltipRequestStateChanged;

  void SetEnabledState(bool isEnabled);  // of the area and its marker
  void OnPointerEnter(const engine::PointerEvent&) override;
  void OnPointerExit(const engine::PointerEvent&) override;

 private:
  engine::Ref<engine::SceneObject> marker_;
};

}  // namespace brindlow
