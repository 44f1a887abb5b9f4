/*
 * Runs video, audio, picture and panorama captures in a live program and checks their files,
 * messages and side effects. Captures need frames to proceed, so a test asks the manager for one,
 * attaches its handlers at once and then waits for the end. Voice chat is shared by all recorders:
 * it is off while one of them records and must be on again after the last, however that one ended.
 * Further fixtures take away the microphone or the codecs, and the closing tests follow a panorama
 * to the platform, including refused uploads.
 */
#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "engine/sound/Microphone.h"
#include "engine/sound/MicrophoneRecording.h"
#include "engine/ui/RectTransform.h"
#include "media/capture/MediaCaptureManager.h"
#include "media/capture/PanoramicCapture.h"
#include "media/IVoiceChat.h"
#include "media/playback/VideoPlaybackViewModel.h"
#include "MediaTest.h"
#include "shell/ApplicationManager.h"
#include "shell/UnsavedWork.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/MessagePanelViewModel.h"

using namespace brindlow;
using namespace engine;
namespace fs = std::filesystem;

namespace {

struct VoiceChat : Component, IVoiceChat {
  void SetMicrophoneMuted(bool) override {}
  void DisableVoiceChat() override { isOn = false; }
  void EnableVoiceChat() override { isOn = true; }
  bool isOn = true;
};

class CaptureTest : public MediaTest {
 protected:
  void SetUp() override {
    MediaTest::SetUp();
    Renderer::Get()->SetQuality({.samples = 1, .shadowDistance = 0});
    media = &Make<MediaCaptureManager>("MediaCapture");
    // The captures reach voice chat through this global pointer, so the stand-alone object here
    // shows whether they switched it.
    IVoiceChat::Instance = chat = World::Get().Create("Chat")->Add<VoiceChat>();
    driver.RunFrames(2);
  }

  struct Video {
    Ref<VideoCaptureManager> capture;
    // Shared with the handler, so the name arrives in every copy of Video and can still be read
    // after the recorder is destroyed. It stays empty if no file is reported.
    std::shared_ptr<fs::path> file = std::make_shared<fs::path>();
  };
  Video RecordVideo(double seconds, double timeout = 100) {
    const Video video{media->RecordVideo(seconds, timeout, true)};
    video.capture->Owner().Get<VideoCapture>()->SetFrameSize({320, 180});
    // Attached before another frame runs, so a short recording cannot finish unheard.
    video.capture->OnVideoRecordedWithFilename.Add(nullptr, [file = video.file](fs::path name) { *file = name; });
    return video;
  }
  void Finish(const Video& video) {
    // Returns on success and on failure alike; the caller tells them apart by the error message.
    WaitFor("the video", [&] { return !video.capture->IsRecording(); });
  }

  void HearTone() {
    // The handler owns a share of the counter, so it stays valid even if a late call comes after
    // this function has returned. It is atomic so that sound may arrive on another thread.
    const auto heard = std::make_shared<std::atomic<size_t>>();
    const auto shared = Microphone::Open();
    shared->Heard.Add([heard](std::span<const float> samples) { *heard += samples.size(); });
    WaitFor("the tone", [&] { return *heard > Sound::kRate; });
  }

  // Sets a field that has no accessor, through the offset recorded for its name in the class
  // description. Nothing checks the cast, so Value must be exactly the field's type, which is why
  // the caller builds a Ref explicitly.
  template <class Class, class Value>
  static void SetField(Class& component, std::string_view name, Value value) {
    *reinterpret_cast<Value*>(reinterpret_cast<std::byte*>(&component) + Class::kClass.Find(name)->offset) = value;
  }
  PanoramicCapture& MakePanoramicCapture() {
    auto& capture = *World::Get().Create("Panorama")->Add<PanoramicCapture>();
    auto& panel = Make<MessagePanelViewModel>("MessagePanel");
    // Hidden at first, so that a message seen later was put up by the capture.
    panel.Owner().SetActive(false);
    SetField(capture, "informationPanel", Ref<MessagePanelViewModel>(&panel));
    return capture;
  }

