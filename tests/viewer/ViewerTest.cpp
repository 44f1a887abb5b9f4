/*
 * Runs the whole program and checks how the viewer loads, places, drops, turns and scales models.
 * The fixture goes by script to the viewer and fetches the list of models; a test then loads files
 * of that list or one it makes up, mixing scripted input with direct reads of the stage. A load
 * runs over many frames, so a test has to wait for its end before it measures the model. Some
 * tests break a load, a placing or a turn off halfway and check that nothing of it lingers.
 */
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scenes.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "model/MeshVisibility.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/AssemblyManager.h"
#include "shell/Managers.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "viewer/CADModelViewModel.h"
#include "viewer/ModelStage.h"
#include "viewer/VRStart.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {
namespace {

using engine::Vec3;
using ViewType = VRStart::ViewType;

// In the viewer, with the model browser open.
class ViewerTest : public WholeProgramTest {
 protected:
  // The base class has to set up first, because the script needs the running program. The models
  // are requested after the script has reached the viewer.
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.Play("click \"Work on your own\"\nwait for Viewer 30\nwait until idle");
    Managers::Get<FileCacheManager>()->DownloadModels(false);
    models_ = Managers::Get<FileCacheManager>()->RequestModels().value();
  }

  // The name must match an entry exactly, since the result of the search is dereferenced as it is.
  // The file is shared with the list, so what a test writes to it is still there at the next call
  // in that test.
  std::shared_ptr<CADFile> Model(std::string_view name) const {
    return *std::ranges::find(models_, name, [](const auto& file) -> std::string_view { return file->Name; });
  }
  // A load that fails ends this wait too, because it asks whether loading goes on and not how it
  // went. The panorama test relies on that.
  void WaitForLoad() {
    driver.WaitFor(
        "the end of the load", [] { return !Viewer().IsLoading(); }, 60);
  }
  // Returns with the model loaded but not yet placed, so that a test can act while it still
  // floats; OpenAndPlace goes on to place it.
  void Open(std::shared_ptr<CADFile> file) {
    Viewer().LoadModel(std::move(file), nullptr);
    WaitForLoad();
  }
  void OpenAndPlace(std::string_view name) {
    Open(Model(name));
    program.Play("include place-model");
  }

  static VRStart& Viewer() { return *VRStart::Instance; }
  static ModelStage& Stage() { return *engine::World::Get().Find<ModelStage>(); }
  static engine::SceneObject& Holder() { return Stage().ModelView().Owner(); }
  // Measured anew at each call from what the container holds, so a value from before a gesture has
  // to be kept in a variable.
  static engine::Bounds ModelBox() { return VantorHelpers::GetCADModelAABB(&Stage().ModelContainer()); }
  static Vec3 Eye() { return engine::Camera::Main()->Owner().Position(); }
  static GestureManager& Gestures() { return *GestureManager::Instance; }

 private:
  CADFiles models_;
};

TEST_F(ViewerTest, ASecondLoadAtAnyMomentOfTheFirstEndsWithTheSecondModel) {
  // The pause before the second load grows by one frame at first and then faster: 0, 1, 2 and so
  // on to 8, then 10, 12, 14, 16, 19. Early moments are tried closely and a long load still ends
  // the loop in reasonable time.
  for (int frames = 0, interrupted = 0;; frames += 1 + frames / 8) {
    Viewer().LoadModel(Model("Production hall"), nullptr);
    driver.RunFrames(frames);
    // The first load got through uninterrupted, so longer pauses would test nothing new. The count
    // makes sure that the loop did break into a running load several times before that.
    if (!Viewer().IsLoading()) {
      EXPECT_GT(interrupted, 3);
      break;
    }
    ++interrupted;
    Open(Model("Workbench"));
    driver.WaitUntilIdle();
    SCOPED_TRACE(frames);
    ASSERT_EQ(Viewer().View(), ViewType::Visualization);
    ASSERT_EQ(AssemblyManager::Instance().CadFile()->Name, "Workbench");
    // One child and one assembly mean that the broken-off hall has left nothing beside the
    // workbench.
    ASSERT_EQ(Stage().ModelContainer().ChildCount(), 1);
    ASSERT_EQ(AssemblyDictionary::Instance->Assemblies().size(), 1u);
    ASSERT_TRUE(Gestures().IsActive());
    ASSERT_FALSE(driver.IsShown("Dialogs/Error") || driver.IsShown("Dialogs/Progress"));
  }
}

