/*
 * Connects the size slider to the menu's scale and to the stored setting, and opens or closes the
 * panel that holds it.
 */
#include "guides/author/settings/AuthorMenuSettings.h"

#include "engine/data/Fields.h"
#include "engine/ui/Slider.h"
#include "guides/author/menu/AuthorMenu.h"
#include "guides/author/menu/HandheldMenuPanelButton.h"
#include "guides/model/GuidesSettings.h"

using namespace engine;

namespace brindlow {

COMPONENT(AuthorMenuSettings, BASE(GuidesBasePanel), FIELD(authorMenu_).Required(), FIELD(menuButton_).Required(),
          FIELD(scaleSlider_).Required(), METHOD(ScaleSliderValueChanged))

void AuthorMenuSettings::OnStart() {
  scaleSlider_->SetValue(GuidesSettings::Instance->UIScale());
}

void AuthorMenuSettings::ScaleSliderValueChanged() {
  // Applied to the menu at once, then stored, so that the next start of the menu and of this
  // slider reads the same value.
  authorMenu_->SetScale(scaleSlider_->Value());
  GuidesSettings::Instance->UpdateUIScale(scaleSlider_->Value());
}

void AuthorMenuSettings::SetPanelActiveState(bool active) {
  if (!active) return ClosePanel();
  ShowPanel();
  menuButton_->PanelOpened(this);
}

}  // namespace brindlow
