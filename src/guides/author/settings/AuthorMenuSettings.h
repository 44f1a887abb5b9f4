/*
 * Declares a settings panel that the author menu can handle like its other panels, through
 * IHandheldMenuPanel, while GuidesBasePanel supplies the showing and closing.
 */
#pragma once

#include "engine/core/Ref.h"
#include "guides/author/menu/IHandheldMenuPanel.h"
#include "guides/ui/GuidesBasePanel.h"

namespace engine {
class Slider;
}

namespace brindlow {

class AuthorMenu;
class HandheldMenuPanelButton;

// The panel of the author menu that sets the menu's own size.
class AuthorMenuSettings : public GuidesBasePanel, public IHandheldMenuPanel {
  RECORD(AuthorMenuSettings);

 public:
  void ScaleSliderValueChanged();

  bool IsActive() const override { return Owner().IsActive(); }
  // The return type is qualified because, inside the class, the function's name hides the type of
  // the same name. The same holds for the button below and the field types.
  brindlow::AuthorMenu* AuthorMenu() const override { return authorMenu_; }
  brindlow::HandheldMenuPanelButton* HandheldMenuPanelButton() const override { return menuButton_; }
  void SetPanelActiveState(bool active) override;

 protected:
  void OnStart() override;

 private:
  engine::Ref<brindlow::AuthorMenu> authorMenu_;
  engine::Ref<brindlow::HandheldMenuPanelButton> menuButton_;
  engine::Ref<engine::Slider> scaleSlider_;
};

}  // namespace brindlow
