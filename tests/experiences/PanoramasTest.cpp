/*
 * Tests panoramas from package to sky: reading point lists, unpacking, showing pictures and
 * videos, moving between points, and reporting failures. The first tests call the reading
 * functions directly on temporary folders. The PanoramasTest fixture starts the viewer, writes a
 * package where the file cache looks for it, and loads its record as if a person had chosen it.
 * What is shown is judged by the name of the sky's material and by the colours a temporary camera
 * sees in four directions.
 */
#include <gmock/gmock.h>

#include "../support/SampleVideo.h"
#include "../support/TempFolder.h"
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "engine/data/Zip.h"
#include "engine/math/Math.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Surroundings.h"
#include "experiences/panoramas/PanoramicManager.h"
#include "experiences/panoramas/PanoramicVideoManager.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "viewer/VRStart.h"
#include "web/cache/FileCacheManager.h"
#include "web/cache/PanoramaFolder.h"
#include "web/records/PanoramicRecords.h"

namespace brindlow {
namespace {

namespace fs = std::filesystem;
using engine::Vec3;
using Entries = std::map<std::string, std::string>;

void WritePackage(const fs::path& file, const Entries& entries) {
  engine::ZipWriter zip;
  for (const auto& [name, content] : entries) zip.Add(name, content);
  engine::WriteFile(file, engine::AsText(zip.Finish()));
}

std::shared_ptr<CADFile> RecordOf(const std::string& name) {
  PanoramicFile panorama;
  panorama.Name = name;
  return CADFileFromPanoramic(panorama);
}

TEST(PointList, EveryLineBecomesAPointAndFaultyOnesTellWhy) {
  const TempFolder home;
  const fs::path folder = home / "Tour";
  fs::create_directories(folder);
  // The last of these lies beside the tour's folder, so the cases can check that a list does not
  // reach files outside it.
  for (const char* name : {"a.jpg", "b.mp4", "c.MP4", "../secret.jpg"}) engine::WriteFile(folder / name, "x");
  // Entries may be split by tabs or commas. The third and fourth are x and z, the height after
  // them is ignored, and the eighth is the turn, which videos don't take over. A point without a
  // name is still read and shows a message in its place. Quotes don't protect a comma, so "Gate,
  // east" makes one entry too many. Where the position is unknown, the line's number stands in for
  // all three coordinates, which keeps faulty points apart. Lines are counted after the header.
  const struct {
    std::string line, name;
    Vec3 position;
    float turn = 0;
    bool isRead = false, isVideo = false;
  } cases[] = {
      {"1,\"Gate\"\t1.5,-2e1,9,1,2,30,files/a.jpg", "Gate", {1.5f, 0, -20}, 30, true},
      {"2,,0,1,0,x,0,30,b.mp4", "No Media name on Line #2", {0, 0, 1}, 0, true, true},
      {"3,Loud,0,1,0,0,0,0,c.MP4", "Loud", {0, 0, 1}, 0, true, true},
      {"", "Incorrect entry count in Line #4.", Vec3(4)},
      {"5,\"Gate, east\",0,1,0,0,0,0,a.jpg", "Incorrect entry count in Line #5.", Vec3(5)},
      {"6,Gate,0,1,0,0,0,0,", "Incorrect entry count in Line #6.", Vec3(6)},
      {"7,Gate,NaN,1,0,0,0,30,a.jpg", "Could not read position #7", Vec3(7)},
      {"8,Gate,0,1,0,0,0,0,absent.jpg", "Couldn't find Media #8", {0, 0, 1}},
      {"9,Gate,0,1,0,0,0,0,../secret.jpg", "Couldn't find Media #9", {0, 0, 1}},
      {"10,Gate,0,1,0,0,0,0," + (home / "secret.jpg").string(), "Couldn't find Media #10", {0, 0, 1}},
  };
  std::string text = "header\r\n";
  for (const auto& one : cases) text += one.line + "\r\n";
  // The same list in UTF-16, low byte first, with its byte order mark. A zero byte after each
  // character is enough because the text is plain ASCII.
  std::string wide = "\xFF\xFE";
  for (const char character : text) wide += {character, '\0'};
  for (const std::string& content : {text, wide}) {
    engine::WriteFile(folder / "points.csv", content);
    const std::vector<PanoramicPoint> points = ReadPointList(folder / "points.csv", folder);
    ASSERT_EQ(points.size(), std::size(cases));
    for (size_t i = 0; i < points.size(); ++i) {
      SCOPED_TRACE(cases[i].line);
      EXPECT_EQ(points[i].Name, cases[i].name);
      EXPECT_EQ(points[i].Position, cases[i].position);
      EXPECT_EQ(points[i].Rotation.z, cases[i].turn);
      EXPECT_EQ(points[i].SuccessfullyRead, cases[i].isRead);
      EXPECT_EQ(points[i].Type == PanoramicPoint::MediaType::Video, cases[i].isVideo);
    }
  }
}

TEST(PanoramaPackage, ReplacesOnlyItsOwnFolderAndOnlyWhenItIsWhole) {
  const TempFolder home;
  const fs::path cache = home / "cache";
  fs::create_directories(cache / "Hall.export");
  engine::WriteFile(cache / "Hall.export/old.csv", "x");
  // Without the ending these names are empty, "." and "..", which would make the cache itself or
  // its parent the folder to replace.
  for (const char* name : {".exp", "..exp", "...exp"}) {
    WritePackage(cache / name, {{"points.csv", "x"}});
    EXPECT_THROW(ExtractPanorama(cache / name), engine::DataError) << name;
  }
  const fs::path package = cache / "Hall.export.exp";
  // One entry points out of the folder, so the whole package is refused, and the earlier contents
  // must still be there.
  WritePackage(package, {{"points.csv", "x"}, {"../escaped", "x"}});
  EXPECT_THROW(ExtractPanorama(package), engine::DataError);
  EXPECT_FALSE(fs::exists(cache / "escaped"));
  EXPECT_TRUE(fs::exists(cache / "Hall.export/old.csv"));

  // The list may lie in a subfolder, and the hidden file with a similar name must not be taken for
  // it.
  WritePackage(package, {{"tour/points.csv", "x"}, {"__attributes/tour/._points.csv", "x"}});
  EXPECT_EQ(ExtractPanorama(package), cache / "Hall.export/tour/points.csv");
  EXPECT_FALSE(fs::exists(cache / "Hall.export/old.csv"));
  // The name holds a dot of its own, which must not be cut off like a file ending.
  EXPECT_EQ(PanoramicFileFromCADFile(*RecordOf("Hall.export"))->Name, "Hall.export");
}

TEST(PanoramicVideo, TimesAreMinutesAndRoundedSeconds) {
  EXPECT_EQ(PanoramicVideoManager::TimeText(125.4), "02:05");
  // Rounding comes before the split into minutes, or this would read 00:60.
  EXPECT_EQ(PanoramicVideoManager::TimeText(59.6), "01:00");
}

class PanoramasTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.Play("click \"Work on your own\"\nwait for Viewer 30\nwait until idle");
  }

