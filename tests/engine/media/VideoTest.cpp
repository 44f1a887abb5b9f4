/*
 * Plays, seeks and records short videos and checks the result by reading pixels and listening to
 * the sound. The sample video carries its frame number in its green channel, so a test can tell
 * which frame is really shown. The fixture's player advances only while world frames run, which is
 * why the tests wait through RunUntil instead of sleeping. The recording test closes the circle:
 * it films a scene with VideoCapture and examines the file with the same player. The last test
 * feeds LiveSoundMix made-up arrival times and needs neither files nor a world.
 */
#include <gmock/gmock.h>

#include "../../support/SampleVideo.h"
#include "../render/Studio.h"
#include "engine/core/Workers.h"
#include "engine/data/Bytes.h"
#include "engine/data/DataError.h"
#include "engine/media/ChildProcess.h"
#include "engine/media/VideoCapture.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/Texture.h"
#include "engine/sound/Microphone.h"

namespace engine {
namespace {

using testing::HasSubstr;
constexpr double kStep = 1.0 / 120;

bool IsLoud(std::span<const float> samples) {
  return std::any_of(samples.begin(), samples.end(), [](float sample) { return std::abs(sample) > 0.1f; });
}

// Runs one of GStreamer's tools, whose threads take more address space than a child's usual limit.
std::string RunTool(std::vector<std::string> command) {
  return ChildProcess{.command = std::move(command), .timeoutSeconds = 200, .mostMemoryBytes = SIZE_MAX}.Run();
}

class Video : public Studio {
 protected:
  // The base class comes first, as the player is created in the world it provides. The listener
  // only ever sets hasHeard; a test that wants to hear anew must clear it.
  void SetUp() override {
    Studio::SetUp();
    Sound::UseDevice(false);
    player = world.Create("Player")->Add<VideoPlayer>();
    listener = Sound::Played().Add([this](std::span<const float> samples) { hasHeard |= IsLoud(samples); });
  }
  void TearDown() override {
    Sound::Played().Remove(listener);
    world.DestroyNow(&player->Owner());
    Workers::Finish();
  }

