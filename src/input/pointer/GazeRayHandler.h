#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/physics/Physics.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/KelvaneXRRayInteractor.h"
#include "shell/PointerInterfaces.h"

namespace engine {
class Material;
struct IPointerExitHandler;
}  // namespace engine

namespace brindlow {

class GrabControllerProximityHandler;

// What one controller points at, or with near grabbing what lies within its reach. While its pointer is
// off, the last focus stays.
class GazeRayHandler : public engine::Component, public IGazeRay {
  RECORD(GazeRayHandler);

 public:
  static constexpr int kOrder = -430;  // tools read this frame's focus
  // Of the collider by which a panel is carried. On it a ray is on the panel, and has a hit too.
  static constexpr std::string_view kTitleBarTag = "PanelTitleBar";
  using Source = GazeManager::FocusedObjectSource;

  // From the source in use. Without a focused object, Position is 5 m along the ray.
  engine::SceneObject* FocusedObject() const { return Focus().currentFocusedObject; }
  engine::Vec3 Origin() const { return Focus().origin; }
  engine::Vec3 GazeDirection() const { return Focus().direction; }
  engine::Vec3 Position() const { return Focus().position; }
  engine::Vec3 Normal() const { return Focus().normal; }
  float Distance() const { return Focus().distance; }
  bool IsOnHologram() const { return Focus().isOnHologram; }  // whether there is a focused object

  // Of the ray itself.
  bool IsPointerActive() const;
  bool IsHit() const { return hitInfo_.object; }  // an object of the scene, not a panel
  const engine::RayHit& Hit() const { return hitInfo_; }
  int HitLayer() const;  // -1 without a hit
  bool IsOnUI() const { return isOnUI_; }
  engine::Vec3 GazeOrientation() const { return gazeOrientation_; }
  engine::Vec3 RayOriginPosition() const { return rayOriginPosition_; }
  engine::Vec3 RayOriginForward() const { return rayOriginForward_; }
  engine::SceneObject* GetRaycasterTransform() const;

  Source CurrentFocusedSourceType() const { return currentFocusedObjectSource_; }
  void ChangeGazeFocusSource(Source source);
  void SetGazeVisualsState(bool isVisible);
  GrabControllerProximityHandler* ProximityHandler() const { return grabControllerProximityHandler_; }
  KelvaneXRRayInteractor* RayInteractor() const { return rayInteractor_; }

  // Set while the ray is on a control that must work even when gestures are off.
  bool IsHoveredOverInactiveGestureUIOverride() const { return isHoveredOverOverride_; }
  void SetIsHoveredOverInactiveGestureUIOverride(bool isHovered) { isHoveredOverOverride_ = isHovered; }

  void SetPointerMat(std::shared_ptr<engine::Material> material);
  void SetPointerLength(float metres);  // 0: the usual 100 m
  void SetPointerVisible(bool isVisible);

 protected:
  void OnUpdate() override;

 private:
  struct FocusedSourceDataStruct {
    engine::Ref<engine::SceneObject> previousFocusedObject, currentFocusedObject;
    engine::Vec3 position{0}, origin{0}, direction{0}, normal{0};
    float distance = 0;
    bool isOnHologram = false;

    bool HasChanged() const { return previousFocusedObject.Key() != currentFocusedObject.Key(); }
  };

  const FocusedSourceDataStruct& Focus() const {
    return currentFocusedObjectSource_ == Source::ProximitySourced ? proximity_ : laser_;
  }
  void OnUpdatePointerFocus(engine::Ray ray, const PointerRaycast& cast);
  void OnUpdateProximityFocus();
  void LeavePrevious();
  void LeavePlainHandler();
  void EnterCurrent(engine::SceneObject* object);

  engine::Ref<KelvaneXRRayInteractor> rayInteractor_;
  engine::Ref<GrabControllerProximityHandler> grabControllerProximityHandler_;
  engine::Ref<IGazeEnterExitHandler> gazeHandler_;  // entered last
  // Of the object that near grabbing entered, when that has no gaze handler.
  engine::Ref<engine::IPointerExitHandler> exitHandler_;
  engine::RayHit hitInfo_;
  bool isOnUI_ = false;
  bool isHoveredOverOverride_ = false;
  engine::Vec3 rayOriginPosition_{0}, rayOriginForward_{0}, gazeOrientation_{0};
  Source currentFocusedObjectSource_ = Source::LaserSourced;
  FocusedSourceDataStruct laser_, proximity_;
};

}  // namespace brindlow
