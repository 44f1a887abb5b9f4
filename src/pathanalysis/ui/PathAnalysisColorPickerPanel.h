#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class ColorPicker;
}  // namespace engine

namespace brindlow {

class PathAnalysisDetailsRow;

// Changes the colour of a path or of a compared recording, which follows while the user drags.
class PathAnalysisColorPickerPanel : public engine::Component {
  RECORD(PathAnalysisColorPickerPanel);

 public:
  void ShowPanel(const engine::Color& startingColor, PathAnalysisDetailsRow* row);
  void OnConfirmColorPickerButtonPressed();
  void OnCancelColorPickerButtonPressed();  // harmless while it is closed

 private:
  void Close();

  engine::Ref<engine::ColorPicker> colorPicker_;
  engine::Color startingColor_;
  engine::Ref<PathAnalysisDetailsRow> currentDetailsRow_;
};

}  // namespace brindlow
