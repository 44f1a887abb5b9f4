/*
 * Passes the height picked on a slider to DynamicWallManager and shows it in a label beside it.
 */
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/UiText.h"
#include "layout/editing/walls/DynamicWallManager.h"

namespace brindlow {

// On the menu's slider for the height of new walls.
class WallHeightSliderBehaviour : public engine::Component {
  RECORD(WallHeightSliderBehaviour);

 public:
  void OnHeightSliderValueChanged(float metres) {
    // Rounded before both uses, so walls and label agree: 2.46 becomes 24.6, then 25, then 2.5.
    metres = std::round(metres * 10) / 10;
    DynamicWallManager::Instance->SetWallHeight(metres);
    wallHeightText_->SetText("Wall Height: " + engine::PlainNumber(metres, 1) + "m");
  }

 private:
  engine::Ref<engine::UiText> wallHeightText_;
};

COMPONENT(WallHeightSliderBehaviour, FIELD(wallHeightText_).Required(), METHOD(OnHeightSliderValueChanged))

}  // namespace brindlow
