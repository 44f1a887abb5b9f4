#include "ui/space/BuriedCanvasHandler.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "input/controllers/KelvaneControllerHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(BuriedCanvasHandler, FIELD(watched_), FIELD(moved_), FIELD(obstacleLayers_))

static bool IsOnHand(const SceneObject& object) {
  return object.GetInParents<KelvaneControllerHandler>(Reach::InactiveToo) != nullptr;
}

void BuriedCanvasHandler::OnLateUpdate() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  Divide();
  const Vec3 eyes = camera->Owner().Position();
  standing_.KeepBefore(eyes, obstacleLayers_);
  carried_.FollowBefore(eyes, obstacleLayers_);
}

// A hand may have taken one up or put it down.
void BuriedCanvasHandler::Divide() {
  const auto choose = [](const BuriedMenus::Objects& objects, bool isOnHand) {
    BuriedMenus::Objects chosen;
    for (SceneObject* object : objects)
      if (object && IsOnHand(*object) == isOnHand) chosen.emplace_back(object);
    return chosen;
  };
  const BuriedMenus::Objects& moved = moved_.empty() ? watched_ : moved_;
  standing_.Choose(choose(watched_, false), choose(moved, false));
  carried_.Choose(choose(watched_, true), choose(moved, true));
}

void BuriedCanvasHandler::PutBack() {
  standing_.PutBack();
  carried_.PutBack();
}

}  // namespace brindlow
