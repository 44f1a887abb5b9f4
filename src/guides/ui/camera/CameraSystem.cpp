/*
 * Draws the view of a movable camera into a texture that a panel displays, and shows or hides the
 * two together. OnWake links them through the texture; OnStart subscribes to mode changes, which
 * close both, and to the overlay menu. Two kinds of hiding are kept apart: HideCameraSystem
 * deactivates the camera's object, while SetCameraVisibility switches only its renderers and
 * collider.
 */
#include "guides/ui/camera/CameraSystem.h"

#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiImage.h"
#include "guides/model/GuidesManager.h"
#include "guides/ui/camera/CameraSystemPanel.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "ui/menu/OverlayMenuManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(CameraSystem, FIELD(cameraSystemPanel_).Required(), FIELD(cameraObject_).Required(),
          FIELD(camera_).Required())

void CameraSystem::OnWake() {
  if (Instance) return World::Get().Destroy(this);
  Instance = this;
  const std::shared_ptr<Texture> view = Texture::Target("Hand-held camera", {960, 540});
  camera_->SetTarget(view);
  cameraSystemPanel_->Image()->SetTexture(view);
}

void CameraSystem::OnStart() {
  GuidesManager::Instance->OnModeChange.Add(this, &CameraSystem::HideCameraSystem);
  if (OverlayMenuManager* overlay = OverlayMenuManager::Instance)
    overlay->OverlayMenuActiveStateChanged.Add(this, &CameraSystem::OnOverlayMenuActiveStateChanged);
  camera_->SetLayerMask(Camera::Main()->LayerMask() & ~(1u << kUiLayer));  // or it would show its own panel
  cameraSystemPanel_->Initialise();
}

void CameraSystem::ShowCameraSystem() {
  cameraSystemPanel_->ShowPanel();
  const SceneObject& head = Camera::Main()->Owner();
  cameraObject_->SetActive(true);
  ComponentInstance::EnsureComponentInstance(*cameraObject_, *cameraObject_);  // to be grabbed; measures what is shown
  cameraObject_->SetPosition(head.Position() + head.Forward());
  // Needs the position set above. With the head at 0 looking along z, the camera stands at z = 1
  // and looks at z = 2, so away from the user.
  cameraObject_->LookAt(head.Position() + head.Forward() * 2.0f);
  camera_->Render();  // the panel never shows the view of last time
}

void CameraSystem::HideCameraSystem() {
  cameraSystemPanel_->SetPanelIsShowing(false);
  cameraObject_->SetActive(false);
}

void CameraSystem::SetCameraVisibility(bool isVisible) {
  cameraVisible_ = isVisible;
  // Inactive parts are included, or they would turn up in the wrong state once activated.
  for (MeshRenderer* renderer : cameraObject_->GetAllBelow<MeshRenderer>(Reach::InactiveToo))
    renderer->SetEnabled(isVisible);
  cameraObject_->Get<BoxCollider>()->SetEnabled(isVisible);
}

void CameraSystem::OnOverlayMenuActiveStateChanged(bool overlayMenuActive) {
  // Saved before the next line overwrites cameraVisible_. A visible body is stored as true, hidden
  // while the menu is open and shown again afterwards; one the user had hidden is stored as false
  // and stays hidden. This relies on openings and closings taking turns.
  if (overlayMenuActive) visibleOnOverlayChange_ = cameraVisible_;
  SetCameraVisibility(!overlayMenuActive && visibleOnOverlayChange_);
}

// Destroying this component alone would leave the camera's and the panel's objects in the scene.
void CameraSystem::ExitGuides() {
  World::Get().Destroy(cameraObject_.Get());
  World::Get().Destroy(&cameraSystemPanel_->Owner());
  World::Get().Destroy(this);
}

}  // namespace brindlow
