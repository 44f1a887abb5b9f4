#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/panels/GrabZone.h"

namespace engine {
class Button;
class RectTransform;
class Sprite;
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class BasePanelBehaviour;

// Title, icon and buttons of a panel, and where it is grabbed: its object carries GazeRayHandler::kTitleBarTag.
class PanelTitleBar : public engine::Component {
  RECORD(PanelTitleBar);

 public:
  engine::Event<bool> PanelLockStateToggleChanged;

  engine::SceneObject* PanelRoot() const { return panelRoot_; }
  engine::Toggle* LockToggle() const { return lockToggle_; }

  void LinkPanelBehaviour(BasePanelBehaviour* panel);
  void Initialise();  // once, with a linked panel
  void UpdateAppearance();
  void BeginResizing();  // fits the grab zone to the title bar

  // A locked panel travels with the interaction menu and keeps its direction.
  void SetLockedState(bool isLocked);

  // Its buttons.
  void OnMinimiseButtonPressed();
  void OnCloseButtonPressed();
  void OnLockToggleValueChanged(bool);

  // No caller yet.
  void SetPanelRoot(engine::SceneObject* root) { panelRoot_ = root; }

 private:
  engine::Ref<engine::SceneObject> panelRoot_;
  engine::Ref<BasePanelBehaviour> linkedPanelBehaviour_;
  engine::Ref<engine::UiText> titleText_;
  engine::Ref<engine::UiImage> iconImage_;
  engine::Ref<engine::Button> closeButton_;
  engine::Ref<engine::Toggle> lockToggle_;
  std::shared_ptr<engine::Sprite> defaultPanelIconSprite_;
  bool resizeable_ = true;
  engine::Ref<engine::RectTransform> widthControlTransform_;
  int bboxOffsetY_ = 0;
  int extraButtonSpace_ = 0;
  engine::Ref<engine::RectTransform> thisRect_;  // once initialised
  GrabZone interactionZone_;
};

}  // namespace brindlow
