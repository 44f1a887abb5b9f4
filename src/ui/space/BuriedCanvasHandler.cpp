#include "ui/space/BuriedCanvasHandler.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "shell/ExperienceState.h"

using namespace engine;

namespace brindlow {

COMPONENT(BuriedCanvasHandler, FIELD(watched_), FIELD(panels_), FIELD(moved_), FIELD(obstacleLayers_))

static bool IsOnHand(const SceneObject& object) {
  return object.GetInParents<KelvaneControllerHandler>(Reach::InactiveToo) != nullptr;
}

void BuriedCanvasHandler::OnLateUpdate() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  const Vec3 eyes = camera->Owner().Position();
  Divide(eyes);
  standing_.KeepBefore(eyes, obstacleLayers_);
  carried_.FollowBefore(eyes, obstacleLayers_);
}

// On the table top the layout stands where panels open. Otherwise they keep their place in the room, as do those that
// were left out of reach.
BuriedMenus::Objects BuriedCanvasHandler::Watched(Vec3 eyes) const {
  constexpr float kReach = 1.5f;
  BuriedMenus::Objects watched = watched_;
  if (!panels_ || !ExperienceState::Instance().IsTableTop()) return watched;
  for (SceneObject* panel : panels_->Children())
    if (panel->IsActive() && glm::distance(standing_.WherePut(panel->Position()), eyes) < kReach)
      watched.emplace_back(panel);
  return watched;
}

// A hand may have taken one up or put it down.
void BuriedCanvasHandler::Divide(Vec3 eyes) {
  const auto choose = [](const BuriedMenus::Objects& objects, bool isOnHand) {
    BuriedMenus::Objects chosen;
    for (SceneObject* object : objects)
      if (object && IsOnHand(*object) == isOnHand) chosen.emplace_back(object);
    return chosen;
  };
  const BuriedMenus::Objects& moved = moved_.empty() ? watched_ : moved_;
  const BuriedMenus::Objects watched = Watched(eyes);
  standing_.Choose(choose(watched, false), choose(moved, false));
  carried_.Choose(choose(watched, true), choose(moved, true));
}

void BuriedCanvasHandler::PutBack() {
  standing_.PutBack();
  carried_.PutBack();
}

}  // namespace brindlow
