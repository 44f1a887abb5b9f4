/*
 * Checks how the player rig is placed, turned, raised, faded and shared between scenes. Positions
 * are read through VQPlayerManager for the head or the feet, and the darkness of the view through
 * CameraFadeManager. Several tests first move the person away from the middle of the tracking
 * space, because only then does placing the rig differ from placing the person.
 */
#include "../engine/core/LoggedLines.h"
#include "engine/core/Clock.h"
#include "engine/math/Math.h"
#include "input/player/CameraFadeManager.h"
#include "input/player/VQPlayerManager.h"
#include "Rig.h"
#include "shell/ApplicationManager.h"

using namespace brindlow;
using engine::Vec3;
using Where = PlayerPositioningType;

namespace {

class PlayerTest : public RigTest {
 protected:
  static VQPlayerManager& Player() { return *VQPlayerManager::Instance; }
  static float Fade() { return CameraFadeManager::Instance->CurrentColor().a; }
};

// Prints the actual components, as a failed distance alone would not tell which way the position
// is off.
void ExpectNear(Vec3 is, Vec3 expected) {
  EXPECT_LT(glm::distance(is, expected), 1e-4f) << is.x << " " << is.y << " " << is.z;
}

}  // namespace

TEST_F(PlayerTest, GoesWhereHeadOrFeetAreToBe) {
  EXPECT_EQ(ApplicationManager::Instance().PlayerTransform(), rig->FindChild("XROrigin"));
  // Off centre, the rig's origin and the person differ, so moving just the origin to the target
  // would fail.
  driver->StandAt({1, 0, 1});
  Player().TeleportToPoint({4, 2, 5}, Where::HeadPosition);
  ExpectNear(Player().GetPosition(Where::HeadPosition), {4, 2, 5});
  Player().TeleportToPoint({4, 1, 6}, engine::FromAngles({0, 90, 0}), Where::FeetPosition);
  ExpectNear(Player().GetPosition(Where::FeetPosition), {4, 1, 6});
  EXPECT_NEAR(Player().GetYRotation(), 90, 1e-3f);
  // Turning has to go around the person: the feet stay at the same point although the origin
  // swings about them.
  Player().SetRotation(200);
  EXPECT_NEAR(Player().GetYRotation(), 200, 1e-3f);
  ExpectNear(Player().GetPosition(Where::FeetPosition), {4, 1, 6});
  Player().ReturnToFloor();
  ExpectNear(Player().GetPosition(Where::FeetPosition), {4, 0, 6});

  Player().SetTeleportIsAllowed(false);
  LoggedLines log;
  // Both requests are refused with one logged line each, and the first must not start its fade
  // either.
  Player().TeleportToPointWithFade({0, 0, 0}, Where::FeetPosition, 1);
  Player().TeleportToPoint({0, 0, 0}, Where::FeetPosition);
  ExpectNear(Player().GetPosition(Where::FeetPosition), {4, 0, 6});
  EXPECT_EQ(log.lines.size(), 2u);
  driver->Wait(0.1f);
  EXPECT_EQ(Fade(), 0);
}

TEST_F(PlayerTest, AtADeskTheFeetLeaveTheFloorAndOnlyOnItThePersonCrouches) {
  driver->SetAtDesk(true);
  // The rows build on each other. E lifts the feet to 1.9 with the eyes 1.65 above them; Q brings
  // the feet down to 0 and then lowers the eyes to 0.12; the last E first raises the eyes by about
  // 1.53 and spends the rest of its time lifting the feet.
  const struct {
    const char* key;
    float seconds, feet, eyes;
  } cases[] = {{"E", 1, 1.9f, 3.55f}, {"Q", 4, 0, 0.12f}, {"E", 1.5f, 1.25f, 2.9f}};
  for (const auto& [key, seconds, feet, eyes] : cases) {
    driver->HoldKey(key);
    driver->Wait(seconds);
    driver->ReleaseKey(key);
    driver->Wait(1);
    EXPECT_NEAR(Player().GetPosition(Where::FeetPosition).y, feet, 0.15f);
    EXPECT_NEAR(Player().GetPosition(Where::HeadPosition).y, eyes, 0.15f);
  }
}

TEST_F(PlayerTest, TheViewIsBlackWhileThePersonIsMoved) {
  Player().TeleportToPointWithFade({4, 0, 0}, Where::FeetPosition, 1);
  // At 0.1 s the view is half dark and the person has not moved; at 0.22 s the move has happened
  // in the dark; at 0.74 s the view is clear again.
  driver->Wait(0.1f);
  EXPECT_NEAR(Fade(), 0.5f, 0.1f);
  ExpectNear(Player().GetPosition(Where::FeetPosition), {0, 0, 0});
  driver->Wait(0.12f);
  ExpectNear(Player().GetPosition(Where::FeetPosition), {4, 0, 0});
  EXPECT_GT(Fade(), 0.9f);
  driver->Wait(0.52f);
  EXPECT_EQ(Fade(), 0);

  // A stronger colour shows at once, while fading to clear keeps the old alpha until time passes.
  CameraFadeManager::Instance->StartFade({1, 1, 1, 0.5f});
  EXPECT_EQ(Fade(), 0.5f);
  CameraFadeManager::Instance->StartFade({1, 1, 1, 0});
  EXPECT_EQ(Fade(), 0.5f);
  driver->Wait(0.12f);
  EXPECT_EQ(Fade(), 0);
}

TEST_F(PlayerTest, EntersEachSceneAtItsPlaceLookingAhead) {
  driver->StandAt({1, 0, -1});
  driver->LookAt(engine::Vec3(1, 1, -5));
  // Created inactive so that its pose is set before it is activated, which is when the person is
  // brought there.
  engine::SceneObject* place = engine::World::Get().CreateInactive("Scene");
  engine::Template::Get("PlayerPlace")->Make(place);
  place->SetPosition({2, 0.5f, 3});
  place->SetAngles({0, 90, 0});
  place->SetActive(true);
  ExpectNear(Player().GetPosition(Where::FeetPosition), {2, 0.5f, 3});
  EXPECT_NEAR(Player().GetYRotation(), 90, 0.1f);
}

TEST_F(PlayerTest, ScenesShareOneRig) {
  const auto rigs = [] { return engine::World::Get().FindAll<VQPlayerManager>().size(); };
  const auto place = engine::Template::Get("PlayerPlace");
  place->Make();
  EXPECT_EQ(rigs(), 1u);
  // Without a rig the first place has to make one and the second has to reuse it, so the count
  // stays at 1.
  engine::World::Get().DestroyNow(rig);
  place->Make();
  place->Make();
  EXPECT_EQ(rigs(), 1u);
  EXPECT_EQ(&engine::World::Get().Find<VQPlayerManager>()->Owner().Scene(), engine::World::Get().KeptScene());
}
