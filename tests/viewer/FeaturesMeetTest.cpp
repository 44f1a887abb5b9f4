// Features that take the trigger, the materials or the scene, used over and after each other.
#include <regex>

#include "../support/Dice.h"
#include "../support/SampleLayout.h"
#include "../support/ViewerButtons.h"
#include "../support/Wayfinder.h"
#include "../support/WholeProgramTest.h"
#include "engine/core/Log.h"
#include "engine/data/Zip.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "model/MeshVisibility.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "viewer/menu/MenuRowMiscellaneous.h"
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
    // Made only after the base has set up the program. ExpectBack is asked of the same object at
    // the end.
    buttons_.emplace(program);
  }
  void TearDown() override {
    // After a failure the way home may be blocked, and further errors would only bury the first
    // one. GoHome needs the running program, so it comes before the base's TearDown.
    if (!HasFailure()) {
      wayfinder.GoHome();
      buttons_->ExpectBack();
    }
    WholeProgramTest::TearDown();
  }

  void Open(const Wayfinder::Destination& destination) {
    wayfinder.Open(destination);
    // Puts both hands back to rest, so that no ray left over from the last destination touches
    // something in the new one.
    program.Play("rest left\nrest right");
  }
  // Finds the cell through the parent of the row's slot. Opening a cell may load something, so the
  // step ends only when that is done; a cell that can't be pressed fails the test by name.
  void ClickCell(const std::string& row, const std::string& cell) {
    engine::SceneObject* found = driver.Require(row + "/Slot").Parent()->FindChild("Cells/" + cell);
    if (!ControlPresser(driver).Press(ControlPresser::Control(found))) driver.Fail(cell + " is out of reach");
    wayfinder.WaitUntilLoaded();
  }
  const engine::Renderable& Mesh(const char* path) { return *driver.Require(path).Get<engine::Renderable>(); }
  // Waits for the state instead of checking it at once, as the material may change some frames
  // after the click. A mesh counts as cut while its material has _PerformSectioning at 1.
  void ExpectCut(const char* path, bool isCut) {
    driver.WaitFor(fmt::format("{} to be {}", path, isCut ? "cut" : "whole"),
                   [&] { return (Mesh(path).SharedMaterial()->GetInt("_PerformSectioning") == 1) == isCut; });
  }

  Wayfinder wayfinder{driver};

 private:
  std::optional<ViewerButtons> buttons_;
};

// The ruler is made while the cut is active. Its own pieces must not be cut, or parts of it would
// vanish with the model, and ending the cut must neither move it nor take the trigger from the
// measuring tool.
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
  // The reference stays good while the part is hidden, because hiding only disables the renderer.
  // The name is copied now, since the paint replaces the material.
  const engine::Renderable& hood = Mesh("Cover/MESH_Hood");
  const std::string ownMaterial = hood.SharedMaterial()->Name();
  // The stick hides the hood, then the housing is painted. With "And its siblings" chosen the
  // paint reaches the hood too, which must not bring it back into view.
  program.Play(R"(stand at 0 0 -0.2
look at 0 0.4 1.4
rest right
point at Cover/MESH_Hood
include click-left-stick 1
include paint-housing
expect material Housing/MESH_Body "Gloss red" 1)");
  EXPECT_FALSE(hood.IsEnabled());

  // The left grip shows the hidden part again, now with the paint it got in the meantime.
  program.Play("press grip left\nexpect material Cover/MESH_Hood \"Gloss red\" 1");
  EXPECT_TRUE(hood.IsEnabled());

  // The paint comes off while the part is hidden, too.
  program.Play("point at Cover/MESH_Hood\ninclude click-left-stick 1");
  // Undo has to put back the hood's own material without showing it, so the material is checked
  // only after the grip.
  wayfinder.Click("UndoPaint");
  EXPECT_FALSE(hood.IsEnabled());
  program.Play("press grip left");
  driver.ExpectMaterial("Cover/MESH_Hood", ownMaterial, 1);
  EXPECT_TRUE(hood.IsEnabled());
}

