/*
 * Checks what switching mixed reality does to the headset, the scene's background, the planes of
 * the room and the reflections. The tests act through MixedRealityManager or directly on one back
 * end, then read the outcome from the simulated device, the active surroundings, the main camera
 * or a physics ray. Mixed reality is off when a test begins, so a test that needs it has to switch
 * it on. The order of switching and adding matters in several tests, because what was saved before
 * a change decides what is restored after it.
 */
#include "engine/physics/Physics.h"
#include "engine/render/Material.h"
#include "engine/render/Surroundings.h"
#include "input/mixedreality/FocusDeviceManager.h"
#include "input/mixedreality/MetaDeviceManager.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "input/mixedreality/MixedRealitySceneBehaviour.h"
#include "input/mixedreality/VarjoManager.h"
#include "Rig.h"

using namespace brindlow;
using namespace engine;

namespace {

class MixedRealityTest : public RigTest {
 protected:
  static void Switch(bool isOn) { MixedRealityManager::Instance->SetMixedRealityState(isOn); }
  // The ray starts one unit above the origin and reaches 10 units on the default layer. No hit
  // gives an empty result, so callers can tell a missing plane from a near one.
  static std::optional<float> DistanceToRoom(Vec3 direction) {
    const auto hit = Physics::CastRay({{0, 1, 0}, direction}, 10, LayerMask::Of(kDefaultLayer));
    return hit ? std::optional(hit->distance) : std::nullopt;
  }
  // Kept as a shared pointer and compared by identity, so a restored sky must be this very
  // material and not an equal one.
  const std::shared_ptr<Material> sky = std::make_shared<Material>("Skybox/Gradient");
};

TEST_F(MixedRealityTest, SwitchesPassthroughOnceAndAlsoOnALaterHeadset) {
  int changes = 0;
  MixedRealityManager::Instance->MixedRealityModeChanged.Add(nullptr, [&](bool) { ++changes; });
  Switch(true);
  // Asking for the state that already holds must not raise the event again, hence one change after
  // two calls.
  Switch(true);
  EXPECT_EQ(changes, 1);
  EXPECT_TRUE(Device().ShowsPassthrough());
  // Device() looks up the current device on each call, so the expectations below read the new
  // headset. It has to receive the passthrough state without another switch.
  Devices::Get().Use(std::make_unique<SimulatedDevice>());
  EXPECT_TRUE(Device().ShowsPassthrough());
  EXPECT_FALSE(Device().Planes().empty());
  Switch(false);
  EXPECT_FALSE(Device().ShowsPassthrough());
}

TEST_F(MixedRealityTest, ASceneClearsItsBackgroundAndRestoresOnlyWhatItSaved) {
  World& world = World::Get();
  Camera& camera = *Camera::Main();
  const Color green{0, 1, 0, 1};
  const auto expectOwnBackground = [&] {
    EXPECT_EQ(Surroundings::Active().sky, sky);
    EXPECT_EQ(camera.BackgroundColor(), green);
    EXPECT_EQ(camera.Background(), CameraBackground::Sky);
  };
  // Added while mixed reality is off, so it has saved nothing. The sky and colour set after it
  // must survive its removal; restoring unsaved values here would wipe them.
  Component* neverOn = world.Create("Scene")->Add<MixedRealitySceneBehaviour>();
  Surroundings::Active().sky = sky;
  camera.SetBackgroundColor(green);
  world.DestroyNow(neverOn);
  expectOwnBackground();

  Switch(true);
  // Added while mixed reality is already on, so it has to clear the background at once instead of
  // waiting for the next change.
  Component* loadedLater = world.Create("Scene")->Add<MixedRealitySceneBehaviour>();
  EXPECT_EQ(Surroundings::Active().sky, nullptr);
  // An alpha of 0 in the rendered picture means that the camera leaves the background transparent.
  EXPECT_EQ(camera.TakePicture({8, 8}).At(4, 0).a, 0);
  Switch(false);
  expectOwnBackground();
  // Switching on again makes the behaviour save once more, so removing it in the middle of mixed
  // reality has to restore just as switching off does.
  Switch(true);
  world.DestroyNow(loadedLater);
  expectOwnBackground();
}

TEST_F(MixedRealityTest, PlanesShowOnlyWhenChosenInAModelSceneInMixedReality) {
  MetaDeviceManager& backEnd = *MetaDeviceManager::Instance;
  // The three low bits are the three conditions: 1 for visibility, 2 for availability, 4 for mixed
  // reality. At 5, for example, only availability is missing and the ray meets nothing. The loop
  // ends at 7, so the checks after it run with all three on.
  for (int conditions = 0; conditions < 8; ++conditions) {
    backEnd.SetPlaneVisibility(conditions & 1);
    backEnd.SetARPlaneAvailability(conditions & 2);
    Switch(conditions & 4);
    EXPECT_EQ(DistanceToRoom(kForward).has_value(), conditions == 7) << conditions;
  }
  EXPECT_FALSE(DistanceToRoom(kUp)) << "ceilings are not among the valid planes";

  // One unit wide around x = 1, the plane spans 0.5 to 1.5 and the ray along x = 0 passes it. With
  // a width of 3 it spans -0.5 to 2.5 and is hit at distance 2.
  RoomPlane plane{
      .id = 99, .position = {1, 1, 2}, .size = {1, 1}, .classifications = FlagOf(PlaneClassification::Wall)};
  // Replaces the whole room and runs two frames so that the change reaches the colliders. A result
  // of 0 means no hit.
  const auto distanceWith = [&](std::vector<RoomPlane> room) {
    Device().EditRoom() = std::move(room);
    driver->RunFrames(2);
    return DistanceToRoom(kForward).value_or(0);
  };
  EXPECT_EQ(distanceWith({plane}), 0);
  plane.size.x = 3;
  EXPECT_NEAR(distanceWith({plane}), 2, 1e-4f);
  // Place and size stay as they were for the hit, so only the classification can make the plane
  // disappear.
  plane.classifications = FlagOf(PlaneClassification::Other);
  EXPECT_EQ(distanceWith({plane}), 0);
}

TEST_F(MixedRealityTest, TheFocusBackEndHoldsOneUnderlay) {
  FocusDeviceManager& backEnd = *rig->GetBelow<FocusDeviceManager>();
  backEnd.SetMixedRealityState(true);
  backEnd.SetMixedRealityState(true);
  EXPECT_TRUE(Device().ShowsPassthrough());
  // Counted after two calls to switch on. Losing exactly one child when switching off shows that
  // the second call added no other underlay.
  const int children = backEnd.Owner().ChildCount();
  backEnd.SetMixedRealityState(false);
  EXPECT_FALSE(Device().ShowsPassthrough());
  EXPECT_EQ(backEnd.Owner().ChildCount(), children - 1);
  EXPECT_FALSE(backEnd.Owner().FindChild("Passthrough underlay"));
}

// Records what the back end asks for, so that the test can read it from the fields. Turning the
// environment stream on or off reports the requested state back, and the environment is one fixed
// material that can be compared by identity.
struct VideoHeadset : Object, IVideoSeeThrough {
  bool StartCameraSubsystem() override { return true; }
  void SetDepthTestRange(float, float farthest) override { range = farthest; }
  void SetDepthEstimation(bool isOn) override { estimatesDepth = isOn; }
  bool SetEnvironmentStream(bool isOn) override { return isOn; }
  std::shared_ptr<Material> LatestEnvironment() override { return room; }

