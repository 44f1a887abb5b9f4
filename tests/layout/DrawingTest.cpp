// Drawn lines, poses and ungroups: what is saved, what is sent, and what bad data does.
#include "../layoutmodel/MockLayoutListener.h"
#include "../support/TempFolder.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "layout/editing/poses/PoseController.h"
#include "layout/editing/tools/DrawMeshLineManager.h"
#include "layout/editing/tools/MeshLineRenderer.h"
#include "layout/editing/tools/StrokePlane.h"
#include "layout/editing/tools/ToolManager.h"
#include "layout/editing/tools/ToolSelector.h"
#include "layout/editing/ungroup/DetailFileExtractor.h"
#include "layout/editing/ungroup/UngroupBehaviour.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layout/editing/walls/DynamicWallBehaviour.h"
#include "layout/editing/walls/DynamicWallManager.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "LayoutTest.h"
#include "model/ILoadManager.h"
#include "shell/SessionState.h"
#include "ui/menu/InteractionMenuManager.h"

using namespace brindlow;
using engine::Vec3;
using testing::_;

namespace {

// Tests drawn lines, walls, figure poses and the replacement of scenery nodes by detailed models,
// including saving, sending to other users, undo and redo. The fixture opens a layout, and Present
// can then make the user the presenter with a mock listener that sees what is sent. Calls through
// Controller().Remote() play the opposite part: changes that arrive from someone else. Drawing,
// loading and redoing go on over several frames, so the tests run frames or wait before they look
// at the outcome. Objects are often looked up again by id or name, because undo and reloading
// replace them.
class DrawingTest : public LayoutTest {
 protected:
  void SetUp() override {
    LayoutTest::SetUp();
    Open();
  }
  void TearDown() override {
    // The session is a singleton and would otherwise still be entered when the next test starts.
    SessionState::Instance().Leave();
    LayoutTest::TearDown();
  }

  static DrawMeshLineManager& Lines() { return *DrawMeshLineManager::Instance; }

  // Called after the preparations of a test, so that the listener does not see them.
  void Present() {
    SessionState::Instance().Enter("Planning");
    SessionState::Instance().SetPresenter(true);
    ApplicationManager::Instance().SetLayoutActionListener(&listener);
  }

  // With the trigger still held.
  void Draw(int points) {
    program.Play("point at 0 9 3");
    engine::SceneObject* tip = engine::World::Get().Create("Tip");
    ToolManager::Instance->EquipToolAtIndex(0);
    // The line follows this object instead of the hand, which gives exact points that don't depend
    // on the controller's pose.
    Lines().SetRayOrigin(tip);
    Lines().TriggerUpdate(true);
    // One frame per point, so that the line can take in each of them. They lie 0.02 apart along x:
    // Draw(3) visits x = 0, 0.02 and 0.04 at height 1.
    for (int i = 0; i < points; ++i) {
      tip->SetPosition({0.02f * i, 1, 2});
      driver.RunFrames(1);
    }
  }

  // Returns once the package with the scenery's nodes has arrived. The reference is valid only as
  // long as this scenery stays loaded; tests that remove it look the node up again.
  UngroupNode& AddWorkshop() {
    const auto file = LibraryManager::Instance->GetCADFileFromGUID(sample_layout::kWorkshop);
    Controller().LoadSelectedComponent(file, nullptr, false, nullptr);
    const auto find = [] { return Registry().Owner().GetBelow<UngroupBehaviour>(); };
    driver.WaitFor("its package", find, 60);
    return *find()->Nodes().at("Bench envelope");
  }
  void WaitForDetails() {
    driver.WaitFor(
        "the details", [] { return !UngroupManager::Instance->IsProcessing(); }, 60);
  }

  testing::NiceMock<MockLayoutListener> listener;
};

}  // namespace

// Two leading vectors describe the segment and its points follow. The first holds the number of
// points, the width and the colour; the second holds the line type and, in y, 1 for a final
// segment.
TEST(LineSegmentTest, TravelsInItsEncodingAndMalformedOnesAreRefused) {
  const LineSegment segment{LineType::Square, 0.02f, {0.5f, 0.25f, 1, 0.6f}, true, {{1, 2, 3}}};
  // The colour is packed as 127 * 65536 + 63 * 256 + 255 = 8339455, with each channel cut down to
  // a whole number: 0.5 * 255 = 127.5 gives 127. It stays below 2^24, so a float holds it exactly.
  // Alpha is not sent, which is why 0.6 comes back as 1.
  const std::vector<Vec3> encoded{{1, 0.02f, 8339455}, {2, 1, 0}, {1, 2, 3}};
  EXPECT_EQ(segment.Encode(), encoded);
  EXPECT_EQ(LineSegment::Decode(encoded)->colour, (engine::Color{127 / 255.0f, 63 / 255.0f, 1, 1}));

  std::vector<Vec3> tooLong(2 + 110, Vec3(0));
  // The count agrees with the 110 points that follow, but a segment carries 109 at most.
  tooLong[0].x = 110;
  // In order: the second vector is missing, five points are announced but one is there, the width
  // is not a number, the colour is far out of range, the line type is 4, a coordinate is infinite,
  // and there are too many points.
  const std::vector<Vec3> malformed[] = {{{0, 1, 0}},
                                         {{5, 1, 0}, {0, 0, 0}, {1, 2, 3}},
                                         {{1, NAN, 0}, {0, 0, 0}, {1, 2, 3}},
                                         {{1, 1, 1e20f}, {0, 0, 0}, {1, 2, 3}},
                                         {{1, 1, 0}, {4, 0, 0}, {1, 2, 3}},
                                         {{1, 1, 0}, {0, 0, 0}, {1, INFINITY, 3}},
                                         tooLong};
  // The pointer difference prints the index of the case that failed.
  for (const std::vector<Vec3>& data : malformed) EXPECT_FALSE(LineSegment::Decode(data)) << &data - malformed;
}

