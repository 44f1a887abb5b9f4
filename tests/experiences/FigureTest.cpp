#include <gtest/gtest.h>

#include "../support/TempFolder.h"
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Template.h"
#include "experiences/snapshots/figure/AvatarEyeBeamBehaviour.h"
#include "experiences/snapshots/figure/FixedScaleBehaviour.h"

namespace brindlow {
namespace {

using engine::SceneObject;
using engine::Vec3;
using FigureTest = WholeProgramTest;

TEST_F(FigureTest, KeepsItsSizeAndAimsItsBeamsWhenTheModelIsScaled) {
  engine::World& world = engine::World::Get();
  SceneObject* container = world.Create("Container");
  SceneObject* figure = world.Create("Figure", container);
  SceneObject* eyes = world.Create("Eyes", figure);
  figure->SetLocalPosition({0, 0, -1});
  auto* beam = world.Create("Beam", eyes)->Add<engine::ParticleSystem>();
  beam->Owner().SetLocalPosition({-0.1f, 0, 0});
  figure->Add<FixedScaleBehaviour>();
  eyes->Add<AvatarEyeBeamBehaviour>();
  driver.Wait(0.5f);

  container->SetLocalScale(Vec3(4));
  driver.Wait(0.5f);
  EXPECT_FLOAT_EQ(figure->WorldScale().x, 1);
  EXPECT_NEAR(beam->GetSettings().lifetime, 48, 1e-3);  // 4 m away, and 0.8 m beyond
  EXPECT_NEAR(beam->Owner().LocalAngles().y, 1.19, 0.01);
  EXPECT_TRUE(beam->IsPlaying());
  container->SetLocalScale(Vec3(0));
  driver.Wait(0.5f);
  EXPECT_FLOAT_EQ(figure->LocalScale().x, 0.25f);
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

  program.Play("expect Figure/Body\nstand at 0 0 0.4\nexpect no Figure/Body");
  EXPECT_FALSE(figure->Get<engine::Collider>()->IsEnabled());
  program.Play("stand at 0 0 0\nexpect Figure/Body\npoint at Figure\npress trigger\nexpect no Figure");
}

}  // namespace
}  // namespace brindlow