TEST_F(ViewerTest, LeavingDuringALoadGivesTheControllersBack) {
  OpenAndPlace("Workbench");
  // Makes sure that the placed model has claimed the other controller, or the check after leaving
  // would prove nothing.
  EXPECT_EQ(ControllerOverlayManager::OtherController()->ActiveOverlay(), "HideShow");
  // The delay keeps the second load unfinished while Home is called.
  program.Platform().SetSwitch("delay", "500");
  driver.SetLockstep(false);
  Viewer().LoadModel(Model("Production hall"), nullptr);
  // Asked without running a frame in between: LoadModel itself must switch the gestures off, and
  // leaving must switch them on again.
  EXPECT_FALSE(Gestures().IsActive());
  ApplicationManager::Instance().Home();
  driver.WaitUntilShown("Work on your own", 60);
  driver.WaitUntilIdle();
  EXPECT_TRUE(Gestures().IsActive());
  EXPECT_FALSE(driver.IsShown("Dialogs/Error") || driver.IsShown("Dialogs/Progress"));
  EXPECT_EQ(ControllerOverlayManager::OtherController()->ActiveOverlay(), "");
  // A handler left behind here would still answer presses after the viewer is gone.
  EXPECT_EQ(Gestures().SecondaryControllerGestureHandler()->TouchUpPressed.Count(), 0);
  EXPECT_EQ(ApplicationManager::Instance().OperationMode(), OperationMode::Configuration);
}

TEST_F(ViewerTest, APanoramaWhoseNameLeadsOutOfTheCacheIsAFailedLoad) {
  const auto file = std::make_shared<CADFile>();
  // As a folder name this means the parent folder, so joined to the path of the cache it would
  // lead out of it. The load has to end in the error view instead.
  file->Name = "..";
  file->Experiences.emplace_back(std::make_shared<Experience>("Tour"))->Type = "PanoramicImages";
  // Has to come before Open, since the error is logged while Open waits.
  driver.GetLog().ExpectError("is no file name");
  Open(file);
  EXPECT_EQ(Viewer().View(), ViewType::ErrorView);
  EXPECT_FALSE(ApplicationManager::Instance().IsInPanoramic());
  program.Play("expect text Dialogs/Error \"Model Load\"\nclick \"Dialogs/Error > Close\"");
  EXPECT_EQ(Viewer().View(), ViewType::SelectModel);
}

// The name is taken by value so that it lives in the coroutine. A reference to the caller's
// temporary string would dangle once the routine is suspended.
engine::Routine OpenScene(ModelStage* stage, std::string name) {
  co_await stage->OpenExperienceScene(name);
}

TEST_F(ViewerTest, AnExperienceSceneGoesWithItsModelEvenWhileItIsBeingRead) {
  // The first pass stops the routine when the scene can already be found, the second directly
  // after starting it, with no wait between.
  for (const bool waits : {true, false}) {
    engine::RoutineHandle opening = engine::StartRoutine(OpenScene(&Stage(), "Gallery"));
    if (waits) driver.WaitFor("the scene", [] { return engine::Scenes::Find("Gallery") != nullptr; });
    opening.Stop();
    // The routine that opened the scene no longer runs, so it is up to this load to remove the
    // scene.
    Open(Model("Workbench"));
    driver.WaitUntilIdle();
    EXPECT_FALSE(engine::Scenes::Find("Gallery")) << waits;
  }
}