// Of a ribbon, which shows its face along the normal.
TEST(StrokePlaneTest, ComesFromTheStrokesOwnPoints) {
  // Returns 41 points at equal angles, centred on the second axis. For 360 degrees the step is 9
  // degrees and the last point meets the first, so the circle is closed. The callback decides in
  // which plane of the room the arc lies.
  const auto arc = [](float degrees, float radius, auto place) {
    std::vector<Vec3> points;
    for (int i = 0; i <= 40; ++i) {
      const float angle = glm::radians(degrees * (static_cast<float>(i) / 40 - 0.5f));
      points.push_back(place(radius * std::sin(angle), radius * std::cos(angle)));
    }
    return points;
  };
  const auto ahead = [](float x, float y) { return Vec3(x + 3, 1.4f + y, -5); };
  const auto around = [](float x, float z) { return Vec3(x, 1.3f, z); };
  const auto onFloor = [](float x, float z) { return Vec3(x, 0.01f, z); };
  // The sweep of the arm shows that the normal is not simply that of the flattest plane: its
  // points are level at 1.3, yet the ribbon has to face forwards. The circle on the floor faces
  // up. A straight line fits many planes, so its height decides: at 0.35 it counts as lying on the
  // floor, at 1.5 it does not.
  const struct {
    const char* stroke;
    std::vector<Vec3> points;
    Vec3 normal;
  } cases[] = {{"a circle before the eyes", arc(360, 0.2f, ahead), {0, 0, 1}},
               {"a smile", arc(60, 0.2f, ahead), {0, 0, 1}},
               {"a sweep of the arm", arc(90, 0.7f, around), {0, 0, 1}},
               {"a circle on the floor", arc(360, 2, onFloor), {0, 1, 0}},
               {"a straight line in the air", {{0, 1.5f, 0}, {1, 1.5f, 0}, {2, 1.7f, 0}}, {0, 0, 1}},
               {"a straight line on the floor", {{0, 0.35f, 0}, {1, 0.35f, 0}, {2, 0.35f, 0}}, {0, 1, 0}}};
  for (const auto& each : cases) {
    StrokePlane plane;
    for (const Vec3 point : each.points) plane.Add(point);
    // The sign of the normal doesn't matter. 0.99 allows a deviation of about 8 degrees.
    EXPECT_GT(std::abs(glm::dot(plane.Normal(), each.normal)), 0.99f) << each.stroke;
  }
}

TEST_F(DrawingTest, ARibbonHasOneShapeWhereverTheHandPointsMeanwhile) {
  // All three points have x = 0, so the stroke's plane is x = 0 and the ribbon's width must lie
  // within it too.
  const LineSegment stroke{LineType::FlatRibbon, 0.1f, {}, true, {{0, 1, 0}, {0, 1, 0.3f}, {0, 1.3f, 0.3f}}};
  std::vector<std::vector<Vec3>> shapes;
  for (const char* aim : {"0 1 3", "3 1 0", "0 9 0"}) {
    program.Play(std::string("point at ") + aim);
    // The number of shapes so far serves as the line's id, so every pass draws a new line: 0, 1,
    // 2.
    Controller().Remote().SealerGunLine(static_cast<int>(shapes.size()), stroke.Encode());
    driver.RunFrames(6);
    const auto lines = Registry().Owner().GetAllBelow<MeshLineRenderer>();
    ASSERT_TRUE(!lines.empty() && lines.back()->HasFinished());
    std::vector<Vec3>& shape = shapes.emplace_back();
    for (const engine::Vertex& vertex : lines.back()->Owner().Get<engine::MeshRenderer>()->Mesh()->Vertices())
      shape.push_back(vertex.position);
  }
  EXPECT_EQ(shapes[0].size(), 12u);
  for (const Vec3 corner : shapes[0]) EXPECT_NEAR(corner.x, 0, 1e-3f) << "outside the stroke's plane";
  // Compared exactly, not within a tolerance: the same points must give the same mesh whatever the
  // hand does.
  EXPECT_TRUE(shapes[0] == shapes[1] && shapes[1] == shapes[2]);
}

