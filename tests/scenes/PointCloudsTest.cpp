/*
 * Tests how point cloud scans are read, shown, shared between users and positioned. Most tests put
 * a small text file into the file cache, start a read that returns an anchor object at once, wait
 * until the read manager is idle, and then look at the points below the anchor. Others go through
 * the overlay or act as a remote user. Since reads run on after they are started, the tests also
 * overlap, cancel and remove them midway.
 */
#include "../support/WholeProgramTest.h"
#include "engine/data/File.h"
#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/package/LayoutPackage.h"
#include "layoutmodel/undo/UndoManager.h"
#include "scenes/pointclouds/CloudPositioningManager.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "scenes/pointclouds/PointCloudScalingManager.h"
#include "scenes/pointclouds/PointMesh.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

using namespace brindlow;
using namespace engine;

namespace {

class PointCloudsTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.Play("include open-layout \"Safety review\"\nexpect log \"Obtained waypoints\"");
  }

  static PointCloudReadManager& Reads() { return *PointCloudReadManager::Instance; }

  // A scan that the cache holds and the platform does not list.
  static std::shared_ptr<CADFile> Cached(const std::string& name, const std::string& text) {
    const auto scan = std::make_shared<CADFile>();
    scan->Name = name;
    scan->FileSize = static_cast<int64_t>(text.size());
    // The file is written under the name that the read manager will look for, so no download is
    // needed.
    WriteFile(*Managers::Get<FileCacheManager>()->FileInCache(name), text);
    return scan;
  }
  // SetFile only selects the scan; StartRead takes up that selection, so the two calls belong
  // together. The anchor is returned before its points exist and may be destroyed during the read.
  Ref<SceneObject> Start(std::shared_ptr<CADFile> scan, uint32_t readOneInEvery = 1) {
    Reads().SetFile(std::move(scan), readOneInEvery);
    return Reads().StartRead(true, [this] { ++failures; });
  }
  void Finish() {
    // Waiting is the idle state, reached only when all started reads have ended, whether well or
    // not.
    driver.WaitFor("the reads", [] { return Reads().LoadingState() == LoadState::Waiting; });
  }
  // Gives the x values in the order of the meshes and their points, which is enough to tell the
  // small test scans apart.
  static std::vector<float> XsBelow(const SceneObject& anchor) {
    std::vector<float> xs;
    for (const PointMesh* mesh : anchor.GetAllBelow<PointMesh>())
      for (const ColoredPoint& point : mesh->Renderer().Mesh()->Points()) xs.push_back(point.position.x);
    return xs;
  }

  // Counts only reads begun through Start, as the callback is passed there.
  int failures = 0;
};

TEST_F(PointCloudsTest, ReadsThatOverlapKeepTheirOwnFileSamplingAndAnchor) {
  float reportedSize = 0;
  ApplicationManager::Instance().OnModelLoaded.Set(&Reads(), [&](float size) { reportedSize = size; });
  // All three are started before any is waited for. Keeping one line in two leaves 1 and 3 of this
  // file, while the last one must keep both of its points.
  const auto first = Start(Cached("a.pts", "3\n1 0 0\n2 0 0\n3 0 0\n"), 2);
  const auto dropped = Start(Cached("b.pts", "1\n5 0 0\n"));
  // The name tries to climb out of the cache folder; the resolved path must still lie directly in
  // it.
  const auto last = Start(Cached("../c.pts", "2\n10 0 0\n13 4 12\n"));
  EXPECT_EQ(Reads().PTSPath().parent_path(), Managers::Get<FileCacheManager>()->CachePath());
  // Losing the anchor in the middle of its read must not upset the reads before and after it.
  World::Get().Destroy(dropped);
  Finish();
  EXPECT_THAT(XsBelow(*first), testing::ElementsAre(1, 3));
  EXPECT_THAT(XsBelow(*last), testing::ElementsAre(10, 13));
  EXPECT_EQ(last->LocalPosition(), BaseComponentManager::Instance->SceneryOffset());
  // The diagonal of the last scan: its points differ by 3, 4 and 12, and the root of 9 + 16 + 144
  // is 13.
  EXPECT_NEAR(reportedSize, 13, 1e-4);
}

