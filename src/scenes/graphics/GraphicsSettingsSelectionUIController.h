#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/ui/UiText.h"
#include "scenes/graphics/StateIndicatorGraphicHandler.h"
#include "ui/lists/RowList.h"

namespace brindlow {

// Steps left and right through named values.
class GraphicsSettingsSelectionUIController : public engine::Component {
  RECORD(GraphicsSettingsSelectionUIController);

 public:
  engine::Event<int> OnValueChanged;  // by the buttons only

  void SetUI(std::vector<std::string> texts);
  void SetValue(int value);  // one that has no text counts as the nearest that has
  void OnChangeSelectionButtonPressed(bool next);

 private:
  void UpdateUI();

  engine::Ref<engine::CanvasGroup> leftButton_, rightButton_;
  float inactiveButtonStateValue_ = 0.3f;
  engine::Ref<engine::UiText> valueText_;
  engine::Ref<engine::SceneObject> stateIndicatorsContainer_;
  std::shared_ptr<engine::Template> stateIndicator_;

  RowList<StateIndicatorGraphicHandler> stateIndicators_;
  std::vector<std::string> stateValues_;
  int currentSelectionValue_ = 0, maxSelectionValue_ = 0;
};

}  // namespace brindlow
