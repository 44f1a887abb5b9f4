/*
 * Shrinks menus towards the viewer's eyes while something covers them, and puts them back once the
 * view to their own place is free. KeepBefore and FollowBefore sample the watched surfaces, test
 * them with IsFree and let FindRoom choose one common part of the way, which Bring applies to the
 * moved objects. The samples are held as the menus were put, so nearness_ must match what Bring
 * last applied; Return resets it together with brought_. Where even the chosen place is covered,
 * SetLifted also draws the canvases over the scene.
 */
#include "ui/space/BuriedMenus.h"

#include "engine/core/Clock.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/physics/SightRay.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiImage.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "ui/space/MenuBackstop.h"
#include "ui/space/ModelBackstop.h"

using namespace engine;

namespace brindlow {

namespace {

constexpr double kCheckSeconds = 0.1;
constexpr size_t kSamples = 16;  // for each watched object

// Metres.
constexpr float kReach = 3;             // a menu that stays further behind may be covered
constexpr float kLeastDistance = 0.3f;  // from the eyes
constexpr float kGap = 0.03f;           // before what was in the way
constexpr float kRounding = 0.001f;
constexpr float kSameEyes = 0.5f;  // within which the menus keep their place while the head moves

Vec3 MiddleOf(const std::array<Vec3, 4>& corners) {
  return (corners[0] + corners[2]) * 0.5f;
}

// How much of the way from the eyes is free.
float FreePart(Vec3 eyes, Vec3 point, LayerMask obstacles) {
  const float length = glm::distance(eyes, point);
  float free = std::min(MenuBackstop::FirstBetween(eyes, point), ModelBackstop::FirstBetween(eyes, point));
  if (const auto hit = CastSightRay({eyes, Normalized(point - eyes)}, length, obstacles))
    free = std::min(free, hit->distance / length);
  // Only exactly 1 counts as free in IsFree. An obstacle 1 m along a way of 2 m gives 0.5, less
  // 0.03 / 2 for the gap, so 0.485; one closer than the gap gives 0.
  return free < 1 ? std::max(free - kGap / length, 0.0f) : 1;
}

// Whether something cuts through the surface. What the user stands in, such as a box around a hall, hides nothing, nor
// does what a section has removed there.
bool IsCut(const std::array<Vec3, 4>& corners, Vec3 eyes, LayerMask obstacles) {
  constexpr float kHalfThickness = 0.002f;
  const Vec3 right = corners[3] - corners[0], up = corners[1] - corners[0];
  const Vec3 halfSize(glm::length(right) / 2, glm::length(up) / 2, kHalfThickness);
  const Quat rotation = LookRotation(glm::cross(right, up), up);
  const bool isCutAway = SectionCut::Current().Removes(MiddleOf(corners));
  const auto isInTheWay = [=](const Collider* collider) {
    return glm::distance(collider->ClosestPoint(eyes), eyes) > kRounding &&
           !(isCutAway && SectionCut::Concerns(collider->Owner()));
  };
  return std::ranges::any_of(Physics::OverlapBox(MiddleOf(corners), halfSize, rotation, obstacles), isInTheWay);
}

bool IsWithin(const SceneObject* object, const SceneObject* ancestor) {
  while (object && object != ancestor) object = object->Parent();
  return object != nullptr;
}

bool IsAnythingHeld() {
  const auto holds = [](const GestureHandler& hand) { return hand.TriggerHeld() || hand.GripHeld(); };
  const GestureManager* gestures = GestureManager::Instance;
  return gestures &&
         (holds(*gestures->PrimaryControllerGestureHandler()) || holds(*gestures->SecondaryControllerGestureHandler()));
}

}  // namespace

void BuriedMenus::Choose(Objects watched, Objects moved) {
  watched_ = std::move(watched);
  if (std::ranges::equal(moved, moved_, {}, &Ref<SceneObject>::Get, &Ref<SceneObject>::Get)) return;
  // Kept before PutBack clears it: the new objects are first brought as near as the old ones were,
  // and checkTime_ = 0 has them checked as soon as nothing is held.
  const Nearness nearness = nearness_;
  const bool wasLifted = !lifted_.empty();
  PutBack();
  moved_ = std::move(moved);
  checkTime_ = 0;
  if (moved_.empty()) return;
  if (nearness.part < 1) Bring(nearness);
  SetLifted(wasLifted);
}

void BuriedMenus::KeepBefore(Vec3 eyes, LayerMask obstacles) {
  obstacles_ = obstacles;
  // A watched menu that something else has moved is handled at once, even while a trigger is held.
  // PutBack then leaves it at its new place, which counts from now on as where it was put.
  const bool wasPutElsewhere = WasPutElsewhere();
  if (!wasPutElsewhere && !IsDue()) return;
  checkTime_ = Clock::Now() + kCheckSeconds;
  if (wasPutElsewhere) PutBack();

  const std::vector<Surface> surfaces = Surfaces();
  if (IsFree(surfaces, {}, eyes)) return PutBack();
  const bool isNear = !brought_.empty() || !lifted_.empty();
  if (isNear && glm::distance(eyes, nearness_.eyes) < kSameEyes && IsFree(surfaces, nearness_, eyes)) return;
  PutBack();
  Bring(FindRoom(surfaces, eyes));
  // Bring has set nearness_ by now. If even that place is covered, as when the least distance
  // ended the search, the canvases go on top.
  SetLifted(!IsFree(surfaces, nearness_, eyes));
}

void BuriedMenus::FollowBefore(Vec3 eyes, LayerMask obstacles) {
  obstacles_ = obstacles;
  // The part is read before Return resets it. Everything is undone and brought anew in each call,
  // around the present eyes, while the part itself changes only when a check is due.
  Nearness nearness{nearness_.part, eyes};
  Return();
  if (IsDue()) {
    checkTime_ = Clock::Now() + kCheckSeconds;
    const std::vector<Surface> surfaces = Surfaces();
    if (IsFree(surfaces, {}, eyes))
      nearness.part = 1;
    else if (nearness.part == 1 || !IsFree(surfaces, nearness, eyes))
      nearness = FindRoom(surfaces, eyes);
    SetLifted(!IsFree(surfaces, nearness, eyes));
  }
  if (nearness.part < 1) Bring(nearness);
}

// What is pressed or carried stays as it is.
bool BuriedMenus::IsDue() const {
  return Clock::Now() >= checkTime_ && !IsAnythingHeld();
}

std::vector<BuriedMenus::Surface> BuriedMenus::Surfaces() const {
  std::vector<Surface> sampled;
  for (const SceneObject* root : watched_) {
    if (!root) continue;
    std::vector<UiImage*> images = root->GetAllBelow<UiImage>();
    std::erase_if(images, [](const UiImage* image) { return !image->TakesPointer(); });
    // Rounded up, so that at most 16 are taken: 40 images give a stride of 3 and 14 samples.
    // Without images the stride is 0, but then the loop does not start.
    const size_t stride = (images.size() + kSamples - 1) / kSamples;
    for (size_t i = 0; i < images.size(); i += stride) {
      Surface corners = RectOf(images[i]->Owner()).WorldCorners();
      // Takes for granted that the watched images move along with the moved objects.
      for (Vec3& corner : corners) corner = WherePut(corner);
      sampled.push_back(corners);
    }
  }
  return sampled;
}

// Tries a nearness on the samples without moving anything. A surface whose middle would then lie
// beyond kReach counts as free.
bool BuriedMenus::IsFree(const std::vector<Surface>& surfaces, const Nearness& nearness, Vec3 eyes) const {
  return std::ranges::all_of(surfaces, [&](Surface corners) {
    for (Vec3& corner : corners) corner = nearness.eyes + (corner - nearness.eyes) * nearness.part;
    const Vec3 middle = MiddleOf(corners);
    return glm::distance(middle, eyes) > kReach ||
           (FreePart(eyes, middle, obstacles_) == 1 && !IsCut(corners, eyes, obstacles_));
  });
}

BuriedMenus::Nearness BuriedMenus::FindRoom(const std::vector<Surface>& surfaces, Vec3 eyes) const {
  Nearness found{1, eyes};
  float least = 0;
  for (const Surface& corners : surfaces) {
    const Vec3 middle = MiddleOf(corners);
    if (glm::distance(middle, eyes) > kReach) continue;
    // The nearest surface sets the limit: at 1 m the part may not fall below 0.3. As surfaces
    // beyond 3 m are skipped, a limit is at least 0.1, which keeps WherePut and Return from
    // dividing by zero.
    least = std::max(least, kLeastDistance / glm::distance(middle, eyes));
    found.part = std::min(found.part, FreePart(eyes, middle, obstacles_));
    for (const Vec3 corner : corners) found.part = std::min(found.part, FreePart(eyes, corner, obstacles_));
  }
  // The rays give only a first guess, as something may still cut the surface between them. From
  // 0.8 the search goes on to 0.68, then 0.578.
  constexpr float kStep = 0.85f;
  while (found.part > least && !IsFree(surfaces, found, eyes)) found.part *= kStep;
  // A surface already closer than 0.3 m has a limit above 1; the cap then leaves the menus where
  // they were put.
  found.part = std::min(std::max(found.part, least), 1.0f);
  return found;
}

// Bringing and putting back -------------------------------------------------------------------------

// What only follows the menus may move by itself.
bool BuriedMenus::WasPutElsewhere() const {
  return std::ranges::any_of(brought_, [this](const Brought& brought) {
    const auto isWatched = [&](const SceneObject* root) { return IsWithin(root, brought.object); };
    return brought.object && brought.object->LocalPosition() != brought.nearPosition &&
           std::ranges::any_of(watched_, isWatched);
  });
}

// Expects brought_ to be empty, or a near place would be recorded as the one to return to. Place
// and scale shrink by the same part around the eyes: with 0.5, a menu 2 m away comes to 1 m at
// half its size and looks as large as before.
void BuriedMenus::Bring(const Nearness& nearness) {
  nearness_ = nearness;
  for (SceneObject* object : moved_) {
    if (!object) continue;
    Brought brought{object, object->Parent(), object->LocalPosition(), object->LocalScale()};
    object->SetPosition(nearness.eyes + (object->Position() - nearness.eyes) * nearness.part);
    object->SetLocalScale(brought.scale * nearness.part);
    // Read back rather than computed, since Return and WasPutElsewhere compare for exact equality.
    brought.nearPosition = object->LocalPosition();
    brought.nearScale = object->LocalScale();
    brought_.push_back(brought);
  }
}

// Whoever was placed or scaled anew meanwhile stays so.
void BuriedMenus::Return() {
  const auto [part, eyes] = std::exchange(nearness_, {});
  for (const Brought& brought : std::exchange(brought_, {})) {
    SceneObject* object = brought.object;
    if (!object) continue;
    if (object->Parent() != brought.parent) {  // a hand has taken it up or put it down
      // The stored place was relative to the former parent, so the nearness is undone in the
      // world, from where the object is now.
      object->SetPosition(eyes + (object->Position() - eyes) / part);
      object->SetLocalScale(object->LocalScale() / part);
      continue;
    }
    if (object->LocalPosition() == brought.nearPosition) object->SetLocalPosition(brought.position);
    if (object->LocalScale() == brought.nearScale) object->SetLocalScale(brought.scale);
  }
}

void BuriedMenus::PutBack() {
  Return();
  SetLifted(false);
}

Vec3 BuriedMenus::WherePut(Vec3 point) const {
  return nearness_.eyes + (point - nearness_.eyes) / nearness_.part;
}

// What place() does to the menus becomes their put place, since Bring records them afresh. Lifted
// canvases stay on top meanwhile.
void BuriedMenus::WhilePut(const std::function<void()>& place) {
  const Nearness nearness = nearness_;
  Return();
  place();
  if (nearness.part < 1) Bring(nearness);
}

// Draws them over the scene.
void BuriedMenus::SetLifted(bool isLifted) {
  // True when the state is already as asked. If no canvas was found to lift, the list stays empty
  // and the next call looks again.
  if (isLifted != lifted_.empty()) return;
  for (Canvas* canvas : std::exchange(lifted_, {}))
    if (canvas) canvas->SetOnTop(false);
  if (!isLifted) return;
  for (const SceneObject* root : moved_) {
    if (!root) continue;
    for (Canvas* canvas : root->GetAllBelow<Canvas>()) {
      // Left out of lifted_, so that a canvas already on top for another reason is not lowered
      // later.
      if (canvas->IsOnTop()) continue;
      canvas->SetOnTop(true);
      lifted_.emplace_back(canvas);
    }
  }
}

}  // namespace brindlow