  MediaCaptureManager* media = nullptr;
  VoiceChat* chat = nullptr;
};

TEST_F(CaptureTest, TheFirstManagerStaysRegistered) {
  // A Ref turns false once its object is destroyed, which shows that the second manager removed
  // itself.
  const Ref<MediaCaptureManager> second = &Make<MediaCaptureManager>("MediaCapture");
  driver.RunFrames(2);
  EXPECT_FALSE(second);
  EXPECT_EQ(ApplicationManager::Instance().MediaCaptureManager(), media);
}

TEST_F(CaptureTest, TheKeyboardIsNotInThePicture) {
  const KeyboardViewModel& keyboard = *ApplicationManager::Instance().KeyboardVM();
  SceneObject* field = Template::Get("PanelTextField")->Make();
  field->Get<InputFieldSelectBehaviour>()->OnPointerClick({});
  ASSERT_TRUE(keyboard.IsShowing());
  media->RecordImage(1);
  // Checked without running a frame: the request itself has to hide the keyboard.
  EXPECT_FALSE(keyboard.Owner().IsActive());
}

TEST_F(CaptureTest, EachRecorderDeletesItsOwnVideoAndThoseOfEarlierRuns) {
  const fs::path leftOver = TemporaryVideos::Folder() / "Video-999999999-old.mp4";
  fs::create_directories(leftOver.parent_path());
  WriteFile(leftOver, "old");

  // Two recorders overlap, so ending the brief one must neither turn voice chat on nor touch the
  // longer one's recording.
  const Video brief = RecordVideo(0.3), longer = RecordVideo(1000);
  EXPECT_EQ(media->NumberOfActiveVideoRecorders(), 2);
  Finish(brief);
  EXPECT_EQ(brief.capture->Progress(), 1);
  ASSERT_TRUE(fs::exists(*brief.file));
  EXPECT_FALSE(chat->isOn) << "one still records";

  // A video lasts as long as its recorder: destroying the recorder deletes the file.
  World::Get().DestroyNow(&brief.capture->Owner());
  EXPECT_FALSE(fs::exists(*brief.file));
  EXPECT_FALSE(fs::exists(leftOver));

  longer.capture->StopRecordingVideo();
  // Stopping twice must do no more than stopping once.
  longer.capture->StopRecordingVideo();
  Finish(longer);
  EXPECT_EQ(longer.capture->RecordingErrorMessage(), "");
  EXPECT_GT(fs::file_size(*longer.file), 1000u);
  EXPECT_TRUE(chat->isOn);
  EXPECT_EQ(media->NumberOfActiveVideoRecorders(), 0);
}

TEST_F(CaptureTest, FailedVideosSayWhyAndGiveVoiceChatBack) {
  const auto expectFailure = [&](const Video& video, const char* message) {
    Finish(video);
    EXPECT_EQ(video.capture->RecordingErrorMessage(), message);
    EXPECT_TRUE(video.file->empty());
    EXPECT_TRUE(chat->isOn);
  };
  driver.GetLog().ExpectError("Recording can't start");
  fs::create_directories(TemporaryVideos::Folder().parent_path());
  // A plain file where the folder should be keeps the folder from being created, so recording
  // fails at its start. It is removed again below for the cases that need the folder.
  WriteFile(TemporaryVideos::Folder(), "a file in the folder's place");
  expectFailure(RecordVideo(1), "Failed To Start Recording");
  fs::remove(TemporaryVideos::Folder());

  const Video emptied = RecordVideo(0.2);
  auto* encoder = emptied.capture->Owner().Get<VideoCapture>();
  // Empties the file once the encoder has finished, so the encoding succeeds but its result is
  // unusable.
  encoder->OnComplete.Add(nullptr, [encoder] { WriteFile(encoder->LastVideoFile(), ""); });
  expectFailure(emptied, "Video Processing Failed");

  const Video unfinished = RecordVideo(0.2, 0.1);
  // With its handlers gone, the encoder's end reaches nobody, and the timeout of 0.1 has to finish
  // the recording.
  unfinished.capture->Owner().Get<VideoCapture>()->OnComplete.Clear();
  expectFailure(unfinished, "Video Processing Timed Out");
}

TEST_F(CaptureTest, ClearingEndsEveryCaptureWithoutAResult) {
  const Video video = RecordVideo(1000);
  // Keeps the state and not the manager, because clearing destroys the manager while the result is
  // still to be read.
  const auto audio = media->RecordAudio(1000)->SharedState();
  WaitFor("the recording", [&] { return video.capture->Progress() > 0; });
  // Requested and cleared without a frame in between, so the picture must never be reported.
  media->RecordImage(1)->OnImageRecorded.Add(nullptr, [](auto) { ADD_FAILURE() << "a picture was reported"; });
  media->ClearCurrentMediaCaptureManagers();
  program.Play("wait until idle");
  EXPECT_TRUE(media->Owner().Children().empty());
  EXPECT_FALSE(audio->isRecording);
  EXPECT_EQ(media->NumberOfActiveVideoRecorders(), 0);
  EXPECT_TRUE(chat->isOn);
  // The unfinished video must leave no file behind either.
  EXPECT_TRUE(fs::is_empty(TemporaryVideos::Folder()));
  EXPECT_FALSE(World::Get().FindObject("RecordingCamera", Reach::InactiveToo));
}

TEST_F(CaptureTest, AudioIsTrimmedToWhatWasSaid) {
  AudioCaptureManager* silent = media->RecordAudio(30);
  const auto silentState = silent->SharedState();
  // Stopped at once, before any tone could be recorded.
  silent->StopRecordingAudio();
  WaitFor("the silent recording", [&] { return !silentState->isRecording; });
  EXPECT_EQ(silentState->errorMessage, "No Audio Recorded");
  program.Play("wait until idle");

  const Ref<AudioCaptureManager> capture = media->RecordAudio(100);
  EXPECT_FALSE(chat->isOn);
  SoundData recorded;
  capture->OnAudioRecorded.Add(nullptr, [&](const Bytes& wav, auto) { recorded = SoundData::Decode(wav); });
  HearTone();
  capture->StopRecordingAudio();
  // The manager destroys itself after reporting, so waiting for its end also ensures that the
  // handler has filled the sound.
  WaitFor("the manager's end", [&] { return !capture; });
  EXPECT_EQ(recorded.rate, 44100);
  // More than the tone was recorded, and trimming leaves about half a second: 22050 samples at
  // this rate, give or take 441.
  EXPECT_NEAR(static_cast<double>(recorded.Length()) / 44100, 0.5, 0.01);
  EXPECT_TRUE(chat->isOn);
}

TEST_F(CaptureTest, ASlowMicrophoneIsRecordedAtItsOwnRate) {
  constexpr int kSlowRate = 16000;
  MicrophoneRecording recording(kSlowRate, 100);
  HearTone();
  SoundData sound = recording.Take();
  sound.TrimSilence(0.005f, SoundData::Ends::Both);
  EXPECT_EQ(sound.rate, kSlowRate);
  // The length shows whether rate and samples agree: half a second at 44100 labelled as 16000
  // would count as about 1.38 seconds.
  EXPECT_NEAR(static_cast<double>(sound.Length()) / kSlowRate, 0.5, 0.01);
}

struct NoMicrophoneTest : CaptureTest {
  // The constructor runs before SetUp, so the variable is in place when the scene is set up.
  NoMicrophoneTest() { setenv("SDL_AUDIODRIVER", "none", 1); }
};

TEST_F(NoMicrophoneTest, AudioFailsAndVideoGoesWithout) {
  const auto audio = media->RecordAudio(30)->SharedState();
  WaitFor("the audio's end", [&] { return !audio->isRecording; });
  EXPECT_EQ(audio->errorMessage, "No Audio Recorded");
  program.Play("expect log \"There are no microphones!\"");

  // A missing microphone ends an audio capture with an error but only leaves a video without
  // sound.
  const Video video = RecordVideo(0.5);
  Finish(video);
  EXPECT_EQ(video.capture->RecordingErrorMessage(), "");
  EXPECT_GT(fs::file_size(*video.file), 1000u);
  EXPECT_TRUE(chat->isOn);
}

struct NoCodecsTest : CaptureTest {
  NoCodecsTest() {
    setenv("GST_PLUGIN_SYSTEM_PATH_1_0", "", 1);
    // GStreamer remembers found plugins in its registry file. A separate one in the test's home
    // keeps an earlier list from being used and leaves the user's own alone.
    setenv("GST_REGISTRY_1_0", (program.Home() / "registry").c_str(), 1);
  }
};

TEST_F(NoCodecsTest, RecordingAndPlayingEndWithAMessage) {
  driver.GetLog().ExpectError("no H.264 encoder is installed");
  const Video video = RecordVideo(1);
  Finish(video);
  EXPECT_EQ(video.capture->RecordingErrorMessage(), "Failed To Start Recording");
  EXPECT_TRUE(chat->isOn);

  driver.GetLog().ExpectError("can't be played");
  WriteFile(program.Home() / "video.mp4", "never read");
  Make<VideoPlaybackViewModel>("VideoPlayback", &Make<RectTransform>("Board").Owner())
      .Show(program.Home() / "video.mp4");
  WaitFor("the message", [&] { return driver.IsShown("This video can't be played."); });
}

TEST_F(CaptureTest, AScreenshotShowsTheView) {
  Camera* camera = World::Get().Create("Other")->Add<Camera>();
  camera->SetEnabled(false);
  // With no layers to draw, this camera sees only its green background, so its picture cannot be
  // mistaken for the main view.
  camera->SetLayerMask(0);
  camera->SetBackground(CameraBackground::Color);
  camera->SetBackgroundColor({0, 1, 0, 1});
  ImageCaptureManager::Picture own, other;
  media->RecordImage(1)->OnImageRecorded.Add(nullptr, [&](auto picture) { own = picture; });
  media->RecordImage(1, camera)->OnImageRecorded.Add(nullptr, [&](auto picture) { other = picture; });
  WaitFor("both pictures", [&] { return own && other; });
  const Image view = Camera::Main()->TakePicture({1920, 1080});
  // Samples one point near each end of the height, so an upside-down picture would show where the
  // two differ.
  EXPECT_EQ(own->At(100, 100), view.At(100, 100));
  EXPECT_EQ(own->At(100, 1000), view.At(100, 1000));
  EXPECT_EQ(other->At(100, 100), (Color32{0, 255, 0, 255}));
  driver.RunFrames(1);
  EXPECT_TRUE(media->Owner().Children().empty());
}

TEST_F(CaptureTest, APanoramaReachesThePlatform) {
  SceneObject& menu = InteractionMenuManager::Instance->Owner();
  InteractionMenuManager::Instance->SetMenuActive(true, true);
  program.Play("wait 1");
  MakePanoramicCapture().Capture360Image();
  // A child under the manager marks a capture in progress; during it the menu and the pointer's
  // line must be hidden, and both must return afterwards.
  WaitFor("the capture", [&] { return !media->Owner().Children().empty(); });
  EXPECT_FALSE(menu.IsActiveInHierarchy());
  EXPECT_FALSE(driver.IsShown("Line/Curve0"));
  WaitFor("the message", [&] { return driver.IsShown("360 Image Upload Success"); });
  EXPECT_TRUE(menu.IsActiveInHierarchy());
  EXPECT_TRUE(driver.IsShown("Line/Curve0"));

  std::vector<Image> uploaded;
  // Looks for the upload by the PNG signature at the start of a file, so the test does not depend
  // on how the platform names what it stores.
  for (const auto& entry : fs::recursive_directory_iterator(program.Platform().StateFolder()))
    if (entry.is_regular_file() && ReadFile(entry).starts_with("\x89PNG")) uploaded.push_back(Image::Load(entry));
  ASSERT_EQ(uploaded.size(), 1u);
  // Twice as wide as high, since a full panorama spans 360 by 180 degrees.
  EXPECT_EQ(Int2(uploaded[0].Width(), uploaded[0].Height()), Int2(4096, 2048));
  uploaded[0].SavePng(BINARY_FOLDER "/pictures/uploaded-panorama.png");
}

TEST_F(CaptureTest, AnUploadRefusedWithoutAWordIsAnError) {
  // Every request is refused with status 400 and no explanation, so the program has to supply its
  // own message.
  program.Play("platform switch fail-every 1\nplatform switch fail-status 400\nplatform switch fail-silently 1");
  MakePanoramicCapture().Upload360Picture(std::make_shared<Image>(8, 4));
  program.Play("wait for \"Error Uploading 360 Image\"\nexpect \"The picture was not stored on the platform.*\"");
  EXPECT_FALSE(driver.IsShown("360 Image Upload Success"));
}

TEST_F(CaptureTest, WhoLeavesWaitsForAPanoramaAndHearsOfItsFailure) {
  // The hold keeps the upload pending while the user tries to leave; lifting it in the script
  // below lets the upload go on and fail.
  program.Play("platform switch hold 1\nplatform switch fail-every 1");
  MakePanoramicCapture().Upload360Picture(std::make_shared<Image>(8, 4));
  bool hasLeft = false;
  UnsavedWork::Instance().Leave([&] { hasLeft = true; });
  program.Play(R"(expect "Saving the 360° image*"
                  platform switch hold 0
                  wait for "The picture was not stored on the platform.*")");
  // A failed upload must not be taken for a finished one: the user sees the message and has not
  // left.
  EXPECT_FALSE(hasLeft);
}

}  // namespace
