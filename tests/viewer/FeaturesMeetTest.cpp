// Features that take the trigger, the materials or the scene, used over and after each other.
#include "../support/ViewerButtons.h"
#include "../support/Wayfinder.h"
#include "../support/WholeProgramTest.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "viewer/VRStart.h"

namespace brindlow {
namespace {

constexpr Wayfinder::Destination kLayout{"Models", "Production hall", "Second assembly line"};
constexpr Wayfinder::Destination kGuide{"Guides", "Opening the gear unit"};

// With the gear drive open. At the end of each test the user can leave, and the buttons work for the viewer again.
class FeaturesMeetTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    buttons_.emplace(program);
  }
  void TearDown() override {
    if (!HasFailure()) {
      wayfinder.GoHome();
      buttons_->ExpectBack();
    }
    WholeProgramTest::TearDown();
  }

  void Open(const Wayfinder::Destination& destination) {
    wayfinder.Open(destination);
    program.Play("rest left\nrest right");
  }
  void ClickCell(const std::string& row, const std::string& cell) {
    engine::SceneObject* found = driver.Require(row + "/Slot").Parent()->FindChild("Cells/" + cell);
    if (!ControlPresser(driver).Press(ControlPresser::Control(found))) driver.Fail(cell + " is out of reach");
    wayfinder.WaitUntilLoaded();
  }
  const engine::Renderable& Mesh(const char* path) { return *driver.Require(path).Get<engine::Renderable>(); }
  void ExpectCut(const char* path, bool isCut) {
    driver.WaitFor(fmt::format("{} to be {}", path, isCut ? "cut" : "whole"),
                   [&] { return (Mesh(path).SharedMaterial()->GetInt("_PerformSectioning") == 1) == isCut; });
  }

  Wayfinder wayfinder{driver};

 private:
  std::optional<ViewerButtons> buttons_;
};

TEST_F(FeaturesMeetTest, ACutModelIsMeasured) {
  ClickCell("ViewsRow", "Section");
  wayfinder.Click("SectioningPanel > Plane");
  ExpectCut("Housing/MESH_Body", true);
  ClickCell("MeasureRow", "Floor");
  program.Play(R"(include close-menu
stand at 0 0 -0.2
look at 0 0.4 1.4
move hand to 0 0.4 0.85 left
point at Motor
wait 0.5
press trigger
expect text FloorRuler *mm
remember FloorRuler
picture measured-in-the-cut
rest left)");
  ExpectCut("Housing/MESH_Body", true);
  for (const auto* piece : driver.Require("FloorRuler").GetAllBelow<engine::Renderable>())
    EXPECT_EQ(piece->SharedMaterial()->GetInt("_PerformSectioning"), 0) << piece->Owner().Name();

  // Ending the cut leaves the ruler where it is, and the trigger with the measuring tool.
  wayfinder.Click("SectioningPanel > Close");
  ExpectCut("Housing/MESH_Body", false);
  program.Play(R"(expect moved FloorRuler by 0 0 0
rest right
point at Cover/MESH_Hood
wait 0.5
press trigger
expect count FloorRuler 2)");
}

TEST_F(FeaturesMeetTest, AHiddenPartTakesPaintAndStaysHidden) {
  ClickCell("Miscellaneous", "MaterialSwap");
  program.Play("include close-menu");
  for (const char* control : {"Collections > Pre-Set Materials", "Gloss", "Gloss red", "And its siblings"})
    wayfinder.Click(control);
  const engine::Renderable& hood = Mesh("Cover/MESH_Hood");
  const std::string ownMaterial = hood.SharedMaterial()->Name();
  program.Play(R"(stand at 0 0 -0.2
look at 0 0.4 1.4
rest right
point at Cover/MESH_Hood
include click-left-stick 1
include paint-housing
expect material Housing/MESH_Body "Gloss red" 1)");
  EXPECT_FALSE(hood.IsEnabled());

  program.Play("press grip left\nexpect material Cover/MESH_Hood \"Gloss red\" 1");
  EXPECT_TRUE(hood.IsEnabled());

  // The paint comes off while the part is hidden, too.
  program.Play("point at Cover/MESH_Hood\ninclude click-left-stick 1");
  wayfinder.Click("UndoPaint");
  EXPECT_FALSE(hood.IsEnabled());
  program.Play("press grip left");
  driver.ExpectMaterial("Cover/MESH_Hood", ownMaterial, 1);
  EXPECT_TRUE(hood.IsEnabled());
}

