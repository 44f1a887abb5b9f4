#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Camera;
}  // namespace engine

namespace brindlow {

class CameraSystemPanel;

// A camera that the user puts anywhere in the room; a panel shows its view.
class CameraSystem : public engine::Component {
  RECORD(CameraSystem);

 public:
  static inline engine::Ref<CameraSystem> Instance;

  void ShowCameraSystem();  // a metre ahead, looking where the user looks
  void HideCameraSystem();
  void SetCameraVisibility(bool isVisible);  // of its body; the view stays live
  void ExitGuides();                         // removes camera, panel and this component

  // No caller yet.
  engine::SceneObject* CameraObject() const { return cameraObject_; }

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  void OnOverlayMenuActiveStateChanged(bool overlayMenuActive);

  engine::Ref<CameraSystemPanel> cameraSystemPanel_;
  engine::Ref<engine::SceneObject> cameraObject_;
  engine::Ref<engine::Camera> camera_;
  bool visibleOnOverlayChange_ = true;
  bool cameraVisible_ = true;
};

}  // namespace brindlow
