#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "ui/menu/InteractionMenuManager.h"

namespace engine {
class LayoutElement;
class RectTransform;
class Sprite;
}  // namespace engine

namespace brindlow {

class CameraFacingBillboard;
class PanelInterfaceListRow;
class PanelTitleBar;

// The base of every floating panel's component: it registers the panel, shows and hides it, and hides it
// while a tool has taken over the menu.
class BasePanelBehaviour : public engine::Component {
  RECORD(BasePanelBehaviour);

 public:
  const std::string& DisplayName() const { return displayName_; }
  void SetDisplayName(std::string name) { displayName_ = std::move(name); }
  const std::shared_ptr<engine::Sprite>& DisplayIcon() const { return displayIcon_; }
  brindlow::CameraFacingBillboard* CameraFacingBillboard() const { return cameraFacingBillboard_; }
  brindlow::PanelTitleBar* PanelTitleBar() const { return panelTitleBar_; }
  void SetLinkedInterfaceListRow(engine::Ref<PanelInterfaceListRow> row) { linkedInterfaceListRow_ = row; }
  bool CloseButtonActive() const { return closeButtonActive_; }
  bool IsAvailable() const { return isAvailable_; }      // may be shown, and is listed
  bool IsTempBlocked() const { return isTempBlocked_; }  // hidden by a tool
  bool IsLocked() const { return isLocked_; }            // travels with the menu and keeps its direction
  void SetIsLocked(bool isLocked);
  bool IsShowing() const { return isShowing_; }
  engine::RectTransform* FullPanelRectTransform() const { return fullPanelRectTransform_; }
  float Width() const;  // metres; the panel needs a rectangle
  const std::function<void()>& SummonPanelAction() const { return summonPanelAction_; }  // after it was placed
  void SetSummonPanelAction(std::function<void()> action) { summonPanelAction_ = std::move(action); }

  // Once; called by subclasses when they wake or start, or by others before that.
  virtual void InitialisePanel();
  virtual void ClosePanel();  // gone from the list, until it is made available again
  virtual void MinimisePanel();
  virtual void ShowPanel();
  // Places the panel in front of the user, on hiding too.
  virtual void SetPanelIsShowing(bool isShowing);
  // These two hide the panel, but never show it.
  virtual void SetPanelIsAvailable(bool isAvailable);
  virtual void SetPanelTemporaryBlockStatus(bool isBlocked);
  virtual void DestroyPanel();  // for good

  // No caller yet.
  PanelInterfaceListRow* LinkedInterfaceListRow() const { return linkedInterfaceListRow_; }

 protected:
  void OnDestroy() override;
  virtual void OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state);

  bool HasPanelInitialised() const { return hasPanelInitialised_; }
  // Whether it wakes because somebody shows it: panels that start hidden stay then.
  bool IsBeingShown() const { return isBeingShown_; }

  // Found on the panel when it isn't given.
  engine::Ref<brindlow::PanelTitleBar> panelTitleBar_;
  engine::Ref<brindlow::CameraFacingBillboard> cameraFacingBillboard_;
  std::string displayName_;
  std::shared_ptr<engine::Sprite> displayIcon_;
  bool closeButtonActive_ = false;

 private:
  bool isAvailable_ = true;
  bool isShowing_ = true;
  bool isTempBlocked_ = false;
  bool hasPanelInitialised_ = false;
  bool isLocked_ = false;
  bool isBeingShown_ = false;
  engine::Ref<PanelInterfaceListRow> linkedInterfaceListRow_;
  engine::Ref<engine::RectTransform> fullPanelRectTransform_;
  engine::Ref<engine::LayoutElement> layoutElement_;
  std::function<void()> summonPanelAction_;
};

// A panel that needs no code of its own; hidden until somebody shows it.
class SelfControllingPanelBehaviour : public BasePanelBehaviour {
  RECORD(SelfControllingPanelBehaviour);

 protected:
  void OnWake() override;
};

// The panel of the keyboard.
// In no scene yet.
class KeyboardPanelBehaviour : public BasePanelBehaviour {
  RECORD(KeyboardPanelBehaviour);

 public:
  static inline engine::Ref<KeyboardPanelBehaviour> Instance;
  void InitialisePanel() override;

 protected:
  void OnWake() override;
};

// Windows of the computer can't be captured: the panel removes itself.
// In no scene yet.
class WindowCaptureListPanel : public BasePanelBehaviour {
  RECORD(WindowCaptureListPanel);

 public:
  static inline engine::Ref<WindowCaptureListPanel> Instance;  // always none

 protected:
  void OnStart() override;
};

}  // namespace brindlow