TEST_F(PointCloudsTest, ReadsWorkAfterAnInvalidFileADeclinedDownloadAndACancel) {
  driver.GetLog().ExpectError("FIRST LINE IS WRONG");
  Start(Cached("words.pts", "abc\n1 2 3\n"));
  program.Play("expect \"First line of words.pts is not a positive integer\"\nclick \"PointCloudError > Close\"");

  const auto large = Cached("large.pts", "1\n");
  // One byte over the limit is enough to bring up the question; the true size of the text plays no
  // part.
  large->FileSize = PointCloudReadManager::LARGE_FILE_SIZE + 1;
  Start(large);
  program.Play("expect \"Large Model Selected*\"\nclick \"Dialogs/Question > Cancel\"");
  Finish();

  const auto good = Cached("good.pts", "1\n7 0 0\n");
  // The same file is started, cancelled and started again, so what is left of the first read must
  // not reach the second anchor.
  const auto cancelled = Start(good);
  Reads().CancelAll();
  const auto anchor = Start(good);
  Finish();
  // One each for the wrong first line, the declined download and the cancelled read.
  EXPECT_EQ(failures, 3);
  EXPECT_THAT(XsBelow(*cancelled), testing::IsEmpty());
  EXPECT_THAT(XsBelow(*anchor), testing::ElementsAre(7));
  program.Play("expect no \"PointCloudProgress\"");
}