TEST_F(DrawingTest, ALineIsSentInSegmentsAndAlwaysEndsWithAFinalOne) {
  Present();
  std::vector<std::tuple<int, size_t, bool>> sent;
  // Two vectors are headers, so the rest of the size is the number of points. The y of the second
  // header marks the final segment.
  ON_CALL(listener, SealerGunLine).WillByDefault([&](int id, const std::vector<Vec3>& encoded) {
    sent.emplace_back(id, encoded.size() - 2, encoded[1].y == 1);
  });
  Draw(250);
  Lines().TriggerUpdate(false);
  Draw(109);
  ToolManager::Instance->Unequip();  // in mid-line
  // 250 points split into 109 + 109 + 32. With exactly 109 the full segment has already gone out
  // as not final, so one more with a single point must follow, or the receivers would never learn
  // that the line has ended. Putting the tool away ends a line just as releasing the trigger does.
  const decltype(sent) expected{{0, 109, false}, {0, 109, false}, {0, 32, true}, {1, 109, false}, {1, 1, true}};
  EXPECT_EQ(sent, expected);
  // Saved segment by segment: three of the first line and two of the second.
  EXPECT_EQ(Lines().SaveToolLinesToLayout()->Lines.size(), 5);
}

TEST_F(DrawingTest, ADotOrALostControllerLeavesAFinishedLine) {
  for (const LineType type : {LineType::FlatRibbon, LineType::Circle})
    for (const int points : {0, 1, 2, 3}) {
      Lines().SetSelectedLineType(type);
      Draw(points);
      Lines().TriggerUpdate(false);
    }
  ToolManager::Instance->EquipToolAtIndex(1);
  // The controller disappears while the trigger is held, so no release reaches the tool; the loss
  // itself must finish the line.
  program.Play("hold trigger\nmove hand by 0 0.1 0\nmove hand by 0 0.1 0\nlose right\nwait 0.2\nfind right");
  const auto lines = Registry().Owner().GetAllBelow<MeshLineRenderer>();
  // Two line types with four lengths each make 8, and the line drawn by hand is the ninth.
  EXPECT_EQ(lines.size(), 9u);
  for (const MeshLineRenderer* line : lines) EXPECT_TRUE(line->HasFinished()) << line->LineIndex();

  Lines().SetLineColliderStates(true);
  // Aims at (0.02, 1, 2), the second point of the lines from Draw, so that the ray meets the
  // colliders of these very short lines.
  program.Play("release trigger\nwait until idle\npoint at 0.02 1 2");
  EXPECT_TRUE(Save());
}

TEST_F(DrawingTest, QueuedSegmentsAreSavedAndThoseOfErasedLinesAreDropped) {
  LineSegment segment{LineType::Circle, 0.1f, {}, false, {{0, 1, 0}, {1, 1, 0}, {2, 1, 0}}};
  // Sent without a frame in between, so the segments wait in the queue, with those of the two
  // lines interleaved.
  for (const int id : {0, 1, 0}) Controller().Remote().SealerGunLine(id, segment.Encode());
  segment.isFinal = true;
  segment.points = {{3, 1, 0}};
  Controller().Remote().SealerGunLine(1, segment.Encode());
  EXPECT_EQ(Registry().GetUpdatedLayout().ToolMeshLines->Lines.size(), 4);

  driver.RunFrames(2);
  Controller().Remote().EraseSealerLine(0);
  Controller().Remote().SealerGunLine(0, segment.Encode());
  driver.WaitFor("the tube from the second point to the last", [] {
    const auto lines = Registry().Owner().GetAllBelow<MeshLineRenderer>();
    if (lines.size() != 1) return false;
    const engine::Bounds box = lines[0]->Owner().Get<engine::MeshRenderer>()->WorldBounds();
    return std::abs(box.min.x - 1) < 0.01f && std::abs(box.max.x - 3) < 0.01f;
  });
  EXPECT_EQ(Lines().SaveToolLinesToLayout()->Lines.size(), 2);

  Draw(3);
  Lines().TriggerUpdate(false);
  // Id 0 is free again, but it stays barred after the erasure, so a new line has to take the next
  // unused id.
  EXPECT_EQ(Lines().SaveToolLinesToLayout()->Lines.back().InstanceId, 2) << "the others drop segments of line 0";
  Lines().EraseLines();
  EXPECT_FALSE(Registry().GetUpdatedLayout().ToolMeshLines);
}

TEST_F(DrawingTest, AStoredSegmentThatIsSentAgainCountsOnceAndErasingAllEmptiesTheQueue) {
  // The x has seven decimals, so recognising the stored segment must also work for a value that
  // doesn't come out round.
  const LineSegment stored{LineType::Circle, 0.1f, {}, false, {{0.1234567f, 1, 0}, {1, 1, 0}}};
  const LineSegment later{LineType::Circle, 0.1f, {}, true, {{2, 1, 0}}};
  ToolLines package;
  package.Lines = {stored.ToRecord(7)};
  Lines().LoadToolLinesFromLayout(package);
  for (const LineSegment& segment : {stored, later}) Controller().Remote().SealerGunLine(7, segment.Encode());
  // The repeated segment is matched with its stored record, so only the later one is added: 1 + 1
  // = 2.
  EXPECT_EQ(Lines().SaveToolLinesToLayout()->Lines.size(), 2);
  // No frame has run since the segments came in. Erasing must therefore clear the queued ones as
  // well, or the next save would still contain them.
  Controller().Remote().EraseSealerLines(0);
  EXPECT_FALSE(Lines().SaveToolLinesToLayout());
}

