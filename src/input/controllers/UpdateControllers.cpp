/*
 * Hangs three lists of objects on the controllers' gesture handlers when it wakes and, unless they
 * are to be kept, destroys them when it is itself destroyed. Both pointer lists go to the primary
 * controller. Without a gesture manager at wake nothing is attached.
 */
#include "input/controllers/UpdateControllers.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"

namespace brindlow {

COMPONENT(UpdateControllers, FIELD(keepObjectsOnSceneChange_), FIELD(addToMenuController_),
          FIELD(addToPointerController_), FIELD(addToPointerControllerLaser_))

void UpdateControllers::OnWake() {
  const GestureManager* gestures = GestureManager::Instance;
  if (!gestures) return;
  Attach(addToMenuController_, gestures->SecondaryControllerGestureHandler());
  Attach(addToPointerController_, gestures->PrimaryControllerGestureHandler());
  Attach(addToPointerControllerLaser_, gestures->PrimaryControllerGestureHandler());
}

// The controllers outlive this scene, and so does what is attached to them unless OnDestroy removes it.
void UpdateControllers::Attach(const Objects& objects, const GestureHandler* controller) {
  // The local pose is kept, so an object's local position becomes its offset from the controller.
  for (const engine::Ref<engine::SceneObject>& object : objects)
    if (object && controller) object->SetParent(&controller->Owner(), engine::KeepPose::Local);
}

void UpdateControllers::OnDestroy() {
  // Kept objects stay children of the controllers, and this component no longer looks after them.
  if (keepObjectsOnSceneChange_) return;
  for (const Objects* objects : {&addToMenuController_, &addToPointerController_, &addToPointerControllerLaser_})
    for (const engine::Ref<engine::SceneObject>& object : *objects) {
      if (!object) continue;
      object->SetActive(false);
      object->World().Destroy(object);
    }
}

}  // namespace brindlow
