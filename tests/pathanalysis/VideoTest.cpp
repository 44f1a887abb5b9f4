// The controls that ask for a video are disabled, so these tests call their operations.
#include "engine/media/VideoCapture.h"
#include "engine/media/VideoPlayer.h"
#include "media/capture/VideoCaptureManager.h"
#include "pathanalysis/ui/PathAnalysisPageMonitorRecording.h"
#include "pathanalysis/ui/PathAnalysisPageVideoOptions.h"
#include "PathsTest.h"

namespace {

using namespace brindlow;

// Carries the steps that the tests share. StartWithVideo sets up a capture and starts recording,
// WaitForFootage holds until it has taken something, RecordWithVideo goes on to the review page,
// and WaitForPicture holds until the player has a frame to show.
class PathVideoTest : public PathsTest {
 protected:
  PathVideoTest() { program.Play("video size 320 180"); }

  static PathAnalysisPageVideoOptions& Options() { return *Panel().VideoOptionsPanel(); }

  // Needs a recording that was started with video: the current capture manager is null otherwise,
  // and it is dereferenced here.
  void WaitForFootage() {
    driver.WaitFor(
        "the capture", [] { return Paths().Videos().CurrentVideoCaptureManager()->Progress() > 0; }, 60);
    driver.RunFrames(4);  // few: each is drawn for the video
  }

  // Both settings come before the start, because they apply to the next recording and not to one
  // that runs.
  static void StartWithVideo(bool hasSound) {
    Paths().Videos().SetCaptureAudioInVideoRecordings(hasSound);
    Paths().Videos().SetCaptureVideoNextRecording(true);
    Paths().StartNewUserTransformRecording();
  }

  // Returns the definition under review. The expected 2:30.000 is the 150 seconds at which
  // ARecordingEndsWithTheLongestVideo sees a recording end by itself.
  Definition RecordWithVideo(bool hasSound = false) {
    StartWithVideo(hasSound);
    program.Play("expect \"Maximum Time: 2:30.000\"");
    WaitForFootage();
    Panel().Owner().GetBelow<PathAnalysisPageMonitorRecording>()->OnCompleteRecordingButtonPressed();
    program.Play("wait for \"Review Recorded Path\" 60");
    return Overview().CurrentPathAnalysisDefinition();
  }