TEST_F(DrawingTest, ErasingAllLinesAsksFirst) {
  Draw(3);
  Lines().TriggerUpdate(false);
  driver.RunFrames(2);
  // The search includes inactive objects because the panel need not be showing.
  ToolSelector& panel = *engine::World::Get().FindAll<ToolSelector>(engine::Reach::InactiveToo).front();
  for (const bool agrees : {false, true}) {
    panel.OnEraseAllButtonPressed();
    // The line is still there right after the press in both passes. In the second this also shows
    // that the answer No has kept it.
    EXPECT_EQ(engine::World::Get().FindAll<MeshLineRenderer>().size(), 1u);
    program.Play(agrees ? "click \"LayoutQuestion > Yes\"\nwait 0.2" : "click \"LayoutQuestion > No\"\nwait 0.2");
  }
  EXPECT_TRUE(engine::World::Get().FindAll<MeshLineRenderer>().empty());
}

TEST_F(DrawingTest, AFigureHasItsTrueSizeAndOnlyOwnPoseChangesArePublished) {
  // Read before loading, as the figure gets this id.
  const int id = Registry().CurrentInstanceId();
  Controller().LoadSelectedComponent(PoseableModelManager::Instance->GetPoseableModelByName("Worker"), nullptr, false,
                                     nullptr);
  ComponentInstance& figure = *FindComponent(id);
  EXPECT_NEAR(figure.Bounds().y, 1.75f, 0.01f);
  const float soles = figure.BoundingBoxMeshBounds().min.y;

  Present();
  // Pose 1 comes from someone else and must not be sent back, and choosing it again changes
  // nothing. Of the two changes to 2 only the first is new. As the mock has an expectation for
  // this method, a call with another pose would fail the test too.
  EXPECT_CALL(listener, PoseablePoseChange(id, 2)).Times(1);
  Controller().Remote().PoseablePoseChange(id, 1);
  for (const int pose : {1, 2, 2}) figure.Owner().GetBelow<PoseController>()->ChangePose(pose);
  EXPECT_EQ(dynamic_cast<LayoutComponentPoseable&>(*figure.LinkedLayoutData()).Pose, "2");
  // The box follows the pose with a delay. Its lower edge must stay where it was, or the figure
  // would float or sink when it sits down.
  driver.WaitFor("the box of a sitting person", [&] { return figure.Bounds().y < 1.4f; });
  EXPECT_NEAR(figure.BoundingBoxMeshBounds().min.y, soles, 0.01f);
}

TEST_F(DrawingTest, UngroupsReplaceTheirOwnNodesAndRedoRecordsNothing) {
  UngroupNode& bench = AddWorkshop();
  UngroupNode& trolley = *Registry().Owner().GetBelow<UngroupBehaviour>()->Nodes().at("Trolley envelope");
  const size_t saved = Registry().GetUpdatedLayout().ProductionLayout->Components.size();
  Present();
  // Two ungroups and their two redos. The second request for the bench, made while the first is
  // under way, must not be sent.
  EXPECT_CALL(listener, UngroupComponent).Times(2 + 2);
  for (UngroupNode* node : {&bench, &trolley, &bench}) node->RequestNodeUngroup(UngroupNode::Cause::User);
  WaitForDetails();
  for (const auto& [node, file] : {std::pair(&bench, "workbench.bin"), std::pair(&trolley, "tool-trolley.bin")}) {
    const engine::SceneObject& detail = FindComponent(*node->ReplacementId())->Owner();
    EXPECT_EQ(detail.Name(), file);
    EXPECT_LT(glm::distance(detail.Position(), node->Owner().Position()), 1e-4f);
    EXPECT_FALSE(node->Owner().IsActive());
  }
  // A detail belongs to its scenery and is not saved as a component of its own.
  EXPECT_EQ(Registry().GetUpdatedLayout().ProductionLayout->Components.size(), saved);

  program.Play("include undo 1\ninclude undo 1");
  EXPECT_TRUE(bench.Owner().IsActive() && trolley.Owner().IsActive());
  for (int i = 0; i < 2; ++i) {
    // Checked before each redo: if the first one recorded a new step, the second could no longer
    // be redone.
    ASSERT_TRUE(History().CanRedo());
    History().Redo();
    WaitForDetails();
  }
  EXPECT_FALSE(bench.Owner().IsActive() || trolley.Owner().IsActive());
}

