/*
 * Plays the clips of an Animator on a small pair of pliers made from a template, and checks
 * angles, shape weights and positions after a known time. The steps build on each other: each
 * trigger starts from the pose the one before has left, so their order matters.
 */
#include "engine/render/Animator.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "Parts.h"

namespace engine {

using AnimatorTest = parts::AssetTest;

TEST_F(AnimatorTest, MovesAsItsFileSays) {
  Write("templates/Pliers.xml", R"(
<Template><Object name="Pliers" position="0 1 0">
  <Animator><clips>
    <AnimationClip when="Open" seconds="1" fadeSeconds="0">
      <tracks><Track part="Jaw" value="AngleX" curve="0 0; 1 30"/><Track part="Jaw" value="Shape" shape="Bend" curve="0 80"/></tracks>
    </AnimationClip>
    <AnimationClip when="Close" seconds="0" fadeSeconds="0.5"/>
    <AnimationClip when="Pose=2" seconds="0" fadeSeconds="0"><tracks><Track value="PositionY" curve="0 0.5"/></tracks></AnimationClip>
    <AnimationClip when="Bob" seconds="0.4" loops="true" fadeSeconds="0">
      <tracks><Track value="PositionY" curve="0 0 1 1; 0.4 0.4 1 1"/></tracks>
    </AnimationClip>
  </clips></Animator>
  <Object name="Jaw" angles="10 0 0"><SkinnedMeshRenderer/></Object>
</Object></Template>)");
  SceneObject* pliers = Template::Get("Pliers")->Make();
  SceneObject* jaw = pliers->Child(0);
  auto* animator = pliers->Get<Animator>();
  auto* bent = jaw->Get<SkinnedMeshRenderer>();
  auto skin = std::make_shared<Skin>();
  // The track names its shape "Bend", so the skin has to have one of that name; it becomes number
  // 0, which ShapeWeight is asked for below.
  skin->shapes.push_back({"Bend", {}});
  bent->SetMesh(std::make_shared<Mesh>("Jaw"), skin);
  const auto run = [&](double seconds) {
    // The small margin keeps rounding from adding a frame: 0.2 seconds are four frames of 0.05.
    for (double now = 0; now < seconds - 0.001; now += 0.05) world_.RunFrame(0.05);
  };
  const auto angle = [&] { return jaw->LocalAngles().x; };

  run(0.2);
  EXPECT_NEAR(angle(), 10, 0.01f) << "at rest";
  animator->SetTrigger("Open");
  // Taken back before a frame has run, so the clip must not start.
  animator->ResetTriggers();
  run(0.2);
  EXPECT_NEAR(angle(), 10, 0.01f);
  animator->SetTrigger("Open");
  run(2);
  // Curve values are added to the pose at rest: 10 from the file plus 30 at the curve's end. The
  // clip lasts one second, so its end is also held afterwards.
  EXPECT_NEAR(angle(), 40, 0.01f);
  EXPECT_EQ(bent->ShapeWeight(0), 80);
  animator->SetTrigger("No such");
  run(0.1);
  EXPECT_NEAR(angle(), 40, 0.01f);
  animator->SetTrigger("Close");
  run(0.25);
  // Half of the fade of 0.5 seconds has passed, so the angle is midway between 40 and 10.
  EXPECT_NEAR(angle(), 25, 0.01f) << "on the way back";
  run(1);
  EXPECT_NEAR(angle(), 10, 0.01f);
  EXPECT_EQ(bent->ShapeWeight(0), 0);

  animator->SetNumber("Pose", 2);
  run(0.1);
  EXPECT_NEAR(pliers->LocalPosition().y, 1.5f, 1e-5f);
  pliers->SetLocalPosition({0, 3, 0});
  animator->SetTrigger("Bob");
  run(4.1);
  // Ten rounds of 0.4 seconds leave 0.1, where the curve is at 0.1. It counts from the height of 3
  // set by code, not from the file's 1.
  EXPECT_NEAR(pliers->LocalPosition().y, 3.1f, 1e-3f) << "about its new place";
  animator->SetEnabled(false);
  run(0.2);
  EXPECT_NEAR(pliers->LocalPosition().y, 3.1f, 1e-3f);
}

}  // namespace engine