  float range = 0;
  bool estimatesDepth = false;
  std::shared_ptr<Material> room = std::make_shared<Material>("Skybox/Panoramic");
};

TEST_F(MixedRealityTest, TheVideoBackEndHasANearViewAndReflectsTheRoomOnlyInMixedReality) {
  VideoHeadset headset;
  VarjoManager& backEnd = *VarjoManager::Instance;
  backEnd.SetVideoSeeThrough(&headset);
  backEnd.Initialize(MixedRealityManager::Instance);
  backEnd.SetNearView(true);
  EXPECT_TRUE(headset.estimatesDepth);
  EXPECT_EQ(headset.range, 0.5f);
  // Leaving the near view must stop only the depth estimation. Passthrough is on here although the
  // manager was never switched on.
  backEnd.SetNearView(false);
  EXPECT_FALSE(headset.estimatesDepth);
  EXPECT_TRUE(Device().ShowsPassthrough()) << "the video goes on";

  Surroundings::Active().sky = sky;
  // Mixed reality is still off, so the request must leave the sky alone. It is made again after
  // the switch.
  backEnd.SetReflections(true);
  EXPECT_EQ(Surroundings::Active().sky, sky);
  Switch(true);
  backEnd.SetReflections(true);
  EXPECT_EQ(Surroundings::Active().sky, headset.room);
  backEnd.SetReflections(false);
  // The sky is read one frame later, so the restoring need not happen within the call.
  driver->RunFrames(1);
  EXPECT_EQ(Surroundings::Active().sky, sky);
}

}  // namespace