  // Tests the condition before each frame, so one that already holds costs no frame. The limit of
  // 120 is in real seconds, while the world advances by kStep a frame however long that frame
  // took.
  void RunUntil(const std::function<bool()>& condition) {
    for (const Stopwatch watch; !condition(); world.RunFrame(kStep)) {
      if (watch.Seconds() > 120) throw std::runtime_error("waited in vain");
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  // Returns on success and on failure alike; the caller has to look at Error() or IsPrepared().
  void Open(const std::filesystem::path& file) {
    player->SetFile(file);
    player->Prepare();
    RunUntil([&] { return player->IsPrepared() || !player->Error().empty(); });
  }
  void OpenSample() {
    ASSERT_EQ(SampleVideo::Write(folder / "sample.mp4"), "");
    Open(folder / "sample.mp4");
  }
  Color32 PixelAt(float height) {
    const Image picture = renderer->Read(*player->Target());
    return picture.At(picture.Width() / 2, static_cast<int>(picture.Height() * height));
  }
  // Frame n is painted with green 4n. Adding 2 before dividing absorbs small coding errors: frame
  // 44 is 176, and 174 to 177 all give 44. The picture is read only after the seek has ended, or
  // it would still be the previous one.
  int ShownFrame() {
    RunUntil([&] { return !player->IsSeeking(); });
    return (PixelAt(0.25f).g + 2) / 4;
  }
  // Low blue is asked for as well, since a white or purple spot also has much red.
  bool ShowsRed() { return PixelAt(0.75f).r > 200 && PixelAt(0.75f).b < 50; }

  // Plays to the end. Gives the times at which the picture turned red and the tone was first heard.
  std::pair<double, double> PlayThrough() {
    // -1 means not seen yet and is also what the caller gets if it never happens. Pictures during
    // a seek are passed over, as they may date from before it.
    double red = -1, tone = -1;
    hasHeard = false;
    player->Play();
    RunUntil([&] {
      if (red < 0 && !player->IsSeeking() && ShowsRed()) red = player->Time();
      if (tone < 0 && hasHeard) tone = player->Time();
      return !player->IsPlaying();
    });
    return {red, tone};
  }

  TempFolder folder;
  VideoPlayer* player = nullptr;
  uint64_t listener = 0;
  bool hasHeard = false;
};

struct Format {
  const char* name;
  const char *pictures, *sound, *container;  // none: as the encoder writes it
};

class VideoFormat : public Video, public testing::WithParamInterface<Format> {
 protected:
  std::filesystem::path Convert(const std::filesystem::path& from, const Format& to) {
    // A format with only a name leaves the other pointers null, and the sample is used as it is.
    if (!to.container) return from;
    const std::filesystem::path file = folder / "converted";
    // The command is split at white space and no shell is involved, so neither path may contain a
    // space. Pictures and sound run through separate queues into one container.
    std::istringstream words(
        fmt::format("gst-launch-1.0 -q filesrc location={} ! qtdemux name=in {} name=out ! filesink location={} "
                    "in.video_0 ! queue ! {} ! out. in.audio_0 ! queue ! decodebin ! audioconvert ! {} ! out.",
                    from.string(), to.container, file.string(), to.pictures, to.sound));
    RunTool({std::istream_iterator<std::string>(words), {}});
    return file;
  }
};

TEST_P(VideoFormat, SeeksToExactFramesAndPlaysWithItsSound) {
  ASSERT_EQ(SampleVideo::Write(folder / "sample.mp4"), "");
  Open(Convert(folder / "sample.mp4", GetParam()));
  ASSERT_EQ(player->Error(), "");
  EXPECT_EQ(player->Size(), Int2(320, 180));
  EXPECT_NEAR(player->FrameRate(), 30, 0.5);
  EXPECT_NEAR(player->Length(), 2, 0.1);
  EXPECT_EQ(ShownFrame(), 0);

  // Jumps both ways, to the last frame and to neighbours. Frame() must give the new number at
  // once, ShownFrame() only after the picture has come.
  for (const int frame : {44, 7, 59, 30, 29, 1}) {
    player->SetFrame(frame);
    EXPECT_EQ(player->Frame(), frame);
    EXPECT_EQ(ShownFrame(), frame);
  }
  // Times beyond the end stop at the last of the 60 frames. 0.52 s times 30 is 15.6, which lies
  // within frame 15.
  player->SetTime(100);
  EXPECT_EQ(ShownFrame(), 59);
  player->SetTime(0.52);
  EXPECT_EQ(ShownFrame(), 15);

  const auto [red, tone] = PlayThrough();
  EXPECT_NEAR(red, 1, 0.3);  // a decoder that is starved of processor time may be that late
  EXPECT_NEAR(tone, 1, 0.05);
  EXPECT_EQ(ShownFrame(), 59);
}

INSTANTIATE_TEST_SUITE_P(, VideoFormat,
                         testing::Values(Format{"Mp4WithMp3"}, Format{"Mp4WithAac", "h264parse", "avenc_aac", "mp4mux"},
                                         Format{"WebM", "decodebin ! vp8enc deadline=1 max-quantizer=4", "vorbisenc",
                                                "webmmux"},
                                         Format{"Ogg", "decodebin ! theoraenc quality=63", "vorbisenc", "oggmux"}),
                         [](const auto& test) { return test.param.name; });

TEST_F(Video, SpeedMutingAndTheEnd) {
  OpenSample();
  int ends = 0;
  player->Ended.Add(nullptr, [&] { ++ends; });
  player->SetMuted(true);
  player->SetSpeed(2);
  player->Play();
  double before = 0;
  int frames = 0;
  RunUntil([&] {
    // Counts only the frames in which time moved, so the wait before playback starts is left out.
    // Two seconds at double speed should take about 120 frames of 1/120 s, which is 1 s.
    frames += player->Time() > before;
    before = player->Time();
    return ends > 0;
  });
  EXPECT_NEAR(frames * kStep, 1, 0.2);
  EXPECT_FALSE(hasHeard);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(player->Time(), player->Length());

  player->SetMuted(false);
  // Play at the end starts over from frame 0.
  player->Play();
  EXPECT_EQ(player->Frame(), 0);
  RunUntil([&] { return ends > 1; });
  EXPECT_TRUE(hasHeard);
}

TEST_F(Video, ScrubbingEndsOnTheLastFrameAskedForAndSwitchingOffKeepsThePlace) {
  OpenSample();
  // Asks for 31 frames without waiting for any of them. StepForward must count from the last one
  // asked for, 20, and not from whichever picture has arrived.
  for (int frame = 50; frame >= 20; --frame) {
    player->SetFrame(frame);
    world.RunFrame(kStep);
  }
  player->StepForward();
  EXPECT_EQ(ShownFrame(), 21);

  player->Owner().SetActive(false);
  // With the target cleared, frame 21 can't be a picture left over from before.
  player->ClearTarget();
  player->Owner().SetActive(true);
  player->Prepare();
  RunUntil([&] { return player->IsPrepared(); });
  EXPECT_EQ(ShownFrame(), 21);
}

TEST_F(Video, FilesThatCannotBePlayedAreReported) {
  ASSERT_EQ(SampleVideo::Write(folder / "whole.mp4"), "");
  // The first 3000 bytes only. The other files are empty, plain text, a playlist under a video's
  // name, and sound without pictures.
  WriteFile(folder / "cut.mp4", ReadFile(folder / "whole.mp4").substr(0, 3000));
  WriteFile(folder / "empty.mp4", "");
  WriteFile(folder / "text.mp4", std::string(5000, 'x'));
  WriteFile(folder / "playlist.mp4", "#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\nhttp://127.0.0.1:9/a.ts\n");
  WriteFile(folder / "sound.mp4", AsText(SoundData{48000, 1, ToneAfter(0, 1)}.EncodeWav()));
  int errors = 0;
  player->ErrorReceived.Add(nullptr, [&](const std::string&) { ++errors; });
  for (const char* name : {"missing.mp4", "cut.mp4", "empty.mp4", "text.mp4", "playlist.mp4", "sound.mp4"}) {
    errors = 0;
    Open(folder / name);
    // Exactly one report for each file, and its reason must not be a mere lack of an answer.
    EXPECT_EQ(errors, 1) << name;
    EXPECT_THAT(player->Error(), testing::Not(HasSubstr("does not answer"))) << name;
  }
  Open(folder / "whole.mp4");
  EXPECT_TRUE(player->IsPrepared());
}

// Whether the demuxer's error reaches the pipeline depends on which thread is first.
TEST_F(Video, ACutFileIsReportedAtOnceEveryTime) {
  ASSERT_EQ(SampleVideo::Write(folder / "whole.mp4"), "");
  WriteFile(folder / "cut.mp4", ReadFile(folder / "whole.mp4").substr(0, 3000));
  for (int i = 0; i < 100; ++i) {
    Open(folder / "cut.mp4");
    ASSERT_THAT(player->Error(), HasSubstr("no playable streams")) << i;
  }
}

TEST_F(Video, AFullDiskOrAMissingFolderFailsTheEncoder) {
  // On Linux /dev/full opens normally but refuses each write for want of space. That error comes
  // back as text, whereas a missing folder throws.
  EXPECT_THAT(SampleVideo::Write("/dev/full"), HasSubstr("space"));
  EXPECT_THROW(SampleVideo::Write(folder / "no such folder/a.mp4"), DataError);
}

// The scene turns red when the microphone's tone begins. On a busy machine the picture is taken late, and the file
// that stands in for the microphone stalls: both are measured, as they are not the recorder's doing.
TEST_F(Video, ARecordingHasPictureAndMicrophoneInStep) {
  const FileMicrophone file(ToneAfter(1.5, 5));
  camera->SetBackground(CameraBackground::Color);
  camera->SetBackgroundColor({0, 0, 1, 1});
  renderer->SetQuality({.samples = 1, .shadowDistance = 0});
  SceneObject& box = Show(shapes::SharedBox(), Material::Opaque({1, 1, 1}), {-2, 1, 0})->Owner();
  auto* capture = world.Create("Capture")->Add<VideoCapture>();
  capture->SetCaptureCamera(camera);
  capture->SetFrameSize({320, 180});
  capture->SetCaptureMicrophone(true);
  camera->TakePicture({320, 180});  // compiles the shaders
  // The path is taken by value because the coroutine keeps running after the temporary passed to
  // it is gone.
  const auto start = [](VideoCapture* capture, std::filesystem::path to) -> Routine {
    const bool hasStarted = co_await capture->StartCapture(to);
    EXPECT_TRUE(hasStarted);
  };
  StartRoutine(start(capture, folder / "new folder/recorded.mp4"));
  RunUntil([&] { return capture->Status() == CaptureStatus::Started; });

  // Shared by the test and the microphone's handler, which holds its own reference and so may
  // outlive the test's. Only the handler touches arrivals; the two results are atomic.
  struct Heard {
    Stopwatch watch;
    std::atomic<double> toneAt = -1, stall = 0;
    std::deque<double> arrivals;
  };
  const auto heard = std::make_shared<Heard>();
  const auto microphone = Microphone::Open();  // shared, as with voice chat
  ASSERT_TRUE(microphone);
  microphone->Heard.Add([heard](std::span<const float> samples) {
    const double now = heard->watch.Seconds();
    heard->arrivals.push_back(now);
    if (heard->arrivals.size() > 24) heard->arrivals.pop_front();
    if (heard->toneAt >= 0 || !IsLoud(samples)) return;
    // Compares how long the last blocks took to arrive with how long they sound. If 24 blocks of
    // 480 samples at 48000 a second arrive over 0.30 s, their 23 intervals hold 0.23 s of sound
    // and the stall is 0.07 s.
    const double played = static_cast<double>((heard->arrivals.size() - 1) * samples.size()) / Sound::kRate;
    heard->stall = std::max(now - heard->arrivals.front() - played, 0.0);
    // Stored after stall, since the test takes toneAt as the sign that both are ready.
    heard->toneAt = now;
  });
  const auto moveBoxUntil = [&](const std::function<bool()>& condition) {
    RunUntil([&] {
      box.SetPosition({-2 + heard->watch.Seconds() * 0.2, 1, 0});
      return condition();
    });
  };
  moveBoxUntil([&] { return heard->toneAt >= 0; });
  camera->SetBackgroundColor({1, 0, 0, 1});
  // Read after the colour is set, so the next picture counted shows the red.
  const int64_t before = capture->PicturesTaken();
  moveBoxUntil([&] { return capture->PicturesTaken() > before; });
  // One picture interval of 1/30 s is normal and not counted as lateness.
  const double lateness = std::max(heard->watch.Seconds() - heard->toneAt - 1.0 / 30, 0.0);
  moveBoxUntil([&] { return heard->watch.Seconds() > heard->toneAt + lateness + 0.7; });
  ASSERT_TRUE(capture->StopCapture());
  RunUntil([&] { return capture->Status() == CaptureStatus::Ready; });

  const std::string report = RunTool({"gst-discoverer-1.0", capture->LastVideoFile()});
  for (const char* word : {"H.264", "MP3", "Seekable: yes", "Width: 320"}) EXPECT_THAT(report, HasSubstr(word));
  Open(capture->LastVideoFile());
  const Image first = renderer->Read(*player->Target());
  const double tone = PlayThrough().second;
  int frame = 0;
  // ShownFrame() is called only for its wait. Stepping frame by frame finds the red to within one
  // frame, which playback on a busy machine could not.
  for (player->SetFrame(0); ShownFrame(), !ShowsRed(); player->SetFrame(++frame))
    ASSERT_LT(frame, player->FrameCount());
  const double red = frame / player->FrameRate();
  fmt::print("tone at {:.3f} s, red at {:.3f} s; the machine was {:.3f} s late\n", tone, red, lateness + heard->stall);
  EXPECT_GT(tone, 1);
  EXPECT_NEAR(red, tone, 0.05 + lateness + heard->stall);

  // The background has no green, whether blue or red, so the first green pixel in the row belongs
  // to the white box.
  const auto boxLeftEdge = [](const Image& picture) {
    int x = 0;
    while (x < picture.Width() && picture.At(x, 50).g < 60) ++x;
    return x;
  };
  EXPECT_GT(boxLeftEdge(renderer->Read(*player->Target())), boxLeftEdge(first) + 5);
}

TEST(LiveSoundMix, JitterLeavesNoSeamAndDriftIsTakenOut) {
  constexpr double kBlock = 0.01;
  const std::vector<float> block(480, 0.5f);
  LiveSoundMix jittering;
  // Blocks 1 to 5 all arrive at 0.06 s, when the fifth is due, and blocks 6 to 10 at 0.11 s. The
  // output must still be without a gap.
  for (int i = 0; i < 100; ++i)  // five blocks at a time
    jittering.Add(LiveSoundMix::Source::Microphone, block, i == 0 ? kBlock : (i + 4) / 5 * 5 * kBlock + kBlock);
  EXPECT_THAT(jittering.Take(1), testing::Each(0.5f));

  for (const double pace : {0.97, 1.03}) {
    LiveSoundMix drifting;
    const std::vector<float> silence(480);
    for (int i = 0; i < 1000; ++i)
      drifting.Add(LiveSoundMix::Source::Microphone, i < 900 ? silence : block, (i + 1) * kBlock * pace);
    const std::vector<float> stereo = drifting.Take(11);
    const auto onset = static_cast<double>(std::find(stereo.begin(), stereo.end(), 0.5f) - stereo.begin());
    // The tone starts with block 900, 9 s into the sound, but a clock running at 0.97 delivers it
    // at 8.73 s. The index is halved because stereo holds two samples for each moment.
    EXPECT_NEAR(onset / 2 / Sound::kRate, 9 * pace, 0.025) << pace;
  }
}

}  // namespace
}  // namespace engine