TEST_F(DrawingTest, APartOfADetailKeepsItsPlaceHoweverOftenTheDetailIsLoaded) {
  UngroupNode& bench = AddWorkshop();
  bench.RequestNodeUngroup(UngroupNode::Cause::User);
  WaitForDetails();
  const SceneryAssembly& workshop = *SceneryAssembly::Around(bench.Owner());
  const Vec3 moved(0.5f, 0.25f, 0);
  // Only the id is kept beyond the block below. The detail and its part are destroyed by the undo,
  // so references to them would dangle.
  int id;
  {
    engine::SceneObject& detail = FindComponent(*bench.ReplacementId())->Owner();
    ComponentInstance& top = *ComponentInstance::EnsureComponentInstance(*detail.Child(0)->Child(0), workshop.Owner());
    MoveRecorder recorder(top);
    top.SetLocalPose({moved, engine::kNoRotation});
    recorder.Commit();
    id = top.InstanceId();
  }
  // Returns zero for a part that is missing, which differs from the expected offset and so fails
  // the comparison.
  const auto place = [&] { return FindComponent(id) ? FindComponent(id)->Owner().LocalPosition() : Vec3(0); };
  // The first undo takes back the move of the part, the second the ungroup, and the part goes with
  // its detail.
  History().Undo();
  History().Undo();
  EXPECT_FALSE(FindComponent(id));
  History().Redo();
  History().Redo();  // waits for the detail
  driver.WaitFor(
      "both steps", [&] { return !History().CanRedo(); }, 60);
  EXPECT_LT(glm::distance(place(), moved), 1e-4f);

  for (int load = 0; load < 2; ++load) {
    const auto saved = Registry().GetUpdatedLayout().ProductionLayout;
    // Loading the detail again must reuse the record of the moved part. A second entry here would
    // mean that records pile up with every load.
    EXPECT_EQ(saved->Components.back()->DisassembledSceneryParts.size(), 1u);
    bench.UndoUngroup();
    bench.RequestNodeUngroup(UngroupNode::Cause::Repeat);
    WaitForDetails();
    EXPECT_LT(glm::distance(place(), moved), 1e-4f);
  }
}

// Who joins later replays the detail first, and then the move of its block.
TEST_F(DrawingTest, ADetailStandsForItsBlockWhicheverOfThemCameFirst) {
  UngroupNode& bench = AddWorkshop();
  const SceneryAssembly& workshop = *SceneryAssembly::Around(bench.Owner());
  engine::SceneObject& mesh = *bench.Owner().Child(0);
  ComponentInstance& block = *ComponentInstance::EnsureComponentInstance(mesh, workshop.Owner());
  const engine::Pose start{mesh.LocalPosition(), mesh.LocalRotation()};
  const engine::Pose moved{{0.5f, 0, 0.25f}, engine::FromAngles({0, 30, 0})};
  block.SetLocalPose(moved);
  // Taken while the block stands at its new pose, in world coordinates, so that the block and its
  // detail can be measured against the same target.
  const Vec3 place = mesh.Position(), ahead = mesh.Forward();
  const auto expectThere = [&](const engine::SceneObject& object, const char* what) {
    EXPECT_LT(glm::distance(object.Position(), place), 1e-3f) << what;
    EXPECT_LT(glm::distance(object.Forward(), ahead), 1e-3f) << what;
  };

  bench.RequestNodeUngroup(UngroupNode::Cause::Repeat);
  driver.WaitFor(
      "the detail of a block that glides",
      [&] {
        const bool isLoading = UngroupManager::Instance->IsProcessing();
        // Restarts the glide at each check, so the detail arrives while the block is still on its
        // way. It has to take the pose the block is heading for, not the one it happens to have.
        if (isLoading) block.SetLocalPose(start), block.AnimateTo(moved);
        return !isLoading;
      },
      60);
  expectThere(FindComponent(*bench.ReplacementId())->Owner(), "the detail that came last");
  bench.UndoUngroup();
  expectThere(mesh, "its block");

  block.SetLocalPose(start);
  bench.RequestNodeUngroup(UngroupNode::Cause::Repeat);
  WaitForDetails();
  ComponentInstance& detail = *FindComponent(*bench.ReplacementId());
  // The other order: the detail came while the block was at its start. The block moves first,
  // because the next line reads the mesh's rotation after that move.
  block.SetLocalPose(moved);
  detail.SetWorldPose({place, mesh.Rotation()});
  bench.UndoUngroup();
  // The block already stands at the target. Undoing the ungroup must not add the detail's move to
  // it a second time.
  expectThere(mesh, "the block that was moved after its detail had come");
}

