#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Connects the interaction menu's rows with the viewer's actions, and hands the menu's panels to the hub. Scene
// files may bind further controls to its operations.
class MenuManager : public engine::Component {
  RECORD(MenuManager);

 public:
  void ModelInfo();
  void ResetScale();
  void ResetOrientation();
  void ShowModelSelection();
  void ShowMaterialChange(bool isOn);
  void CommentsChange(bool isOn);

  void GestureZoom();
  void GestureMove();
  void GestureFollow();
  void GestureRevolve();
  void GestureRotate();
  void GestureEnd();
  void GestureZoomToggle(bool isOn);
  void GestureRevolveToggle(bool isOn);
  void GestureRotateToggle(bool isOn);
  void GestureFollowToggle(bool isOn);

  void ViewFront();
  void ViewBack();
  void ViewLeft();
  void ViewRight();
  void ViewTop();
  void ViewBottom();

  void ComponentHide();
  void ComponentHideEnd();
  void ComponentShow();
  void ComponentShowAll();

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  void InstallRowActions();
};

}  // namespace brindlow
