#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
}

namespace brindlow {

class HandheldMenu;
class IHandheldMenuPanel;

// Opens one panel of a hand-held menu, and shows whether that is the open one.
class HandheldMenuPanelButton : public engine::Component {
  RECORD(HandheldMenuPanelButton);

 public:
  void OnPanelButtonPressed();
  void PanelOpened(const IHandheldMenuPanel* openedPanel);

 private:
  engine::Ref<HandheldMenu> menu_;
  engine::Ref<IHandheldMenuPanel> correspondingPanel_;
  engine::Ref<engine::UiImage> buttonImage_;
};

}  // namespace brindlow
