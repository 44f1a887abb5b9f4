#pragma once

#include <vector>

#include "scenes/graphics/GraphicsSettingsTooltipBehaviour.h"
#include "ui/tooltips/CurvedCanvasTooltipManager.h"

namespace brindlow {

// Shows one control's tooltip when any of its hover areas asks for it.
class GraphicsSettingsTooltipHandler : public engine::Component {
  RECORD(GraphicsSettingsTooltipHandler);

 public:
  void SetTooltipHandler(std::string name, std::string description);  // once
  void DisableTooltipHandler();

 protected:
  void OnDisable() override { OnTooltipRequestStateChanged(false, nullptr); }

 private:
  void OnTooltipRequestStateChanged(bool show, engine::RectTransform* area);

  std::vector<engine::Ref<GraphicsSettingsTooltipBehaviour>> tooltipBehaviours_;
  GraphicsSettingsTooltip tooltip_;
  bool showingTooltip_ = false;
};

}  // namespace brindlow