TEST_F(FeaturesMeetTest, AGuideFollowsALayoutAndALayoutAGuide) {
  // Moves the trolley by (-0.5, 0, 0.5), from (1.4, 0.49, 2.6) to (0.9, 0.49, 3.1). The hand's
  // carrying is allowed 0.05 of error, the undo is not. It runs before and after the guide, so a
  // hand or an undo list that the guide left in disorder would show in the second run.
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
  // The guide's panel and sphere must be gone before the layout's tools are tried again.
  program.Play("expect no StepPanel\nexpect no TetherSphere");
  moveTheTrolleyAndUndo();
}

// The tools -------------------------------------------------------------------------------------------

enum class Place { Model, Layout, Both, Guide };

// What tools are used on.
struct Thing {
  // The mesh is what the ray points at, whole is the name of the object it belongs to, and data is
  // a pattern for the text that the part information shows.
  const char *mesh, *whole, *data;
};
constexpr Thing kMotor{"MESH_Terminal box", "Motor", "*7.5 kW*"};  // of the gear drive
constexpr Thing kCover{"MESH_Hood", "Cover", "*GU250-000*"};
constexpr Thing kPallet{"Loaded pallet > MESH_Cartons", "Loaded pallet", "*no data*"};
constexpr Thing kTrolley{"Tool trolley > MESH_Body", "Tool trolley", "*no data*"};

struct Tool {
  const char* name;
  Place place;
  const char* on;      // with the menu open
  const char* begin;   // with the ray on {mesh}; ends with the sign that its use has begun; none where a click is all
  const char* finish;  // and with its result; none: it is not used in pairs
  // Components marks tools that work on whole components only. RandomPair doesn't put such a tool
  // on a part of the gear drive when it is the second of a pair.
  enum { Anything, Components } takes = Anything;
  // Lets PairTest accept that the meshes of the object the tool is used on move or disappear.
  bool moves = false;
};

// Each script holds its own checks, so a tool that does nothing fails where it is played. The
// placeholders {mesh}, {whole} and {data} are filled in for begin and finish only; the text in on
// is played as it stands. Leaving out finish makes it null, which keeps a tool out of the pairs,
// and a null begin keeps it out of LeavingTest. The tools of guides have a null on and must not be
// handed to SwitchOn.
const Tool kTools[] = {
    {"Measuring", Place::Both, "include layout-cell MeasureRow PointToPoint", R"(hold trigger
move hand by 0 0.03 0
expect PointToPointRuler)",
     R"(release trigger
expect text PointToPointRuler *mm)"},
    {"Painting", Place::Both, R"(include layout-cell Miscellaneous MaterialSwap
include close-menu
look at MaterialSwapPanel
click "Collections > Pre-Set Materials"
click Gloss
click "Gloss red")",
     R"(hold trigger
expect material "{mesh}" "Gloss red" 1)",
     "release trigger"},
    {"ReadingPartData", Place::Both, "include layout-cell Miscellaneous PartInfo", nullptr, R"(press trigger
expect text MetaDataPanel "{data}")"},
    {"Hiding", Place::Layout, "include layout-cell Miscellaneous HideShow", nullptr, R"(include click-left-stick 1
expect material "{mesh}" SeeThrough 1
include click-left-stick -1
expect material "{mesh}" SeeThrough 0)"},
    {"HidingOutsideLayouts", Place::Model, "", nullptr, R"(include click-left-stick 1
expect material "{mesh}" SeeThrough 1
include click-left-stick -1
expect material "{mesh}" SeeThrough 0)"},
    {"Cutting", Place::Model, R"(include layout-cell NavigationRow ManipulationBox
wait for BoxVisuals)",
     R"(stand at 0.5 0 -0.5
