#pragma once

#include "ui/tooltips/BaseTooltipManager.h"

namespace brindlow {

// Explains one of the graphics settings.
struct GraphicsSettingsTooltip {
  std::string TooltipName, TooltipDescription;
  engine::Ref<engine::RectTransform> TooltipRectTransform;  // where it shows
};

// The tooltip of controls on a curved canvas. It follows the curvature and stays inside the canvas's edges.
class CurvedCanvasTooltipManager : public BaseTooltipManager {
  RECORD(CurvedCanvasTooltipManager);

 public:
  static inline engine::Ref<CurvedCanvasTooltipManager> Instance;

  void Initialise() override;
  void ShowTooltipTooltip(const GraphicsSettingsTooltip& tooltip);

 protected:
  void PlaceAt(const engine::RectTransform& target) override;

 private:
  float canvasEdgePadding_ = 50;  // canvas units
};

}  // namespace brindlow