TEST_F(PointCloudsTest, AScanIsUndoneAndRedoneAndItsPointsShrinkWithTheTableTop) {
  program.Play("include load-scan 1\nclick \"PointCloudOverlay > Start\"\nwait for \"PointMesh0\"");
  Finish();
  LayoutBehaviour::Instance->Undo();
  program.Play("expect no \"PointMesh0\"");
  LayoutBehaviour::Instance->Redo();
  program.Play("wait for \"PointMesh0\"");
  // Looked up only after the redo, because the undo removed the earlier object and the redo made a
  // new one.
  const MeshRenderer& points = World::Get().FindObject("PointMesh0")->Get<PointMesh>()->Renderer();
  EXPECT_EQ(points.Mesh()->Points().size(), 10'000u);

  const auto size = [&] { return points.SharedMaterial()->GetFloat("_Size"); };
  EXPECT_FLOAT_EQ(size(), 0.04f);
  PointCloudScalingManager::Instance->OnPointSizeSliderValueChanged(20);
  LayoutBehaviour::Instance->TableView(true);
  // The slider and the table view both act on the size, and the change may take some frames, hence
  // the wait.
  driver.WaitFor("smaller points", [&] { return std::abs(size() - 0.01f) < 1e-5f; });
}

TEST_F(PointCloudsTest, YesStartsALargeDownload) {
  const auto large = Cached("large.pts", "1\n");
  large->FileSize = PointCloudReadManager::LARGE_FILE_SIZE + 1;
  Start(large);
  program.Play(R"(click "Dialogs/Question > Yes"
                  expect "large.pts could not be downloaded.*")");  // the platform was asked, and doesn't have it
  Finish();
  EXPECT_EQ(failures, 1);
}

TEST_F(PointCloudsTest, AnotherUsersScanAppearsUnlessTheyRemoveItWhileItIsLookedUp) {
  program.Play("include load-scan 0\nclick \"PointCloudOverlay > Cancel\"");
  // The dialog is cancelled, but the container still names the scan, which gives an id that the
  // platform really lists.
  const Guid scan = Reads().PTSFileContainer()->Id;
  LayoutBehaviour::Instance->Remote().PointCloudAdd(900, scan, 25);
  LayoutBehaviour::Instance->Remote().PointCloudAdd(901, scan, 50);
  // Removes the first of the two at once, while its scan is still being looked up; it must not
  // turn up later.
  LayoutBehaviour::Instance->PointCloudRemove(900);
  program.Play("wait for \"PointMesh0\"\nwait until idle");
  Finish();
  EXPECT_FALSE(BaseComponentManager::Instance->HasInstance(900));

  const Guid unlisted = Guid::New();
  // An id that cannot be found leads to an error message, but the component stays in the layout
  // that is saved.
  LayoutBehaviour::Instance->Remote().PointCloudAdd(902, unlisted, 25);
  program.Play("expect \"*could not be downloaded*\"\nclick \"PointCloudError > Close\"");
  const LayoutPackage saved = BaseComponentManager::Instance->GetUpdatedLayout();
  EXPECT_EQ(saved.ProductionLayout->Components.back()->GUID, unlisted) << "the next presenter must not lose it";
  // Exactly one scan's worth of points: had 900 appeared as well, there would be 20,000.
  EXPECT_EQ(XsBelow(BaseComponentManager::Instance->Owner()).size(), 10'000u);
}

TEST_F(PointCloudsTest, StartLoadsWhatTheOverlayShowsThoughAnotherScanWasAskedForMeanwhile) {
  program.Play("include load-scan 1");
  // Replaces the selected file behind the open overlay. This one has a single point, so the count
  // below tells which scan was loaded.
  Reads().SetFile(Cached("other.pts", "1\n7 0 0\n"), 1);
  program.Play("click \"PointCloudOverlay > Start\"\nwait for \"PointMesh0\"");
  EXPECT_EQ(XsBelow(*World::Get().FindObject("PointMesh0")->Parent()).size(), 10'000u);
}

TEST_F(PointCloudsTest, ACarriedCloudIsFramedAndFollowsUntilAClick) {
  const auto cloud = Start(Cached("box.pts", "2\n0 0 0\n2 6 4\n"));
  Finish();
  SceneObject& carrier = *Template::Get("CloudPositioning")->Make();
  cloud->SetParent(carrier.FindChild("Cloud"));
  SceneObject &frame = *carrier.FindChild("Frame"), &anchor = *carrier.FindChild("CameraAnchor");
  EXPECT_FALSE(frame.Get<MeshRenderer>()->IsEnabled());

  // Reports the cloud as ready, from which point the frame is shown and follows the camera anchor.
  CloudPositioningManager::Instance->OnPointCloudRenderComplete(false);
  anchor.SetAngles({0, 90, 0});
  program.Play("expect angles \"CloudPositioning/Frame\" 0 90 0 within 0.1");
  const Bounds framed = frame.Get<MeshRenderer>()->WorldBounds();
  const Bounds points = cloud->GetBelow<PointMesh>()->Renderer().WorldBounds();
  EXPECT_LT(glm::distance(points.Centre(), Vec3(0, 0, 6)), 0.02f);
  // The file's points span 2, 6 and 4. Reading swaps the last two, giving (2, 4, 6), and the turn
  // by 90 degrees swaps x and z.
  EXPECT_LT(glm::distance(points.Size(), Vec3(6, 4, 2)), 0.05f);
  EXPECT_LT(glm::distance(framed.Size(), points.Size()), 0.05f);

  program.Play("point at 0 9 0\npress trigger");
  // Moved after the click, so a frame that still followed would leave its place.
  anchor.SetPosition({5, 0, 0});
  driver.RunFrames(2);
  EXPECT_LT(glm::distance(frame.Position(), Vec3(0, 0, 6)), 0.02f);
  EXPECT_FALSE(frame.Get<MeshRenderer>()->IsEnabled());
}

TEST_F(PointCloudsTest, TheListHoldsOnlyScansAndAnUnreadableOneIsEmpty) {
  const std::filesystem::path file = program.Home() / "list.dat";
  const std::string list =
      "<ArrayOfNonProcFile><NonProcFile><Name>a.pdf</Name><Type>Document</Type></NonProcFile><NonProcFile>"
      "<Name>b.pts</Name><FileSize>5000000000</FileSize><Type>ScanData</Type></NonProcFile></ArrayOfNonProcFile>";
  // The file does not exist yet, and that must give an empty list rather than an error.
  EXPECT_THAT(PointCloudManager::GetPTSFileXmlList(file), testing::IsEmpty());
  WriteFile(file, list);
  const CADFiles scans = PointCloudManager::GetPTSFileXmlList(file);
  // ASSERT, because the next line would read past the end of an empty list.
  ASSERT_EQ(scans.size(), 1u);
  // More than 32 bits can hold, so the size has to pass through as a 64-bit number.
  EXPECT_EQ(scans[0]->FileSize, 5'000'000'000);
  // Cutting off the last 30 characters leaves the XML unclosed; not even the intact entries may be
  // returned.
  WriteFile(file, list.substr(0, list.size() - 30));
  EXPECT_THAT(PointCloudManager::GetPTSFileXmlList(file), testing::IsEmpty());
}

}  // namespace