  // Being prepared isn't enough: after the scrubber is moved the player may still be seeking, so
  // both are asked.
  void WaitForPicture() {
    const auto& player = *Overview().Owner().Get<engine::VideoPlayer>();
    driver.WaitFor(
        "the video", [&] { return player.IsPrepared() && !player.IsSeeking(); }, 60);
  }
};

TEST_F(PathVideoTest, ASaveWaitsForTheUploadAndTheVideoPlaysFromThePlatform) {
  OpenPanel();
  const Definition recording = RecordWithVideo();
  WaitForPicture();
  // Slows the platform's answers, so that the upload is still under way when IsUploadingVideos is
  // asked straight after the button.
  program.Platform().SetSwitch("delay", "300");
  driver.SetLockstep(false);
  Overview().OnSaveButtonPressed();
  EXPECT_TRUE(Paths().Videos().IsUploadingVideos());
  ASSERT_TRUE(Save());
  // A copy, since it is used again after the pages have been closed and reopened.
  const PathVideo stored = *Stored().at(0)->PathVideos.value().at(0);
  EXPECT_EQ(stored.Name, "Head View");
  EXPECT_FALSE(stored.PathVideoGUID.IsEmpty());

  program.Play("click \"PathMessage > Close\"\nclick \"Review paths\"\nclick \"Recording: Path 1\"");
  WaitForPicture();
  EXPECT_TRUE(std::filesystem::exists(PathAnalysisVideos::GetFilePathForPathVideo(stored)));
  program.Play("slide Scrub to 0.3");
  WaitForPicture();
  program.Play("picture video\nclick ChangeView\nexpect PathRow");

  // No view has been switched on in this test, so Film has nothing to record and answers with an
  // error. The loop in AVideoOfThePlaybackMovesTheRealComponentAndPutsItBack switches one on
  // first.
  Panel().ShowVideoOptionsPanel();
  program.Play("picture options\nclick Film\nexpect \"Invalid Video Type\"");
}

TEST_F(PathVideoTest, FailedTransfersAreToldAndTheRecordingStays) {
  OpenPanel();
  const Definition recording = RecordWithVideo();
  // The failures below are wanted, so their log lines must be allowed before the first request
  // fails.
  driver.GetLog().AllowError("500");
  driver.GetLog().AllowError("InternalServerError");
  program.Platform().SetSwitch("fail-every", "1");
  Overview().OnSaveButtonPressed();
  program.Play("wait for \"Video Upload Error\" 60");
  // The list exists but is empty, unlike that of a recording without a video, which is null. The
  // recording still counts as unsaved.
  EXPECT_TRUE(recording->PathVideos->empty());
  EXPECT_EQ(Paths().UnsavedPathRecordingsCount(), 1);

  // This id is new, so the platform holds no such video, and the failing switch is still on as
  // well.
  recording->PathVideos->push_back(std::make_shared<PathVideo>(PathVideo{.PathVideoGUID = engine::Guid::New()}));
  Paths().DisplayPathAnalysisDefinitionOverview(recording, false);
  program.Play("wait for \"Video Download Error\" 60\nexpect PathRow\nexpect no ChangeView");
}

TEST_F(PathVideoTest, ARecordingEndsWithTheLongestVideo) {
  OpenPanel();
  program.Play("stand at 300 0 300\nlook at 600 80 600");  // at nothing, so that its frames are quickly drawn
  StartWithVideo(false);
  // Fetched while the recording runs, to be asked half a second before the limit of 150 seconds.
  // Nobody presses a button after that: the review page has to come by itself.
  const auto group = PathRecordingManager::Instance->CurrentGroup();
  program.Play("wait 149.5");
  EXPECT_TRUE(group->HasRecordersInProgress());
  program.Play("wait for \"Review Recorded Path\" 60");
  EXPECT_NEAR(Overview().PathDuration(), 150, 0.1);
  WaitForPicture();
}

// The recording goes on without its video, and is not cut at the longest video's length.
TEST_F(PathVideoTest, AFailedCaptureIsToldAndTheRecordingGoesOn) {
  OpenPanel();
  driver.GetLog().AllowError("Recording failed");
  StartWithVideo(false);
  WaitForFootage();
  // Reports the failure to the capture directly, once footage exists, so that it strikes in the
  // middle of a recording.
  Paths().Videos().CurrentVideoCaptureManager()->Owner().GetBelow<engine::VideoCapture>()->OnError("the disk is full");
  program.Play("wait for \"Recording Error\" 60\nexpect \"Video Processing Failed\"\nclick \"PathError > Close\"");
  EXPECT_TRUE(Paths().IsRecordingInProgress());
  // The failure also turns the setting off, so the next recording won't ask for a video.
  EXPECT_FALSE(Paths().Videos().CaptureVideoNextRecording());
  const Definition recording = Complete();
  Keep();
  EXPECT_FALSE(recording->PathVideos);
}

TEST_F(PathVideoTest, AVideoOfThePlaybackMovesTheRealComponentAndPutsItBack) {
  OpenPanel();
  Paths().Videos().SetCaptureAudioInVideoRecordings(false);
  engine::SceneObject& trolley = Component(kTrolley).Owner();
  const engine::Vec3 start = trolley.Position(), end = start + engine::Vec3(1, 0, 0);
  Paths().StartNewUserTransformRecording();
  // Tracking starts after the recording and before the move, so the move of one unit falls within
  // the recorded frames.
  Component(kTrolley).SetTracking(true);
  trolley.SetPosition(end);
  driver.RunFrames(8);
  Paths().StopRecorderGroup(false);
  const Definition recording = Overview().CurrentPathAnalysisDefinition();
  Keep();

  Paths().DisplayPathAnalysisDefinitionOverview(recording, false);
  Options().RecordVideo();
  driver.RunFrames(1);
  // Half of the one unit moved: below it, the playback has taken the trolley back towards its
  // start, although it stood at the end before.
  EXPECT_LT(glm::distance(trolley.Position(), start), 0.5f);
  Options().OnCancelRecordingVideoButtonPressed();
  driver.RunFrames(2);
  EXPECT_LT(glm::distance(trolley.Position(), end), 1e-5f);
  EXPECT_FALSE(Paths().Videos().CurrentVideoCaptureManager());
  // Saving after a cancelled capture must not leave even an empty list behind.
  Paths().SavePathAnalysisDefinitionToLayout(recording);
  EXPECT_FALSE(recording->PathVideos);

  for (const char* view : {"HeadView", "ExternalView"}) {
    Paths().DisplayPathAnalysisDefinitionOverview(recording, false);
    Panel().ShowVideoOptionsPanel();
    program.Play(
        fmt::format("switch on {}\nclick Film\nwait for KeepRecording 60\nwait until gone PathProgress", view));
    // A finished video has to put the trolley back just as a cancelled one does.
    EXPECT_LT(glm::distance(trolley.Position(), end), 1e-5f);
    program.Play("click PageBack\nclick \"PathQuestion > Yes\"\nclick \"PathMessage > Close\"");
  }
  ASSERT_TRUE(Save());
  Paths().DisplayPathAnalysisDefinitionOverview(recording, false);
  program.Play(
      "wait until gone VideoDownload 60\nclick ChooseVideo\nexpect \"VideoRow > Head View\"\nclick \"VideoRow > "
      "External View 1\"");
  WaitForPicture();
  // Both videos belong to the one stored recording, so filming twice must not have stored it
  // twice.
  EXPECT_EQ(Stored().size(), 1u);
}

}  // namespace