  void Open(const std::string& name, const Entries& entries) {
    const auto record = RecordOf(name);
    // With the package already in its place in the cache, and its size in the record, loading
    // needs no download.
    const fs::path package = *Managers::Get<FileCacheManager>()->FileInCache(record->Name);
    WritePackage(package, entries);
    record->FileSize = static_cast<int64_t>(fs::file_size(package));
    VRStart::Instance->LoadModel(record, nullptr);
  }
  void WaitForSky(const std::string& name) {
    // The sky's material bears the name of the point shown. There may be no sky at first, so that
    // is asked before the name.
    driver.WaitFor(
        name, [&] { return Sky() && Sky()->Name() == name; }, 30);
    // Lets the change settle before colours or positions are checked.
    driver.Wait(1);
  }
  void Display(int point) {
    // Counts from 0 in the order of the list, faulty points included.
    PanoramicManager::Instance->DisplayWaypoint(*WaypointsManager::Instance->ShownWaypoints()[point]);
  }
  static const std::shared_ptr<engine::Material>& Sky() { return engine::Surroundings::Active().sky; }

  // The strongest channel of the sky at this heading, well above the markers and panels.
  static char ColourAt(float degrees) {
    engine::SceneObject* eye = engine::World::Get().Create("Eye");
    eye->SetPose({0, 50, 0}, engine::FromAngles({-10, degrees, 0}));
    const engine::Color32 seen = eye->Add<engine::Camera>()->TakePicture({16, 16}).At(8, 8);
    // Removed at once, so that the extra camera takes no part in later frames.
    engine::World::Get().DestroyNow(eye);
    // White is tested first, since it would also pass as red. A dark or unclear pixel gives '?',
    // which matches no expected string.
    return seen.r > 200 && seen.g > 200 ? 'w' : seen.r > 200 ? 'r' : seen.g > 200 ? 'g' : seen.b > 200 ? 'b' : '?';
  }
  // The middle of each quarter, from left to right with heading 0 at the picture's centre.
  static std::string Around() { return {ColourAt(-135), ColourAt(-45), ColourAt(45), ColourAt(135)}; }