look at 0 0.4 1.2
point at CutFront
hold trigger
remember SectionBox
move hand by 0 0 0.3
expect moved SectionBox)"},  // not in pairs, because the box takes the ray
    {"Carrying", Place::Layout, "include layout-cell Manipulate Grab", R"(remember "{mesh}"
hold grip
move hand by -0.1 0.4 0.1
expect moved "{mesh}")",
     R"(release grip
expect moved "{mesh}")",
     Tool::Anything, true},
    {"MovingTheBox", Place::Layout, "include layout-cell Manipulate ManipulationBox", R"(press trigger
wait for BoxVisuals
remember "{mesh}"
point at MoveTop
hold trigger
move hand by 0 0.3 0
expect moved "{mesh}")",
     R"(release trigger
expect moved "{mesh}")",
     Tool::Anything, true},
    {"Deleting", Place::Layout, "include layout-cell Manipulate Delete", nullptr, R"(press trigger
expect no "<default>/{whole}")",
     Tool::Components, true},
    {"Locking", Place::Layout, "include layout-cell Manipulate Lock", nullptr, R"(press trigger
expect material "<default>/{whole}" LockedBox 1)",
     Tool::Components},
    {"Grouping", Place::Layout, "include layout-cell Arrange Grouping", nullptr, R"(press trigger
expect "<default>/{whole} > GroupIndicator")",
     Tool::Components},
    {"Copying", Place::Layout, "include layout-cell Arrange CopyPaste", nullptr, R"(press trigger
point at 3 0 -1
expect PasteBox
press grip
expect count "<default>/{whole}" 2
wait until gone LayoutProgress)",
     Tool::Components},
    {"Drawing", Place::Layout, R"(include layout-cell Manipulate DrawingMode
click "ToolPanel > Pen")",
     R"(point at 0 3 1
expect ToolSlot/Pen
hold trigger
move hand by 0 0.1 0.1
expect SealerGunLine*)",
     "release trigger"},
    {"DrawingWalls", Place::Layout, "include layout-cell Manage DrawWalls", R"(point at 3 0 -1
wait 0.5
hold trigger
point at 3 0 -0.5
expect DynamicWall)",
     R"(release trigger
expect DynamicWall)"},
    {"Snapping", Place::Layout, R"(switch on Align/Slot/Exclusive
include layout-cell Align SnapGrab)",
     R"(remember "{mesh}"
hold trigger
move hand by 0 0.3 0.1
expect moved "{mesh}")",
     R"(release trigger
expect moved "{mesh}")",
     Tool::Components, true},
    {"Aligning", Place::Layout, R"(switch on Align/Slot/Exclusive
include layout-cell Align Faces)",
     R"(expect material "<default>/{whole}" AlignmentSurface 6)", R"(press trigger
expect material "<default>/{whole}" AlignmentTarget 1)",
     Tool::Components},
    {"LiningUp", Place::Layout, R"(switch on Align/Slot/Exclusive
include layout-cell Align LineUp)",
     nullptr, R"(press trigger
expect "<default>/{whole}/<BoundingBox>")",
     Tool::Components},
    {"Swapping", Place::Layout, R"(include layout-cell Arrange SwapComponents
switch on "SwapPanel > SelectComponent")",
     nullptr, R"(press trigger
expect off "SwapPanel > SelectComponent"
expect text "SwapPanel > ComponentName" "{whole}")",
     Tool::Components},
    {"RecordingAPath", Place::Layout, R"(include open-last-panel "Path analysis")", R"(click "Record new path"
click "Start now"
expect Complete)"},
    {"MotionAnalysis", Place::Layout, R"(include open-last-panel "Path analysis")", R"(click MotionAnalysis
include pick-component "{whole}"
expect count TargetRow 1)"},
    {"UsingAGuidesTool", Place::Guide, nullptr, R"(include start-guide 1
click "StepPanel > Next"
include skip-step
switch on SelectMode
expect text ActionsText "0/1 selections.")"},
    {"Authoring", Place::Guide, nullptr, "include start-authoring"},
};

