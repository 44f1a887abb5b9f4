// What other run-times and headsets do, and the first one doesn't.
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Canvas.h"
#include "HeadsetStage.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "input/player/CameraFadeManager.h"
#include "input/player/VQPlayerManager.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "ui/menu/InteractionMenuManager.h"

using namespace brindlow;
using namespace engine;

namespace {

using RealHeadsetTest = HeadsetStage;

// Needs a main camera, so only after Start.
const SceneObject& Head() {
  return Camera::Main()->Owner();
}

TEST_F(RealHeadsetTest, ACorrectionOfTheTrackingLeavesWorldAndPersonWhereTheyAre) {
  Start();
  driver->RunFrames(100);  // the headset is put on
  person.SetHead({{0.5f, 1.7f, 1}, AngleAxis(20, kUp)});
  driver->RunFrames(2);
  VQPlayerManager& player = *VQPlayerManager::Instance;
  const Vec3 feet{3, 0, 4};
  player.TeleportToPoint(feet, AngleAxis(30, kUp), PlayerPositioningType::FeetPosition);
  const auto isInPlace = [&] {
    return glm::distance(player.GetPosition(PlayerPositioningType::FeetPosition), feet) < 0.01f &&
           std::abs(player.GetYRotation() - 30) < 0.5f;
  };
  // A quaternion holds the half angle: for 25 degrees about the vertical, sin 12.5° = 0.216 is y
  // and cos 12.5° = 0.976 is w.
  const float half = glm::radians(25.0f) / 2;
  const testruntime::Pose elsewhere{{0, std::sin(half), 0, std::cos(half)}, {2, 0, -1}};
  // True tells the program how far the stage has moved, so it can make up for it; the false
  // further down withholds that.
  runtime->CorrectStage(elsewhere, true);
  driver->RunFrames(5);
  EXPECT_TRUE(isInPlace());

  person.SetHead({{-1, 1.7f, 0}, kNoRotation});
  driver->RunFrames(5);
  // Shows that the step away really moved the person, without which the check after recentring
  // would prove nothing.
  EXPECT_FALSE(isInPlace());
  runtime->Recentre();
  driver->RunFrames(5);
  EXPECT_TRUE(isInPlace()) << "recentring still knows the place";

  const SceneObject& origin = *Head().Parent();
  // A copy, because origin refers to the live object and would show its new position.
  const Vec3 place = origin.Position();
  runtime->CorrectStage(elsewhere, false);
  driver->RunFrames(5);
  EXPECT_EQ(origin.Position(), place) << "nobody knows by how much";
}

TEST_F(RealHeadsetTest, ATrackpadMovesThePersonOnlyWhileItIsPressed) {
  Start();
  Play("include sign-in");
  NavigationBehaviour& navigation = *NavigationBehaviour::Instance;
  // Wide enough that no edge cuts a walk short and spoils the comparison of distances.
  navigation.SetNavigationBounds(Bounds::Around(Vec3(0), Vec3(1000)));
  navigation.StartNavigation();
  // Pushes forward for 60 frames of 1/60 s, one second, then lets go for another second so that
  // the next walk starts from rest. The thumb touches in both cases; only the press differs.
  const auto walk = [&](bool isPressed) {
    const Vec3 start = Head().Position();
    ControllerState& hand = person.Edit(Hand::Right);
    hand.thumbstick = {0, 1};
    hand.thumbstickTouch = true;
    hand.thumbstickClick = isPressed;
    driver->RunFrames(60);
    hand.thumbstick = Vec2(0);
    hand.thumbstickTouch = hand.thumbstickClick = false;
    driver->RunFrames(60);
    return glm::distance(Head().Position(), start);
  };
  // The measure for the trackpad, taken before the controllers are changed: here touching without
  // pressing is enough to walk.
  const float usual = walk(false);
  EXPECT_GT(usual, 1);
  runtime->SetControllers(testruntime::ControllerKind::Wand);
  driver->RunFrames(5);
  EXPECT_EQ(walk(false), 0) << "the thumb rests";
  EXPECT_NEAR(walk(true), usual, usual / 5) << "no faster than others";
}

TEST_F(RealHeadsetTest, AMenuOpensBeforeAWallAndBeforeAMachine) {
  Start();
  Play("include sign-in\ninclude open-model \"Gear drive GU 250\"");
  SceneObject& menu = InteractionMenuManager::Instance->Owner();
  // The scale has to equal the distance to the eyes: at 0.5 m the menu is half as large and so
  // fills the same angle as at 1 m. It must also not be drawn on top, which would hide that it
  // stands behind something.
  const auto expectBefore = [&](float distance) {
    const float away = glm::distance(menu.Position(), Head().Position());
    EXPECT_LT(away, distance);
    EXPECT_NEAR(menu.WorldScale().x, away, 0.05f) << "made for 1 m, it looks as large as ever";
    for (const Canvas* canvas : menu.GetAllBelow<Canvas>()) EXPECT_FALSE(canvas->IsOnTop());
  };
  // Takes the wall to be half a metre beyond where a person can move. If max.x is 4, the wall is
  // at 4.5 and the person is put at 3.8, facing it from 0.7 m; the menu has to fit in between.
  const float wall = NavigationBehaviour::Instance->MovementBounds().max.x + 0.5f;
  VQPlayerManager& player = *VQPlayerManager::Instance;
  player.TeleportToPoint({wall - 0.7f, 0, 0}, AngleAxis(90, kUp), PlayerPositioningType::FeetPosition);
  Play("include call-menu");
  expectBefore(0.7f);
  Play("click \"Miscellaneous/Slot\"");

  const Vec3 machine = AssemblyManager::Instance().Root()->Position();
  player.TeleportToPoint({machine.x, 0, machine.z - 1.5f}, kNoRotation, PlayerPositioningType::FeetPosition);
  driver->LookAt(machine);
  Play("include call-menu");
  // The machine's position is 1.5 m ahead, but the menu may be no further than its usual 1 m, with
  // a little to spare.
  expectBefore(1.01f);
  player.TeleportToPoint({0, 0, 0}, AngleAxis(180, kUp), PlayerPositioningType::FeetPosition);
  Play("include call-menu");
  // With nothing close in front, the menu is back at its full size.
  EXPECT_NEAR(menu.WorldScale().x, 1, 1e-3f);
}

TEST_F(RealHeadsetTest, WithoutCamerasTheRealRoomIsNotOffered) {
  runtime->OfferPassthrough(false);
  Start();
  Play("include sign-in\nclick Settings\nexpect no \"SettingsPanel > Mixed reality\"");
  MixedRealityManager& manager = *MixedRealityManager::Instance;
  // Asks the manager directly, as the missing menu entry alone wouldn't show that the state is
  // refused.
  manager.SetMixedRealityState(true);
  EXPECT_FALSE(manager.IsUsingMixedReality());

  runtime->OfferPassthrough(true);
  // The new offer is tried in a second session: this one ends, and a few frames run before the
  // headset is connected again.
  runtime->LoseSession();
  driver->RunFrames(3);
  // Has to come before the loop, which has no limit of its own and ends only when there is a
  // display again.
  runtime->SetConnected(true);
  while (!Devices::Get().Current().HasDisplay()) driver->RunFrames(1);
  driver->RunFrames(5);
  Play("expect \"SettingsPanel > Mixed reality\"");
  manager.SetMixedRealityState(true);
  driver->RunFrames(2);
  EXPECT_TRUE(runtime->LastFrame().isTransparent);
}

// A script also fails when the program logs an error.
TEST_F(RealHeadsetTest, BareHandsAndSimpleControllersAreToldThatTheyCannotWalk) {
  runtime->SetControllers(testruntime::ControllerKind::BareHand);
  Start();
  Play("include sign-in");
  NavigationBehaviour::Instance->StartNavigation();
  Play("expect \"Mode > Walking needs a thumbstick\"");
  // Changed while the program runs, so the model in the hand has to follow, and pointing and
  // clicking must still work without a thumbstick.
  runtime->SetControllers(testruntime::ControllerKind::Simple);
  Play("wait 8\nexpect \"RightHand > SimpleRight\"\nclick Settings\nexpect SettingsPanel");
}

// Watches a part of the hall that is near the person, from when it is first shown.
class OpeningLayoutTest : public HeadsetStage {
 protected:
  // Compares the near parts after each watched frame with those of the frame before. A part that
  // is merely more than 2 m away now counts as vanished too, so the person has to stay put while
  // watching.
  bool RunFrame() override {
    const bool goesOn = HeadsetStage::RunFrame();
    if (application && !isWatching_) return goesOn;
    const CameraFadeManager* fade = CameraFadeManager::Instance;
    // Behind a fully opaque fade nothing can be seen, so the list is emptied and what changes
    // there doesn't count.
    if (fade && fade->CurrentColor().a == 1) {
      shown_.clear();
    } else {
      const std::vector<Ref<SceneObject>> before = std::exchange(shown_, NearParts());
      for (const SceneObject* part : before)
        if (part && std::ranges::find(shown_, part, &Ref<SceneObject>::Get) == shown_.end()) ++vanished;
    }
    return goesOn;
  }