TEST_F(DrawingTest, DetailsThatWereMovedStandThereWhenTheirSceneryIsRestored) {
  AddWorkshop();
  // Fetched anew at each call, since removing and restoring the scenery replaces its nodes.
  const auto nodes = [] { return Registry().Owner().GetBelow<UngroupBehaviour>()->Nodes(); };
  const auto placeOf = [&](const std::string& name) {
    // A node without a detail gives -1, for which no component is found, and the result is then
    // zero.
    const ComponentInstance* detail = FindComponent(nodes().at(name)->ReplacementId().value_or(-1));
    return detail ? detail->Owner().Position() : Vec3(0);
  };
  std::map<std::string, Vec3> places;
  for (const auto& [name, node] : nodes()) {
    node->RequestNodeUngroup(UngroupNode::Cause::User);
    WaitForDetails();
    ComponentInstance& detail = *FindComponent(*node->ReplacementId());
    MoveRecorder recorder(detail);
    // The right side is evaluated before places[name] adds its entry, so the offsets are 1, 2, 3
    // and so on. As they differ, details that were swapped on restoring would be noticed.
    places[name] = detail.Owner().Position() + Vec3(1.0f + places.size(), 0, 0);
    detail.SetWorldPose({places[name], detail.Owner().Rotation()});
    recorder.Commit();
  }
  std::set<int> ids;
  const LayoutPackage layout = Registry().GetUpdatedLayout();
  for (const auto& part : layout.ProductionLayout->Components.back()->DisassembledSceneryParts)
    ids.insert(part.InstanceID);
  // A set drops duplicates, so an id used twice would make it smaller than the number of details.
  EXPECT_EQ(ids.size(), places.size()) << "others find each by its id";

  Controller().RemoveFocusedScenery(*Registry().Owner().GetBelow<UngroupBehaviour>()->Owner().Get<SceneryAssembly>());
  for (int repeat = 0; repeat < 2; ++repeat) {
    History().Undo();
    driver.WaitFor(
        "the scenery", [] { return Registry().Owner().GetBelow<UngroupBehaviour>(); }, 60);
    WaitForDetails();
    for (const auto& [name, place] : places) EXPECT_LT(glm::distance(placeOf(name), place), 1e-3f) << name;
    // Removes the scenery once more, so that the second pass restores it from what the first had
    // restored.
    if (repeat == 0) History().Redo();
  }

  // The others' blocks stand where the details were put, and go back too.
  Present();
  EXPECT_CALL(listener, SceneryComponentAdd).Times(places.size());
  UndoAll();
}

TEST_F(DrawingTest, APartThatThePresenterMovesWaitsForItsDetail) {
  UngroupNode& bench = AddWorkshop();
  bench.RequestNodeUngroup(UngroupNode::Cause::Repeat);
  WaitForDetails();
  SceneryAssembly& workshop = *SceneryAssembly::Around(bench.Owner());
  engine::SceneObject& part = *FindComponent(*bench.ReplacementId())->Owner().Child(0)->Child(0);
  // Copied as text, because the part itself disappears when the ungroup is undone.
  const std::string path = ComponentInstance::EnsureComponentInstance(part, workshop.Owner())->FullPath();
  bench.UndoUngroup();
  bench.RequestNodeUngroup(UngroupNode::Cause::Repeat);
  // Comes in while the detail is loading, when nothing exists at that path yet. The request has to
  // be kept until then and carried out under the id 900.
  Controller().Remote().SceneryComponentAdd(workshop.InstanceId(), 900, path);
  WaitForDetails();
  driver.RunFrames(2);
  EXPECT_TRUE(FindComponent(900));
}

// Takes longer over the workbench than over anything else.
class SlowWorkbench : public engine::Component, public ILoadManager {
 public:
  bool CanCancel() const override { return real_->CanCancel(); }
  bool IsComplete() const override { return real_->IsComplete(); }
  bool IsError() const override { return real_->IsError(); }
  const std::string& Error() const override { return real_->Error(); }
  void CancelLoad() override { real_->CancelLoad(); }
  engine::Task<LoadManagerResult> ManageAsync(std::shared_ptr<CADFile> file, bool isComponent) override {
    return real_->ManageAsync(file, isComponent);
  }
  // The names are taken by value, so they live in the coroutine and are still valid after the
  // pause.
  engine::Task<LoadManagerResult> ManageUngroupAsync(std::string folder, std::string file) override {
    if (file == "workbench.bin") co_await engine::Seconds(3);
    co_return co_await real_->ManageUngroupAsync(folder, file);
  }
  void SetModelLayers(engine::SceneObject& root) override { real_->SetModelLayers(root); }
  void Clear() override { real_->Clear(); }

 protected:
  void OnWake() override { ILoadManager::Instance = this; }
  void OnDestroy() override { ILoadManager::Instance = real_; }

 private:
  // Set when the object is constructed, before OnWake puts the wrapper in its place. Taken later,
  // it would point to the wrapper itself and each call would forward to itself without end.
  engine::Ref<ILoadManager> real_ = ILoadManager::Instance;
};

// The ids are not sent: a late joiner gives them out in the order of the undo records.
TEST_F(DrawingTest, UngroupsAreUndoneInTheOrderOfTheirDetailsIdsWhicheverLoadsFirst) {
  UngroupNode& bench = AddWorkshop();
  UngroupNode& trolley = *Registry().Owner().GetBelow<UngroupBehaviour>()->Nodes().at("Trolley envelope");
  engine::World::Get().Create("Loads")->Add<SlowWorkbench>();
  for (UngroupNode* node : {&bench, &trolley}) node->RequestNodeUngroup(UngroupNode::Cause::User);
  // The ids are given out on request, before either model is loaded, so the bench has the lower
  // one.
  EXPECT_LT(bench.ReplacementId(), trolley.ReplacementId());
  WaitForDetails();
  History().Undo();
  // The trolley finishes about three seconds earlier, yet it was requested last and must be undone
  // first. Recording the steps as the loads finish would reverse that.
  EXPECT_TRUE(bench.IsUngrouped() && !trolley.IsUngrouped());
}