// Returns copies in the order of the table, so the choice made from a given seed holds only while
// the table is unchanged.
std::vector<Tool> ToolsWhere(const std::function<bool(const Tool&)>& fits) {
  std::vector<Tool> tools;
  std::ranges::copy_if(kTools, std::back_inserter(tools), fits);
  return tools;
}

// GoogleTest finds this by its argument type. PrintToStringParamName makes the test names from it,
// so the names in the table have to be unique and consist of letters, digits and underscores.
void PrintTo(const Tool& tool, std::ostream* out) {
  *out << tool.name;
}

class ToolTest : public FeaturesMeetTest {
 protected:
  // The script is a format string that is known only at run time. A literal brace in it has to be
  // doubled, while placeholders a script doesn't use do no harm.
  void Play(const char* script, const Thing& thing) {
    program.Play(fmt::format(fmt::runtime(script), fmt::arg("mesh", thing.mesh), fmt::arg("whole", thing.whole),
                             fmt::arg("data", thing.data)));
  }
  // Needs the menu open, as the scripts click its cells, and leaves it closed so that it doesn't
  // catch the ray.
  void SwitchOn(const Tool& tool) { program.Play(fmt::format("{}\ninclude close-menu", tool.on)); }
  void PointAt(const Thing& thing) { Play("point at \"{mesh}\"\nwait 0.5", thing); }
};

// Leaving in the middle -------------------------------------------------------------------------------

class LeavingTest : public ToolTest, public testing::WithParamInterface<Tool> {
 protected:
  void Begin() {
    // Tools for both places are tried on the gear drive, which is open from the start. Guides
    // begin by their own script without a ray on anything, so the thing chosen for them has no
    // effect.
    const Tool& tool = GetParam();
    const Thing& thing = tool.place == Place::Layout ? kTrolley : kMotor;
    if (tool.place == Place::Guide) Open(kGuide);
    if (tool.place == Place::Layout) {
      Open(kLayout);
      program.Play("click \"AddComponentPanel > Minimise\"");
    }
    if (tool.place != Place::Guide) {
      SwitchOn(tool);
      PointAt(thing);
    }
    Play(tool.begin, thing);
  }
};

TEST_P(LeavingTest, ByTheMenu) {
  // The tool is left in the middle of its use. TearDown then does the leaving and checks that the
  // buttons work for the viewer again.
  Begin();
}

// As when a session ends, or the surroundings fail to load: no tool is put away first, and no button released.
TEST_P(LeavingTest, WithoutWarning) {
  Begin();
  // Calls the viewer's exit directly, with the trigger or grip still held where the script ended
  // that way. TearDown checks the buttons here too.
  VRStart::Instance->ExitViewer();
  driver.WaitUntilShown("Work on your own", 60);
}

// A tool without begin acts in a single click, so there is no middle to leave it in.
INSTANTIATE_TEST_SUITE_P(InTheMiddleOf, LeavingTest,
                         testing::ValuesIn(ToolsWhere([](const Tool& tool) { return tool.begin != nullptr; })),
                         testing::PrintToStringParamName());

// In pairs --------------------------------------------------------------------------------------------

struct Pair {
  // Never Both or Guide: RandomPair and the fixed pairs use Model or Layout, and the tests tell
  // only these two apart.
  Place place;
  Tool first, second;
  bool isOnPart;      // of the gear drive, which is a scenery in the layout; else on a component
  bool wasFirstUsed;  // or only switched on
};

void PrintTo(const Pair& pair, std::ostream* out) {
  *out << fmt::format("{} on {} after {} was {}", pair.second.name, pair.isOnPart ? "a part" : "a component",
                      pair.first.name, pair.wasFirstUsed ? "used" : "switched on");
}