  std::vector<Ref<SceneObject>> NearParts() const {
    constexpr float kNear = 2;
    std::vector<Ref<SceneObject>> parts;
    const SceneObject* root = AssemblyManager::Instance().Root();
    if (!root || !Camera::Main()) return parts;
    const Vec3 eyes = Head().Position();
    for (MeshRenderer* mesh : root->GetAllBelow<MeshRenderer>()) {
      if (!mesh->IsActiveAndEnabled() || mesh->Owner().Layer() != kCadModelLayer) continue;
      const Bounds box = mesh->WorldBounds();
      // Clamping gives the point of the box nearest to the eyes, or the eyes themselves inside it.
      // For eyes at x 0 and a box from x 1 to 3 at the same height the distance is 1, so it is
      // near although its centre is 2 m away.
      if (glm::distance(eyes, glm::clamp(eyes, box.min, box.max)) < kNear) parts.emplace_back(&mesh->Owner());
    }
    return parts;
  }

  bool isWatching_ = false;
  // Summed over all watched frames, so a part that flickers twice counts twice.
  int vanished = 0;

 private:
  std::vector<Ref<SceneObject>> shown_;
};

TEST_F(OpeningLayoutTest, TheHallAroundThePersonStays) {
  Start();
  Play("include sign-in");
  // Set only after signing in, so that parts that go before the layout is opened don't count.
  isWatching_ = true;
  Play("include open-layout \"Second assembly line\"\nwait 3");
  // Without this, a hall that never appeared would pass as well, as nothing could vanish from it.
  EXPECT_FALSE(NearParts().empty());
  EXPECT_EQ(vanished, 0);
}

}  // namespace