TEST_F(ViewerTest, AModelFloatsAtItsOwnSizeAndDropsOntoTheFloorHoweverItIsTurned) {
  const auto tilted = Model("Conveyor");
  // Gives one of the three files a turned axis, so that the size, the rotation and the drop are
  // also checked for a model that does not stand upright by itself.
  tilted->RendererRecommendations.push_back({std::string(CADFile::PROPERTY_ROTATION), "270,0,0"});
  for (const auto& file : {tilted, Model("Robot cell"), Model("Bearing bracket")}) {
    SCOPED_TRACE(file->Name);
    Open(file);
    driver.RunFrames(2);
    const Vec3 size = ModelBox().Size();
    // The distance is the longest side of the box, but at least 1: a box of 3 by 2 by 5 floats 5
    // away, one of 0.2 by 0.1 by 0.1 floats 1 away.
    EXPECT_NEAR(glm::distance(Holder().Position(), Eye()), std::max({1.0f, size.x, size.y, size.z}), 0.02f);
    EXPECT_LT(engine::AngleBetween(AssemblyManager::Instance().Root()->Rotation(), file->AxisRotation()), 0.1f);
    for (const std::string onPanel : {"Miscellaneous/Slot", "PMIPanel > Bearing bracket"}) {  // a cell, a title bar
      // Not each model brings both panels. On those that show, the press belongs to the panel, so
      // the bounding box must stay and the model must go on floating.
      if (!driver.IsShown(onPanel)) continue;
      program.Play("point at \"" + onPanel + "\"\npress trigger");
      EXPECT_TRUE(driver.IsShown("BoundingBox")) << "the press was that of " << onPanel;
    }
    // The thumbstick drops the model, and the wait gives the fall time to end with the underside
    // at height 0.
    program.Play("press thumbstick\nwait 4");
    EXPECT_NEAR(ModelBox().min.y, 0, 0.001f);
  }
}

TEST_F(ViewerTest, AModelIsLeftWhereItFloatsUnlessTheFloorHidesIt) {
  for (const bool isHidden : {false, true}) {
    Open(Model("Tank corner, laser scan"));
    program.Play(isHidden ? "look at 0 0 2" : "look at 0 3 9");
    // Checks the set-up: the first gaze leaves the model in sight, the second puts its whole box
    // below the floor.
    EXPECT_EQ(ModelBox().max.y < 0, isHidden);
    // Read before the press, because the press may move the model. A hidden one is expected to
    // come up to 0, the other to keep its height.
    const float bottom = isHidden ? 0 : ModelBox().min.y;
    program.Play("press trigger\nwait 4");
    EXPECT_FALSE(driver.IsShown("BoundingBox"));
    EXPECT_NEAR(ModelBox().min.y, bottom, 0.001f);
  }
}

TEST_F(ViewerTest, ANewModelLiesWithinTheWallsOfTheRoom) {
  for (const char* name : {"Workbench", "Tank corner, laser scan", "Production hall"}) {  // the room never shrinks
    OpenAndPlace(name);
    // The wall is looked up after each load, since the room may have grown for the model.
    EXPECT_LT(ModelBox().max.z, engine::World::Get().FindObject("North")->Position().z) << name;
  }
}

// A session starts room transition before the presenter places the model, while it stands around everybody.
TEST_F(ViewerTest, AHallIsDrawnWholeUntilTheUserEntersItAlsoInASession) {
  // The lambda captures nothing and takes the file by value, so the routine does not depend on the
  // closure once it is suspended.
  const auto load = [](std::shared_ptr<CADFile> file) -> engine::Routine {
    co_await Stage().Load(std::move(file));
    Stage().Arrange();
    co_await Stage().Reveal();
    co_await Stage().StartRoomTransition();
  };
  // Lets the program settle first, then looks for the one reason of hiding that concerns the room;
  // meshes hidden for another reason do not count.
  const auto isWhole = [this] {
    program.Play("wait until idle\nwait 0.5");
    return std::ranges::none_of(Stage().ModelContainer().GetAllBelow<engine::MeshRenderer>(), [](const auto* mesh) {
      return MeshVisibility::IsHidden(mesh->Owner(), MeshVisibility::Room);
    });
  };
  const engine::RoutineHandle loading = engine::StartRoutine(load(Model("Production hall")));
  driver.WaitFor(
      "the hall", [&] { return !loading.IsRunning(); }, 60);
  EXPECT_TRUE(isWhole());
  Stage().ModelView().ShowModel();
  program.Play("wait 1\npress thumbstick\nwait 3");
  EXPECT_TRUE(isWhole());
  // The holder's position lies within the hall, so standing there counts as entering it.
  driver.StandAt(Holder().Position());
  EXPECT_FALSE(isWhole());
}

TEST_F(ViewerTest, GoingBackToTheBrowserEndsPlacingAndDropping) {
  // The short wait leaves while the model is still being placed, the thumbstick while it is
  // dropping.
  for (const char* meanwhile : {"wait 0.1", "press thumbstick"}) {
    Open(Model("Workbench"));
    program.Play(meanwhile);
    ApplicationManager::Instance().ShowModelSelection();
    // Time for a leftover movement to show itself; the exact comparison below then catches even a
    // small shift.
    driver.Wait(1);
    EXPECT_EQ(Holder().Position(), Vec3(0)) << meanwhile;
    EXPECT_FALSE(driver.IsShown("BoundingBox"));
  }
}

