// The box and the axes gizmo under the controller of the whole program.
#include "../support/WholeProgramTest.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/axes/AxesController.h"
#include "ManipulationScene.h"

namespace {

// Notes each notification as a short text, so that a test can compare the whole sequence at once.
struct BoxListener : engine::Object, IManipulationActionListener {
  void SetActionHandler(IManipulationActionHandler*) override {}
  void ClearManipulationBox() override { calls.push_back("clear"); }
  void EncapsulateModels(int index, bool) override { calls.push_back(fmt::format("box {}", index)); }
  void PositionSectioningPlane(int index, Vec3) override { calls.push_back(fmt::format("plane {}", index)); }
  void UpdateManipulationBoxTransform(const std::vector<Vec3>& pose) override {
    // Moving a box can report a pose many times over. Equal entries in a row are kept once, which
    // makes the sequence independent of the number of frames.
    if (const auto call = fmt::format("pose {}", pose.size()); calls.back() != call) calls.push_back(call);
  }
  std::vector<std::string> calls;
};

class PointerTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.OpenModel("Gear drive GU 250");
    // Moves the user away along x; the crate and the gizmo's target are placed near x = 20 as
    // well.
    program.Play("press trigger left\nwait until gone NavigationRow\nstand at 20 0 0");
  }
  SceneObject& MakeCrate() {
    SceneObject& crate = MakeModel("Crate");
    SceneObject& mesh = *crate.FindChild("Frame/Mesh");
    mesh.SetLocalPosition(Vec3(0));
    mesh.Add<engine::BoxCollider>();
    return crate;
  }
};

// The hand moves by -0.5 in x and 0.2 in y, but the MoveLeft handle passes on only x: 21.5 becomes
// 21 and the height stays 1.
TEST_F(PointerTest, APickedComponentIsMovedSharedAndUndone) {
  engine::Template::Get("LayoutRoot")->Make(nullptr);
  BaseComponentManager::Instance->Add(MakeCrate(), File(1), Record(4, "0,0,0"), 4, false);
  FindComponent(4)->Owner().SetName("Crate");
  FindComponent(4)->SetLocalPose({{21.5f, 1, 5}});
  UndoManager::Instance().Activate();
  BoxListener listener;
  ApplicationManager::Instance().SetManipulationActionListener(&listener);
  SessionState::Instance().Enter("Review");
  SessionState::Instance().SetPresenter(true);
  ManipulationManager::Instance->SetActiveState(true);
  ManipulationManager::Instance->ToggleManipulation(true);

  program.Play(R"(look at Crate
                  point at Crate/Frame/Mesh
                  wait for "Crate/<BoundingBox>"
                  press trigger
                  wait for BoxVisuals
                  point at MoveLeft
                  hold trigger
                  move hand by -0.5 0.2 0
                  release trigger
                  expect position Crate 21 1 5
                  point at CutFront
                  press trigger)");
  // A single Undo must bring the crate back although a cut was made after the move, and it closes
  // the box too.
  UndoManager::Instance().Undo();
  program.Play("expect position Crate 21.5 1 5\nexpect no BoxVisuals");
  // The 4 is the index under which the crate was added, and the last "clear" belongs to the undo.
  EXPECT_THAT(listener.calls, testing::ElementsAre("clear", "box 4", "pose 5", "pose 2", "plane 2", "clear"));
}

