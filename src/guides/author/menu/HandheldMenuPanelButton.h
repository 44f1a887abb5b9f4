#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
}

namespace brindlow {

class AuthorMenu;
class IHandheldMenuPanel;

// Opens one panel of the author menu, and shows whether that is the open one.
class HandheldMenuPanelButton : public engine::Component {
  RECORD(HandheldMenuPanelButton);

 public:
  void OnPanelButtonPressed();
  void PanelOpened(const IHandheldMenuPanel* openedPanel);

 private:
  engine::Ref<AuthorMenu> menu_;
  engine::Ref<IHandheldMenuPanel> correspondingPanel_;
  engine::Ref<engine::UiImage> buttonImage_;
};

}  // namespace brindlow
