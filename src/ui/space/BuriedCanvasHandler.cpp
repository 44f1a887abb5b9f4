/*
 * Gathers the panels near the eyes late in each frame, sorts them and the watched menus into those
 * standing in the room and those on a hand, and has each group kept in front of obstacles. The
 * order matters, as each step works on what the one before has chosen. Without a camera the whole
 * pass is skipped.
 */
#include "ui/space/BuriedCanvasHandler.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "input/controllers/KelvaneControllerHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(BuriedCanvasHandler, FIELD(watched_), FIELD(panels_), FIELD(moved_), FIELD(obstacleLayers_))

static bool IsOnHand(const SceneObject& object) {
  return object.GetInParents<KelvaneControllerHandler>(Reach::InactiveToo) != nullptr;
}

void BuriedCanvasHandler::PlacePanel(const SceneObject& sibling, const std::function<void()>& place) {
  // Without a handler above there are no put places to restore, so `place` simply runs.
  if (auto* handler = sibling.GetInParents<BuriedCanvasHandler>())
    handler->standing_.WhilePut(place);
  else
    place();
}

void BuriedCanvasHandler::OnLateUpdate() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  const Vec3 eyes = camera->Owner().Position();
  FindPanelsWithinReach(camera->Owner());
  Divide();
  standing_.KeepBefore(eyes, obstacleLayers_);
  carried_.FollowBefore(eyes, obstacleLayers_);
}

// Panels that were left out of reach, or behind the user, keep their place.
void BuriedCanvasHandler::FindPanelsWithinReach(const SceneObject& eyes) {
  constexpr float kReach = 1.8f;  // also for one that has stepped aside for a neighbour
  if (!panels_) return;
  // Distance and direction both count: 1.5 m straight ahead passes, 1.5 m exactly to the side
  // doesn't, as the dot product is 0 there.
  const auto isWithinReach = [&](Vec3 place) {
    const Vec3 toPanel = place - eyes.Position();
    return glm::length(toPanel) < kReach && glm::dot(toPanel, eyes.Forward()) > 0;
  };
  const auto isBelowMoved = [this](const SceneObject& panel) {
    return std::ranges::any_of(moved_, [&](const SceneObject* root) { return root && panel.IsSelfOrBelow(root); });
  };
  std::erase_if(panelsWithinReach_, [&](const SceneObject* panel) {
    if (!panel || !panel->IsActive()) return true;
    // Measured from where it was put, not from where it was brought: one put 2.5 m away and shown
    // at 1 m fails this test.
    if (panel->Parent() == panels_) return !isWithinReach(standing_.WherePut(panel->Position()));
    return isBelowMoved(*panel);  // locked to the menu; otherwise a ray carries it
  });
  const auto isKnown = [this](const SceneObject* panel) {
    return std::ranges::find(panelsWithinReach_, panel, &Ref<SceneObject>::Get) != panelsWithinReach_.end();
  };
  for (SceneObject* panel : panels_->Children())
    if (panel->IsActive() && !isKnown(panel) && isWithinReach(panel->Position()))
      panelsWithinReach_.emplace_back(panel);
}

// A hand may have taken one up or put it down.
void BuriedCanvasHandler::Divide() {
  const auto choose = [this](const BuriedMenus::Objects& objects, bool isOnHand) {
    BuriedMenus::Objects chosen;
    // Panels near the user join whichever list is passed in, and objects that are gone are
    // skipped. The test for a hand puts an object on one side only, and anew each frame.
    for (const BuriedMenus::Objects* some : {&objects, &std::as_const(panelsWithinReach_)})
      for (SceneObject* object : *some)
        if (object && IsOnHand(*object) == isOnHand) chosen.emplace_back(object);
    return chosen;
  };
  const BuriedMenus::Objects& moved = moved_.empty() ? watched_ : moved_;
  standing_.Choose(choose(watched_, false), choose(moved, false));
  carried_.Choose(choose(watched_, true), choose(moved, true));
}

// Runs on disabling, so that neither group stays where it was brought.
void BuriedCanvasHandler::PutBack() {
  standing_.PutBack();
  carried_.PutBack();
}

}  // namespace brindlow
