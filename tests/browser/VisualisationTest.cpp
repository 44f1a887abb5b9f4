/*
 * Runs the program against a local platform process with sample data and operates it through the
 * engine's driver, as a user would. The fixture signs in and loads the scene; the test then
 * chooses a model and checks its outline and tooltip.
 */
#include <gtest/gtest.h>

#include "../support/PlatformProcess.h"
#include "../support/StartProgram.h"
#include "../support/TempFolder.h"
#include "engine/driver/Driver.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/ui/UiText.h"
#include "input/pointer/GazeRayTooltip.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "model/tree/AssemblyManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/WebClientManager.h"

namespace brindlow {
namespace {

// A person who has signed in, and the scene that single-user work begins with.
class VisualisationTest : public testing::Test {
 protected:
  VisualisationTest() {
    setenv("BRINDLOW_XR_DATA", (folder_ / "data").c_str(), 1);
    // With PICTURES set, the pictures go to that folder and can be looked at after the run;
    // otherwise they land in the temporary folder.
    const char* pictures = std::getenv("PICTURES");
    application_ =
        StartProgram({.pictures = pictures ? pictures : folder_.Path(), .size = {960, 540}, .fixedStep = 1.0 / 60});
    Managers::Add<FileCacheManager>(std::make_shared<FileCacheManager>(folder_ / "common"));
    WebClientManager::Create(server_.Address());
    // Both calls wait for their result, and an empty text means success. Signing in has to be
    // finished before the scene loads, because the scene starts out from a signed-in user.
    EXPECT_EQ(WebClientManager::Instance()->CheckValidOstrelAsync().Result(), "");
    EXPECT_EQ(WebClientManager::Instance()->SignInAsync("demo@example.com", "brindlow").Result(), "");
    engine::World::Get().KeepAcrossLoads(engine::Template::Get("PanelInterface")->Make());
    const engine::SceneLoad load = engine::Scenes::Load("Visualisation");
    while (!load.IsDone()) application_->RunFrame();
    EXPECT_FALSE(load.HasFailed());
  }
  ~VisualisationTest() override {
    // The application goes first, while the cache manager it may use is still registered. The
    // manager must be taken out by hand, since Managers isn't part of the fixture.
    application_.reset();
    Managers::Remove(Managers::Get<FileCacheManager>());
  }

  TempFolder folder_;
  PlatformProcess server_ = PlatformProcess::WithSamples();
  std::unique_ptr<engine::Application> application_;
};

TEST_F(VisualisationTest, ShowsTheModelThatIsChosenAndOutlinesAndNamesWhatIsPointedAt) {
  engine::Driver& driver = application_->GetDriver();
  driver.WaitUntilShown("Gear drive GU 250", 30);
  driver.LookAt("Gear drive GU 250");
  driver.TakePicture("list");
  driver.Click("Gear drive GU 250");
  driver.WaitFor(
      "the model", [] { return ApplicationManager::Instance().IsEverythingLoaded(); }, 60);
  engine::SceneObject* root = AssemblyManager::Instance().Root();
  ASSERT_TRUE(root);
  driver.LookAt(root->Position());
  driver.TakePicture("model");
  auto* cover = root->FindChild("Gear drive/Gear unit/Cover")->GetBelow<engine::MeshRenderer>();
  driver.PointAt("Cover");
  driver.RunFrames(5);
  // Pointing adds two extra render passes to the part, and pointing away, at an empty spot, must
  // take both off again.
  EXPECT_EQ(cover->ExtraPasses().size(), 2u);
  const auto* tooltip = ApplicationManager::Instance().PointerTooltip()->CloseTooltip();
  EXPECT_EQ(tooltip->Owner().GetBelow<engine::UiText>(engine::Reach::InactiveToo)->Text(), "Cover");
  driver.TakePicture("outlined");
  driver.PointAt(engine::Vec3(0, 20, 5));
  driver.RunFrames(5);
  EXPECT_TRUE(cover->ExtraPasses().empty());
}

}  // namespace
}  // namespace brindlow