TEST_F(PointerTest, ASplitComponentsPartIsBoxedAndMovedByItself) {
  engine::Template::Get("LayoutRoot")->Make(nullptr);
  SceneObject& crate = MakeCrate();
  SceneObject& frame = *crate.FindChild("Frame");
  // The lid hangs under Frame, inside the component, so moving it alone must leave the crate's own
  // position untouched.
  SceneObject* lid = engine::World::Get().Create("Lid", &frame);
  lid->SetLayer(engine::kCadModelLayer);
  lid->SetLocalPosition({0, 1.6f, 0});
  lid->Add<engine::MeshRenderer>()->SetMesh(engine::shapes::SharedBox());
  lid->Add<engine::BoxCollider>();
  BaseComponentManager::Instance->Add(crate, File(1), Record(4, "0,0,0"), 4, false);
  FindComponent(4)->Owner().SetName("Crate");
  FindComponent(4)->SetLocalPose({{21.5f, 1, 5}});
  UndoManager::Instance().Activate();
  // With this on, pointing at the lid picks the lid and not the whole crate.
  LayoutState::Instance().CanSplitComponents = true;
  ManipulationManager::Instance->ToggleManipulation(true);
  program.Play(R"(look at Crate
                  point at Lid
                  wait 0.5
                  press trigger
                  wait for BoxVisuals
                  remember Lid
                  point at MoveLeft
                  hold trigger
                  move hand by -0.5 0.2 0
                  release trigger
                  expect moved Lid by -0.5 0 0
                  expect position Crate 21.5 1 5)");
  ManipulationManager::Instance->ToggleManipulation(false);
  program.Play("expect moved Lid by -0.5 0 0");
  // Putting the tool away must keep the lid where it was moved to and leave it under its old
  // parent.
  EXPECT_EQ(lid->Parent(), &frame);
  // The move can still be undone after the tool has been switched off.
  UndoManager::Instance().Undo();
  program.Play("expect moved Lid by 0 0 0");
  // The setting lives in a shared instance, so it is put back at the end.
  LayoutState::Instance().CanSplitComponents = false;
}

// Room transition hides the drive at this distance.
TEST_F(PointerTest, AFarModelIsDrawnWhileItIsCarriedAndHiddenAgainAfterwards) {
  const auto* housing = engine::World::Get().FindObject("Housing")->GetBelow<engine::Renderable>();
  ManipulationManager::Instance->ToggleManipulationVisibility(true, false);
  program.Play("stand at 0 0 -30\nwait for BoxVisuals");
  // The first round carries the model for a second, the second lets go as soon as it is drawn. The
  // wait at the top of the second round also checks that the first release hid the drive again.
  for (const char* carry : {"hold trigger\nwait 1", "hold trigger"}) {
    driver.WaitFor("the drive to be hidden", [&] { return !housing->IsEnabled(); });
    program.Play(fmt::format("point at 0.25 0.5 0.9\n{}", carry));
    driver.WaitFor("the drive to be drawn", [&] { return housing->IsEnabled(); });
    program.Play("release trigger");
  }
  // Covers the release of the last round, which no further round follows.
  driver.WaitFor("the drive to be hidden", [&] { return !housing->IsEnabled(); });
}

TEST_F(PointerTest, TheAxesGizmoMovesAndTurnsItsTargetInTheWorldsAxes) {
  SceneObject* target = engine::World::Get().Create("Target");
  // The target is turned by 90 degrees, so its own axes differ from the world's and a gizmo that
  // used the wrong ones would move it elsewhere.
  target->SetPose({20, 1.3f, 1.5f}, engine::FromAngles({0, 90, 0}));
  engine::Template::Get("AxesGizmo")->Make(nullptr)->Get<AxesController>()->ShowOnTransform(*target, false);
  // The handle lies 0.27 along the world's x. Of the first drag only x counts, so 20 becomes 20.2,
  // and moving the hand back after the release changes nothing. The second grip is 0.106 left of
  // and below the new centre; 0.212 to the right ends as far right of it, which is a quarter turn
  // about z.
  program.Play(R"(point at 20.27 1.3 1.5
                  hold trigger
                  move hand by 0.2 0.1 0
                  release trigger
                  move hand by -0.2 -0.1 0
                  expect position Target 20.2 1.3 1.5
                  point at 20.094 1.194 1.5
                  hold trigger
                  move hand by 0.212 0 0
                  release trigger)");
  // Forward pointed along x after the initial turn, and the quarter turn brings it up, within 8
  // degrees.
  EXPECT_NEAR(engine::AngleBetween(target->Forward(), engine::kUp), 0, 8);
}

}  // namespace
