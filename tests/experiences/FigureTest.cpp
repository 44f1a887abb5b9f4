/*
 * Tests the behaviours of figures placed in the scene: constant size, eye beams, repeated sound,
 * and hiding. The first test builds its objects in code. The other two write a template into a
 * temporary folder and load it by pointing the assets folder there for a moment. Simulated time
 * then runs through the driver or through scripted steps.
 */
#include <gtest/gtest.h>

#include "../support/TempFolder.h"
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/File.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Template.h"
#include "experiences/snapshots/figure/AvatarEyeBeamBehaviour.h"
#include "experiences/snapshots/figure/FixedScaleBehaviour.h"
#include "ui/feedback/AudioFeedbackManager.h"

namespace brindlow {
namespace {

using engine::SceneObject;
using engine::Vec3;
using FigureTest = WholeProgramTest;

// Stands in for the sound manager and counts the clips instead of playing them.
class CountedSounds : public AudioFeedbackManager {
  RECORD(CountedSounds);
  void PlayClip(const Clip&, float, Vec3, bool) override { ++played; }
  int played = 0;
};
COMPONENT(CountedSounds, BASE(AudioFeedbackManager))

TEST_F(FigureTest, KeepsItsSizeAndAimsItsBeamsWhenTheModelIsScaled) {
  engine::World& world = engine::World::Get();
  SceneObject* container = world.Create("Container");
  SceneObject* figure = world.Create("Figure", container);
  SceneObject* eyes = world.Create("Eyes", figure);
  // One unit from the container's origin, so the container's scale is also the distance in metres.
  figure->SetLocalPosition({0, 0, -1});
  auto* beam = world.Create("Beam", eyes)->Add<engine::ParticleSystem>();
  beam->Owner().SetLocalPosition({-0.1f, 0, 0});
  figure->Add<FixedScaleBehaviour>();
  eyes->Add<AvatarEyeBeamBehaviour>();
  driver.Wait(0.5f);

  container->SetLocalScale(Vec3(4));
  driver.Wait(0.5f);
  // The figure makes up for the container's scale of 4 with a local scale of a quarter.
  EXPECT_FLOAT_EQ(figure->WorldScale().x, 1);
  EXPECT_NEAR(beam->GetSettings().lifetime, 48, 1e-3);  // 4 m away, and 0.8 m beyond
  EXPECT_NEAR(beam->Owner().LocalAngles().y, 1.19, 0.01);
  EXPECT_TRUE(beam->IsPlaying());
  container->SetLocalScale(Vec3(0));
  driver.Wait(0.5f);
  // A scale of 0 has no inverse, so the figure keeps the last usable one, 1 / 4.
  EXPECT_FLOAT_EQ(figure->LocalScale().x, 0.25f);
}

TEST_F(FigureTest, SoundsAgainAndAgainWhileItIsShown) {
  engine::World& world = engine::World::Get();
  auto* sounds = world.Create("Sounds")->Add<CountedSounds>();
  const TempFolder folder;
  const std::filesystem::path clip = engine::Assets::Folder() / "sounds/PresenterGained.wav";
  std::filesystem::create_directories(folder / "templates");
  std::filesystem::create_directories(folder / "sounds");
  std::filesystem::copy(clip, folder / "sounds/Hum.wav");
  engine::WriteFile(
      folder / "templates/Hum.xml",
      R"(<Template><Object name="Hum"><PlayAudioOnEnable clip="sounds/Hum.wav" repeatSeconds="1"/></Object>
                       </Template>)");
  const std::filesystem::path assets = engine::Assets::Folder();
  // Needed only while the template is loaded. The real folder is put back at once, because the
  // rest of the program reads its assets from there.
  engine::Assets::SetFolder(folder.Path());
  SceneObject* figure = engine::Template::Get("Hum")->Make();
  engine::Assets::SetFolder(assets);

  driver.Wait(2.5f);
  EXPECT_EQ(sounds->played, 3);  // at once, then each second
  figure->SetActive(false);
  driver.Wait(0.2f);
  figure->SetActive(true);  // only the new repeat goes on
  // The new repeat sounds at 0 and 1 seconds, which makes 3 + 2 = 5. The old one would have been
  // due in this time too and would raise the count.
  driver.Wait(1.5f);
  EXPECT_EQ(sounds->played, 5);
  figure->SetActive(false);
  driver.Wait(2);
  EXPECT_EQ(sounds->played, 5);
}

TEST_F(FigureTest, HidesWhileTheHeadIsInItAndWhenItIsTapped) {
  const TempFolder folder;
  std::filesystem::create_directories(folder / "templates");
  engine::WriteFile(folder / "templates/Figure.xml", R"(<Template>
      <Object name="Figure" position="0 1.6 0.6">
        <SphereCollider radius="0.1"/>
        <HideWhenNearBehaviour objectsToHide="Body" centrePoint="Centre"/>
        <HideOnTapBehaviour/>
        <Object name="Body"/>
        <Object name="Centre"/>
      </Object></Template>)");
  const std::filesystem::path assets = engine::Assets::Folder();
  engine::Assets::SetFolder(folder.Path());
  SceneObject* figure = engine::Template::Get("Figure")->Make();
  engine::Assets::SetFolder(assets);

  // At 0.4 the head is about 0.2 m from the figure's centre and the body hides. Back at 0 the
  // distance is 0.6 m and it shows again.
  program.Play("expect Figure/Body\nstand at 0 0 0.4\nexpect no Figure/Body");
  // While the body is hidden the collider is off as well, so an unseen figure can't be pointed at.
  EXPECT_FALSE(figure->Get<engine::Collider>()->IsEnabled());
  // The tap removes the figure as a whole, not just its body.
  program.Play("stand at 0 0 0\nexpect Figure/Body\npoint at Figure\npress trigger\nexpect no Figure");
}

}  // namespace
}  // namespace brindlow