TEST_F(DrawingTest, AnUngroupThatIsUndoneOrFailsLeavesTheNodeAndEndsProcessing) {
  UngroupNode& bench = AddWorkshop();
  bench.RequestNodeUngroup(UngroupNode::Cause::Repeat);
  // Read now, because the id is needed after the undo to show that the late load leaves no
  // component behind.
  const int detailId = *bench.ReplacementId();
  bench.UndoUngroup();
  WaitForDetails();
  EXPECT_FALSE(FindComponent(detailId));

  program.Play("allow error \"Unsupported file format\"\nallow error \"Load failed\"");
  for (const char* file : {"missing.bin", "ungroup.xml"}) {
    // Points the node at another file so that its load fails. The second pass also shows that a
    // failure doesn't block the next request.
    bench.Initialise(*Registry().Owner().GetBelow<UngroupBehaviour>(), {"Bench envelope", file});
    bench.RequestNodeUngroup(UngroupNode::Cause::User);
    WaitForDetails();
    program.Play("click \"LayoutError > Close\"");
    EXPECT_TRUE(bench.Owner().IsActive() && !bench.IsUngrouped()) << file;
  }
}

TEST_F(DrawingTest, RedoingAnUngroupWaitsForThePackageOfItsScenery) {
  AddWorkshop().RequestNodeUngroup(UngroupNode::Cause::User);
  WaitForDetails();
  History().Undo();
  // The first undo takes back the ungroup, the second the adding of the scenery itself.
  History().Undo();
  const auto workshop = [] { return Registry().Owner().GetBelow<UngroupBehaviour>(); };
  driver.WaitFor("the scenery to go", [&] { return !workshop(); });
  History().Redo();
  // Follows at once, while the scenery is still loading. The node to ungroup doesn't exist yet, so
  // this step must wait instead of being lost.
  History().Redo();
  driver.WaitFor(
      "both steps", [&] { return workshop() && !History().CanRedo(); }, 60);
  WaitForDetails();
  // Looked up again, since the node from the beginning went with the old scenery.
  EXPECT_FALSE(workshop()->Nodes().at("Bench envelope")->Owner().IsActive());
}

TEST_F(DrawingTest, UndoGoesOnWhileThePackageOfASceneryIsDownloaded) {
  ComponentInstance& trolley = Named("Tool trolley");
  const Vec3 place = trolley.Owner().LocalPosition();
  for (int step = 1; step <= 2; ++step) {
    MoveRecorder recorder(trolley);
    // The steps lead to place + 1 and place + 2, so two undos pass through + 1 and end at the
    // start.
    trolley.SetLocalPose({place + Vec3(step, 0, 0), engine::kNoRotation});
    recorder.Commit();
  }
  // The result is kept in a variable so that the processing lasts to the end of the test. Moves
  // that don't depend on it must be undone without waiting.
  const auto package = UngroupManager::Instance->BeginProcessing();
  History().Undo();
  History().Undo();
  EXPECT_LT(glm::distance(trolley.Owner().LocalPosition(), place), 1e-4f);
}

using BaseModelTest = LayoutTest;

TEST_F(BaseModelTest, ItsNodesAreUngroupedAndUndoingAllBringsThemBack) {
  engine::ZipWriter zip;
  zip.Add("layout.xml", "<layout/>");
  const engine::Guid workshop = *engine::Guid::Parse("b21d1002-0000-4000-8000-000000000135");
  // Stores an almost empty plan for the workshop. Here the workshop is the base model of the
  // layout, not scenery added to it, which is why the fixture that opens a layout isn't used.
  ASSERT_TRUE(
      WebClientManager::Instance()->ExportFactoryLayoutAsync(workshop, zip.Finish(), false, "Plan", {}).Result());
  program.Play(R"(click "Work on your own"
    include choose-model "Workshop corner"
    click "ModelOverlay > Plan"
    include wait-for-layout
    click "AddComponentPanel > Minimise"
    include layout-cell Manipulate LoadDetail
    press trigger left
    stand at 0 0 -3
    look at "Bench envelope"
    point at "Bench envelope"
    remember "Bench envelope"
    press trigger
    wait for "workbench.bin" 60
    wait until gone LayoutProgress
    expect no "Bench envelope")");
  const UngroupNode& bench = *Registry().Owner().GetBelow<UngroupBehaviour>()->Nodes().at("Bench envelope");
  EXPECT_LT(glm::distance(FindComponent(*bench.ReplacementId())->Owner().Position(), bench.Owner().Position()), 1e-4f);
  EXPECT_TRUE(Registry().LoadedFiles().empty()) << "a detail is no model to add again";
  const auto saved = Registry().GetUpdatedLayout().ProductionLayout;
  // Ungrouping alone moves nothing, so neither a component nor a changed part of the base model is
  // saved.
  EXPECT_TRUE(saved->Components.empty() && saved->BaseDisassembledParts.empty());

  UndoAll();
  // Compared with the place remembered before the ungroup. The pause leaves time for a detail that
  // might still turn up.
  program.Play("expect no \"workbench.bin\"\nwait 1\nexpect moved \"Bench envelope\" by 0 0 0");
}