TEST_F(ViewerTest, GesturesStopAtTheirLimits) {
  OpenAndPlace("Workbench");
  Gestures().StartZoomGesture(nullptr);
  program.Play("push 0 1\nwait 3");
  EXPECT_EQ(Holder().LocalScale().x, 1000);
  // The stick goes back to the centre at the end, or the push would carry over into the next
  // gesture. The lower limit holds for the diagonal of the box, not for the scale.
  program.Play("push 0 -1\nwait 5\npush 0 0");
  EXPECT_NEAR(glm::length(ModelBox().Size()), 0.02f, 1e-3f);

  Gestures().StartFollowGesture(nullptr);
  program.Play("point at 0 1.5 10\npush 0 -1\nhold thumbstick\nwait 6\nrelease thumbstick\npush 0 0");
  EXPECT_NEAR(glm::distance(Holder().Position(), GazeManager::Instance->PointerRay()->Origin()), 0.75f, 0.01f);

  Gestures().EndGesture();
  const float scale = Holder().LocalScale().x;
  Gestures().StartZoomGesture(&Viewer());
  program.Play("push 0 1\nwait 0.5");
  EXPECT_EQ(Holder().LocalScale().x, scale) << "a gesture that has an owner is not for the model";
}

TEST_F(ViewerTest, ViewsTurnAtAFixedRateAndTheScaleToggleIgnoresASecondPress) {
  OpenAndPlace("Workbench");
  CADModelViewModel& view = Stage().ModelView();
  // The model already shows its front, so there is nothing to turn and the answer is false.
  EXPECT_FALSE(view.SetView(ViewDirection::Front));
  EXPECT_TRUE(view.SetView(ViewDirection::Back));
  driver.RunFrames(15);
  // Half of the turn of 180 degrees after 15 frames, which is 6 degrees a frame. The tolerance of
  // 7 allows for about one frame more or less.
  EXPECT_NEAR(engine::AngleBetween(Holder().Rotation(), engine::kNoRotation), 90, 7);
  view.ResetOrientation();
  driver.Wait(1);
  EXPECT_EQ(Holder().Rotation(), engine::kNoRotation) << "the turn must not go on";

  float reported = 0;
  view.OnScaleChanged.Add(&view, [&](float scale) { reported = scale; });
  Holder().SetLocalScale(Vec3(3));
  // The first pass goes from 3 to 1, the second back from 1 to 3. The second press comes 0.5 into
  // the change; if it counted, the scale would not be at the expected value after 1.1.
  for (const float expected : {1, 3}) {
    view.ResetScale();
    driver.Wait(0.5f);
    view.ResetScale();
    driver.Wait(0.6f);
    EXPECT_EQ(Holder().LocalScale(), Vec3(expected));
    EXPECT_EQ(reported, expected);
  }
  // The handler writes to a local variable, so it must be gone before the test returns.
  view.OnScaleChanged.Clear();
  OpenAndPlace("Bearing bracket");
  // The new model stands at 1 and has no earlier scale to go back to; the 3 of the workbench must
  // not come back here.
  view.ResetScale();
  driver.Wait(1.1f);
  EXPECT_EQ(Holder().LocalScale(), Vec3(1)) << "the scale before was another model's";
}

class ViewerWithFewerCellsTest : public ViewerTest {
 protected:
  // GoogleTest runs the constructor before SetUp, so the preferences are in place before the
  // script opens the viewer.
  ViewerWithFewerCellsTest() {
    for (const char* name : {"IncludeViewMenu", "ShowManipulationBox"}) program.Platform().SetPreference(name, "false");
  }
};

TEST_F(ViewerWithFewerCellsTest, LeavesOutTheViewsAndTheManipulationBox) {
  OpenAndPlace("Workbench");
  // Finding the zoom cell shows that the row has unfolded, without which the two absences would
  // mean nothing.
  program.Play("point at NavigationRow/Slot\nexpect Cells/Zoom\nexpect no ManipulationBox\nexpect no ViewsRow");
}

}  // namespace
}  // namespace brindlow