Pair RandomPair(unsigned seed) {
  // The seed is the only source of chance here, so a pair that fails can be made again from its
  // number.
  Dice dice(seed);
  const Place place = dice.OneIn(5) ? Place::Model : Place::Layout;
  std::vector<Tool> tools =
      ToolsWhere([&](const Tool& tool) { return tool.finish && (tool.place == place || tool.place == Place::Both); });
  // The first tool is swapped to the front and the second drawn from the rest, so a tool is never
  // paired with itself. With four tools, 1 + Below(3) picks one of the places 1 to 3.
  std::swap(tools[0], tools[dice.Below(tools.size())]);
  const Tool second = tools[1 + dice.Below(tools.size() - 1)];
  // Without a layout there are only parts to use a tool on. In a layout a part is chosen half of
  // the time, and only if the second tool takes anything. The braces evaluate from left to right,
  // which keeps the order of the draws fixed.
  return {place, tools[0], second, place == Place::Model || (second.takes == Tool::Anything && dice.OneIn(2)),
          dice.OneIn(2)};
}

// TOOL_PAIRS=100 tries that many random ones.
std::vector<Pair> Pairs() {
  std::vector<Pair> pairs;
  if (const char* count = std::getenv("TOOL_PAIRS")) {
    // The seeds count up from 0, so a larger number repeats the pairs of a smaller one and adds
    // new ones.
    for (unsigned seed = 0; seed < std::stoul(count); ++seed) pairs.push_back(RandomPair(seed));
    return pairs;
  }
  // The name has to be in the table, because the result of find is dereferenced as it is.
  const auto tool = [](std::string_view name) { return *std::ranges::find(kTools, name, &Tool::name); };
  return {{Place::Layout, tool("Carrying"), tool("ReadingPartData"), true, false},
          {Place::Layout, tool("MovingTheBox"), tool("Hiding"), true, true},
          {Place::Layout, tool("Drawing"), tool("Carrying"), false, true},
          {Place::Model, tool("Painting"), tool("Measuring"), true, false}};
}

// One tool is on, or has just been used, and its ray rests on the object of another, which is used then. That one must
// do what it does alone, and nothing else may move.
class PairTest : public ToolTest, public testing::WithParamInterface<Pair> {
 protected:
  void SetUp() override {
    ToolTest::SetUp();
    // Scripts for hiding look for the SeeThrough material, which hidden parts have only with this
    // setting.
    MeshVisibility::SetSeeThrough(true);  // so that hidden parts have a material of their own
    if (GetParam().place == Place::Layout) OpenLayout();
  }

  // With the gear drive as a second scenery.
  void OpenLayout() {
    // Extends the stored sample and puts it back as a package before the layout is opened, since
    // opening is what reads it. As a scenery at the origin, the drive offers parts to point at
    // among the layout's components.
    Layout layout = sample_layout::Stored();
    const auto drive = std::make_shared<LayoutComponent>();
    drive->Name = "Gear drive GU 250";
    drive->InstanceID = 900;
    drive->GUID = sample_layout::ModelId("01");
    drive->Type = LayoutComponent::ComponentType::Scenery;
    drive->Position = "0,0,0";
    layout.Components.push_back(drive);
    engine::ZipWriter zip;
    zip.Add("layout.xml", engine::WriteXml(layout));
    sample_layout::Replace(zip.Finish());
    Open(kLayout);
    program.Play("click \"AddComponentPanel > Minimise\"");
  }