TEST(DetailFileExtractorTest, ReplacesAStaleFileAndRefusesPaths) {
  const TempFolder temp;
  const std::filesystem::path folder = temp.Path() / "cache", package = temp.Path() / "package.zip";
  engine::ZipWriter zip;
  for (const char* name : {"a.bin", "../b.bin"}) zip.Add(name, "new");
  engine::WriteFile(package, engine::AsText(zip.Finish()));
  std::filesystem::create_directories(folder);
  engine::WriteFile(folder / "a.bin", "old");

  std::string error;
  EXPECT_TRUE(DetailFileExtractor(folder, "a.bin").LoadFromZip(package, error));
  EXPECT_EQ(engine::ReadFile(folder / "a.bin"), "new");
  // The archive does contain this entry, so the refusal is due to the path. Joined to the cache
  // folder it would lead one level up, where the next line looks for it.
  EXPECT_FALSE(DetailFileExtractor(folder, "../b.bin").LoadFromZip(package, error));
  EXPECT_FALSE(std::filesystem::exists(temp.Path() / "b.bin"));
}

TEST_F(DrawingTest, WallModeEndsWhenItsMenuRowGoes) {
  program.Play("click \"AddComponentPanel > Minimise\"\ninclude layout-cell Manage DrawWalls\npress trigger left");
  program.Play("point at -0.5 0 1\nhold trigger\npoint at 0.5 0 1");
  // The wall is only half drawn when the menu changes. The change must end the drawing without
  // waiting for the trigger to be released.
  ASSERT_TRUE(DynamicWallManager::Instance->IsDrawing());
  InteractionMenuManager::Instance->SetInteractionMenuMode(InteractionMenuMode::MultiUserClient);
  EXPECT_FALSE(DynamicWallManager::Instance->IsDrawing());
  // With the mode gone, a new press must not start another wall.
  program.Play("release trigger\npoint at 0 0 -1\nhold trigger");
  EXPECT_FALSE(DynamicWallManager::Instance->IsDrawing());
}

TEST_F(DrawingTest, WallsStayOffTheTableTopAndShowTheirSizesOnlyWhileDrawing) {
  // Moving the hand by 2 mm is too little for a wall. The second attempt, from x = -0.5 to 0.5,
  // makes one of 1 m and shows its length.
  program.Play(R"(click "AddComponentPanel > Minimise"
    include layout-cell Manage DrawWalls
    press trigger left
    point at -0.5 0 1
    hold trigger
    move hand by 0.002 0 0
    release trigger
    expect no DynamicWall
    hold trigger
    point at 0.5 0 1
    release trigger
    expect LengthField)");
  // The table view hides the wall and also ends the drawing mode. Back at full size the wall
  // returns without its length field, as nobody is drawing any more.
  Controller().TableView(true);
  program.Play("wait 1\nexpect no DynamicWall");
  EXPECT_FALSE(DynamicWallManager::Instance->DrawsWalls());
  Controller().TableView(false);
  program.Play("wait 1\nexpect DynamicWall\nexpect no LengthField");
}

TEST_F(LayoutTest, AWallStandsOnALoweredFloor) {
  OpenWithHeightOffset();
  // Asked for after opening, because the height offset shifts the floor. Both ends of the wall are
  // aimed at this level.
  const float floor = Registry().FloorLevel();
  program.Play("click \"AddComponentPanel > Minimise\"\ninclude layout-cell Manage DrawWalls\ninclude close-menu");
  program.Play(
      fmt::format("stand at 0 0 -2\npoint at -1 {0} 0\nhold trigger\npoint at 1 {0} 0\nrelease trigger", floor));
  const DynamicWallBehaviour* wall = DynamicWallManager::Instance->CurrentWall();
  ASSERT_TRUE(wall);
  EXPECT_FLOAT_EQ(wall->Owner().Position().y, floor);
}

TEST_F(DrawingTest, AWallNoticesAComponentButNotTheFloor) {
  DynamicWallManager::Instance->IsInDrawingMode(true);
  program.Play(
      "press trigger left\nclick \"AddComponentPanel > Minimise\"\nstand at 0 0 -2\npoint at -1 0 0\n"
      "hold trigger\npoint at 1 0 0\nrelease trigger\nwait 0.2");
  const DynamicWallBehaviour* wall = DynamicWallManager::Instance->CurrentWall();
  ASSERT_TRUE(wall);
  // The wall touches the floor along its whole length, which must not count as a collision.
  EXPECT_FALSE(wall->IsColliding());
  constexpr int kTrolley = 6;
  // The wall runs from x = -1 to 1 at z = 0, so this puts the trolley in its middle.
  FindComponent(kTrolley)->Owner().SetPosition({0, 0.8f, 0});
  driver.WaitFor("the trolley in the wall", [&] { return wall->IsColliding(); });
  // The trolley is removed while it touches the wall, not moved away from it. The wall has to
  // notice that as well and become clear.
  Controller().ComponentRemove(kTrolley, true);
  driver.WaitFor("a clear wall", [&] { return !wall->IsColliding(); });
}