  static std::string RedGreenBlueWhite() {
    constexpr engine::Color32 kColours[] = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}, {255, 255, 255, 255}};
    engine::Image image(64, 32);
    for (int y = 0; y < 32; ++y)
      for (int x = 0; x < 64; ++x) image.At(x, y) = kColours[x / 16];
    return std::string(engine::AsText(image.EncodePng()));
  }
};

TEST_F(PanoramasTest, PicturesAreNotMirroredAndTurnedOnlyAsTheListSays) {
  // A copy of the pointer, which keeps the room's sky alive for the comparison at the end.
  const auto room = Sky();
  // Named like the experience that the waypoints' manager would load otherwise.
  Open("Waypoints",
       {{"a.png", RedGreenBlueWhite()},
        {"p.csv", "header\n1,Lost,9,9,0,0,0,0,b.png\n2,Plain,1,2,0,0,0,0,a.png\n3,Turned,3,4,0,20,40,90,a.png"}});
  WaitForSky("Plain");
  EXPECT_EQ(Around(), "rgbw");
  // Weak, so that the test itself doesn't keep the picture in memory.
  const std::weak_ptr<engine::Texture> first = Sky()->MainTexture();
  // The first point's picture is missing, so the viewer stays at "Plain" and the panel tells why.
  Display(0);
  program.Play("wait 1\nexpect position @head 1 1.6 2 within 0.3\nexpect \"WaypointsPanel > Couldn't find Media #1\"");
  Display(2);
  WaitForSky("Turned");
  // The turn of 90 moves the picture round by one quarter, so white comes first. The 20 and 40 in
  // the list have no effect.
  EXPECT_EQ(Around(), "wrgb");
  EXPECT_TRUE(first.expired());

  VRStart::Instance->ShowModelSelection();
  driver.WaitFor("the room", [&] { return Sky() == room; });
  EXPECT_FALSE(ApplicationManager::Instance().IsInPanoramic());
  // The panorama's trigger handling must be gone too, or presses would still act on it in the
  // room.
  EXPECT_FALSE(GestureManager::Instance->PrimaryControllerGestureHandler()->TriggerPressedHasSubscriptions());
}

TEST_F(PanoramasTest, APointChosenDuringATeleportIsShownAtItsOwnPlace) {
  Open("Three", {{"a.png", RedGreenBlueWhite()},
                 {"p.csv", "header\n1,A,0,0,0,0,0,0,a.png\n2,B,3,0,0,0,0,0,a.png\n3,Far,-60,80,0,0,0,0,a.png"}});
  WaitForSky("A");
  Display(1);
  // The move to B has begun but not ended. The later choice must win for the picture, the place
  // and the panel alike.
  driver.Wait(0.06f);  // within the fade
  Display(2);
  WaitForSky("Far");
  program.Play("expect position @head -60 1.6 80 within 0.3\nexpect near @head WaypointsPanel within 2");
}