TEST_F(FeaturesMeetTest, AGuideFollowsALayoutAndALayoutAGuide) {
  const auto moveTheTrolleyAndUndo = [&] {
    wayfinder.Click("AddComponentPanel > Minimise");
    ClickCell("Manipulate", "Grab");
    program.Play(R"(include close-menu
expect position "<default>/Tool trolley" 1.4 0.49 2.6
look at "<default>/Tool trolley"
include hold-and-move "<default>/Tool trolley" -0.5 0 0.5
expect position "<default>/Tool trolley" 0.9 0.49 3.1 within 0.05
include undo 1
expect position "<default>/Tool trolley" 1.4 0.49 2.6)");
  };
  Open(kLayout);
  moveTheTrolleyAndUndo();

  Open(kGuide);
  program.Play(R"(include start-guide 1
expect no AddComponentPanel
click "StepPanel > Next"
look at 1.6 1 1.3
point at 2.2 0.8 1.2
wait 0.3
include carry trigger -1 0.1 -0.1
expect text ActionsText "1/1 ghosts.")");

  Open(kLayout);
  program.Play("expect no StepPanel\nexpect no TetherSphere");
  moveTheTrolleyAndUndo();
}

// Leaving in the middle -------------------------------------------------------------------------------

struct Middle {
  const char* name;
  std::optional<Wayfinder::Destination> place;  // none: the gear drive
  const char* script;                           // ends with the sign that it has begun
};

const Middle kMiddles[] = {
    {"Measuring", {}, R"(include layout-cell MeasureRow PointToPoint
include close-menu
point at Cover/MESH_Hood
hold trigger
point at Motor
expect PointToPointRuler)"},
    {"Cutting", {}, R"(include layout-cell NavigationRow ManipulationBox
wait for BoxVisuals
include close-menu
stand at 0.5 0 -0.5
look at 0 0.4 1.2
point at CutFront
hold trigger
remember SectionBox
move hand by 0 0 0.3
expect moved SectionBox)"},
    {"Painting", {}, R"(include layout-cell Miscellaneous MaterialSwap
expect "Select a Material Collection")"},
    {"Carrying", kLayout, R"(click "AddComponentPanel > Minimise"
include layout-cell Manipulate Grab
include close-menu
point at "<default>/Tool trolley"
hold grip
move hand by -1 0.5 0.8
expect no "<default>/Tool trolley"  # it is in the hand)"},
    {"Aligning", kLayout, R"(click "AddComponentPanel > Minimise"
click Align/Slot/Exclusive
include layout-cell Align Faces
expect material "Loaded pallet" AlignmentSurface 6)"},
    {"Drawing", kLayout, R"(click "AddComponentPanel > Minimise"
include layout-cell Manipulate DrawingMode
include close-menu
click "ToolPanel > Pen"
expect ToolSlot/Pen)"},
    {"RecordingAPath", kLayout, R"(include open-paths
click "Record new path"
click "Start now"
expect Complete)"},
    {"MotionAnalysis", kLayout, R"(include open-paths
click MotionAnalysis
include pick-component "Tool trolley"
expect count TargetRow 1)"},
    {"UsingAGuidesTool", kGuide, R"(include start-guide 1
click "StepPanel > Next"
include skip-step
switch on SelectMode
expect text ActionsText "0/1 selections.")"},
    {"Authoring", kGuide, "include start-authoring"},
};

class LeavingTest : public FeaturesMeetTest, public testing::WithParamInterface<Middle> {};

TEST_P(LeavingTest, ByTheMenu) {
  if (GetParam().place) Open(*GetParam().place);
  program.Play(GetParam().script);
}

// As when a session ends, or the surroundings fail to load: no tool is put away first, and no button released.
TEST_P(LeavingTest, WithoutWarning) {
  if (GetParam().place) Open(*GetParam().place);
  program.Play(GetParam().script);
  VRStart::Instance->ExitViewer();
  driver.WaitUntilShown("Work on your own", 60);
}

void PrintTo(const Middle& middle, std::ostream* out) {
  *out << middle.name;
}

INSTANTIATE_TEST_SUITE_P(InTheMiddleOf, LeavingTest, testing::ValuesIn(kMiddles), testing::PrintToStringParamName());

}  // namespace
}  // namespace brindlow