  // Calls the menu while the user looks away from the objects, with the right hand at rest, so
  // that neither the menu nor the ray meets them. The tool that was on before isn't switched off
  // here; dealing with it is up to the program.
  void TakeUp(const Tool& tool) {
    program.Play("rest right\nlook at -10 1.6 5\ninclude call-menu");
    if (GetParam().place == Place::Layout) program.Play("switch off Align/Slot/Exclusive");  // it takes the menu over
    SwitchOn(tool);
    LookAtThings();
  }
  // The user stands farther back in a layout, where the things lie farther apart. The right hand
  // rests first, so that its ray isn't swept across them.
  void LookAtThings() {
    program.Play(GetParam().place == Place::Layout ? "rest right\nstand at -1.6 0 -1.6\nlook at 0 0.6 1"
                                                   : "rest right\nstand at -0.9 0 -0.4\nlook at 0 0.4 1.2");
  }
  // Needs a tool with a finish. At the end the user stands as before, so the next step can point
  // from the same place.
  void Use(const Tool& tool, const Thing& thing) {
    PointAt(thing);
    if (tool.begin) Play(tool.begin, thing);
    Play(tool.finish, thing);
    LookAtThings();
  }
  static bool IsOn(const Tool& tool) {
    // The cell is read from the tool's own script: "layout-cell Manipulate Grab" becomes
    // Manipulate/Cells/Grab, looked up beside the Miscellaneous row. A tool whose script names no
    // cell has no toggle to ask and counts as on.
    static const std::regex kCell(R"(layout-cell (\w+) (\w+))");
    std::cmatch found;
    if (!std::regex_search(tool.on, found, kCell)) return true;
    const engine::SceneObject* rows = MenuRowMiscellaneous::Instance->Owner().Parent();
    return rows->FindChild(fmt::format("{}/Cells/{}", found.str(1), found.str(2)))
        ->Get<InteractionMenuToggle>()
        ->IsOn();
  }

  struct MeshPlace {
    // Goes empty if the mesh is destroyed; the path is kept as text so that the message can still
    // name it.
    engine::Ref<engine::SceneObject> mesh;
    std::string path;
    engine::Vec3 position;
  };
  // Takes only objects named MESH_..., so that rulers, boxes and indicators which the tools add
  // under other names don't count as things that moved.
  static std::vector<MeshPlace> Meshes() {
    std::vector<MeshPlace> places;
    for (const engine::Renderable* mesh : engine::World::Get().FindAll<engine::Renderable>())
      if (engine::SceneObject& object = mesh->Owner(); object.Name().starts_with("MESH_"))
        places.push_back({&object, engine::View::PathOf(object), object.Position()});
    return places;
  }
};

TEST_P(PairTest, TheSecondDoesWhatItDoesAlone) {
  const auto& [place, first, second, isOnPart, wasFirstUsed] = GetParam();
  // The two tools get different objects: the first works on the cover or the trolley, the second
  // on the motor or the pallet. Traces of the first use therefore can't be mistaken for the work
  // of the second.
  const Thing &thing = isOnPart ? kMotor : kPallet, &other = place == Place::Model ? kCover : kTrolley;
  TakeUp(first);
  if (wasFirstUsed) Use(first, other);
  PointAt(thing);
  // Recorded after the first tool's use, so that what it moved on purpose is part of the starting
  // state. Switching to the second tool is already covered: that must not move anything either.
  const std::vector<MeshPlace> before = Meshes();
  TakeUp(second);
  Use(second, thing);
  for (const auto& [mesh, path, position] : before) {
    // Only the object of a moving tool is excused. After Deleting on the pallet, paths with
    // "Loaded pallet" are skipped, but the trolley still has to be in its place.
    if (second.moves && path.find(thing.whole) != std::string::npos) continue;
    ASSERT_TRUE(mesh) << path << " is gone";
    EXPECT_LT(glm::distance(mesh->Position(), position), 0.001f) << path << " has moved";
  }
  // A first tool that was only switched on and is still on must work as well, although another was
  // used in between. If the second has switched it off, there is nothing to try.
  if (!wasFirstUsed && IsOn(first)) Use(first, other);
}

// No name function is given, so the tests are numbered; PrintTo tells in a failure which pair it
// was.
INSTANTIATE_TEST_SUITE_P(Tools, PairTest, testing::ValuesIn(Pairs()));

}  // namespace
}  // namespace brindlow