TEST_F(PanoramasTest, MixedRealityPausesForAPanorama) {
  MixedRealityManager::Instance->SetMixedRealityState(true);
  Open("One", {{"a.png", RedGreenBlueWhite()}, {"p.csv", "header\n1,A,1,2,0,0,0,0,a.png"}});
  WaitForSky("A");
  EXPECT_EQ(engine::Camera::Main()->Background(), engine::CameraBackground::Sky);
  // The scenery of the virtual room must not stand in the panorama.
  program.Play("expect position @head 1 1.6 2 within 0.3\nexpect no Visuals/North");
  VRStart::Instance->ShowModelSelection();
  // Mixed reality was paused, not ended, so leaving the panorama turns it on again by itself.
  driver.WaitFor("the real room", [] { return MixedRealityManager::IsOn(); });
  driver.Wait(1);
  EXPECT_EQ(engine::Camera::Main()->Background(), engine::CameraBackground::Color);
  MixedRealityManager::Instance->SetMixedRealityState(false);
  program.Play("expect Visuals/North");
  // The panorama's sky must not be left behind when the virtual surroundings return.
  EXPECT_NE(Sky()->Name(), "A");
}

TEST_F(PanoramasTest, AVideoIsTheSkyAndRewindsFrameByFrame) {
  const TempFolder folder;
  ASSERT_EQ(SampleVideo::Write(folder / "v.mp4"), "");
  // The video plays by the real clock, so the driver has to keep pace with it until the last frame
  // has been seen.
  driver.SetRealTime(true);
  Open("Film", {{"v.mp4", engine::ReadFile(folder / "v.mp4")}, {"p.csv", "header\n1,Film,0,0,0,0,0,0,v.mp4"}});
  driver.WaitUntilShown("VideoPanel > 00:02", 30);
  auto& video = *engine::World::Get().Find<PanoramicVideoManager>();
  auto& player = *video.Owner().Get<engine::VideoPlayer>();
  video.LastFrame();
  driver.WaitFor(
      "the bright last frame", [] { return ColourAt(0) == 'w'; }, 30);
  video.Scrub(5);
  // Scrubbing to 5 seconds goes past the end of the two-second film and stops at its last frame,
  // 59.
  EXPECT_EQ(player.Frame(), 59);

  driver.SetRealTime(false);
  player.SetFrame(12);
  std::set<int64_t> frames;
  video.Rewind();
  // Notes the frame at each check until it is 0. Inserting a frame seen before changes nothing, so
  // the set holds the distinct frames passed.
  driver.WaitFor("the start", [&] { return *frames.insert(player.Frame()).first == 0; });
  // The starting frame may or may not have been seen before the first step, so it is left out.
  frames.erase(12);
  EXPECT_THAT(frames, testing::ElementsAre(0, 10, 11));
}

TEST_F(PanoramasTest, FailuresAreToldAndCloseTheProgressPanel) {
  const auto expectError = [&](const std::string& text) {
    driver.WaitUntilShown("Dialogs/Error > " + text, 30);
    // The dialog must be closed and the selection shown again before the next load can begin
    // cleanly.
    program.Play("expect no Dialogs/Progress\nclick \"Dialogs/Error > Close\"");
    VRStart::Instance->ShowModelSelection();
    driver.Wait(1);
  };
  // These errors are expected in the log here and would otherwise fail the test.
  program.Play("allow error \"[WebServer]\"\nallow error \"Failed to download\"");
  // This record has no package in the cache, so it has to be downloaded, and that fails.
  VRStart::Instance->LoadModel(RecordOf("Unknown"), nullptr);
  expectError("Unknown.exp could not be downloaded.*");
  // The list has a header but no points.
  Open("Empty", {{"p.csv", "header\n"}});
  expectError("*names no picture or video*");
  // The file exists and its name ends like a picture's, so the failure shows only when it is
  // decoded.
  Open("Noise", {{"a.png", "noise"}, {"p.csv", "header\n1,A,0,0,0,0,0,0,a.png"}});
  expectError("The picture a.png can't be read.");
}

}  // namespace
}  // namespace brindlow
