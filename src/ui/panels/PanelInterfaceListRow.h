/*
 * Declares a row that stands for one panel at a time, can be linked to another or emptied, and
 * turns its controls into calls on that panel.
 */
#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class Button;
class Sprite;
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class BasePanelBehaviour;
class PanelsManagerInterface;

// A panel in the list of panels.
class PanelInterfaceListRow : public engine::Component {
  RECORD(PanelInterfaceListRow);

 public:
  void LinkPanelsManagerInterface(engine::Ref<PanelsManagerInterface> list) { panelsManagerInterface_ = list; }
  // The panel must not be null. A panel linked before is let go first.
  void SetLinkedPanel(BasePanelBehaviour* panel);
  void UnlinkPanel();  // hides the row
  // To be called when the panel's block changes, as the row doesn't listen for that itself.
  void UpdateTemporaryBlockState();

  // Its controls.
  void OnRowButtonPressed() { ToggleShowing(); }
  // Flips what the panel shows now, just like the row button; the toggle's own value is not read.
  void OnMinimiseMaximiseToggleValueChanged() { ToggleShowing(); }
  void OnClosePanelButtonPressed();
  void OnLockStateToggleValueChanged(bool isLocked);

 private:
  void ToggleShowing();
  void StopListening();

  engine::Ref<engine::UiText> panelNameText_;
  engine::Ref<engine::UiImage> panelIconImage_;
  engine::Ref<engine::Button> closeButton_;
  engine::Ref<engine::Toggle> pinStateToggle_;
  engine::Ref<engine::UiImage> showHideStateButtonImage_;
  // Used for a panel without an icon, and while no panel is linked.
  std::shared_ptr<engine::Sprite> defaultPanelIconSprite_;
  engine::Ref<PanelsManagerInterface> panelsManagerInterface_;
  // Empty while the row is unlinked; its controls then do nothing.
  engine::Ref<BasePanelBehaviour> linkedPanel_;
};

}  // namespace brindlow
