/*
 * Plays a sound and a video on a media display and follows their states through pausing, hiding,
 * stopping, restarting and reaching the end. Buttons are pressed by script, while the view models
 * and players are asked directly for state and position. Playback takes real time, so the tests
 * wait for conditions instead of counting frames.
 */
#include "../support/SampleVideo.h"
#include "engine/render/Texture.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Slider.h"
#include "media/playback/AudioPlaybackViewModel.h"
#include "media/playback/VideoPlaybackViewModel.h"
#include "MediaTest.h"

using namespace brindlow;
using namespace engine;
using MediaState = MediaControllerViewModel::MediaState;
using DisplayState = VideoPlaybackViewModel::DisplayState;

namespace {

// A media display on a board behind the user, away from the start screen.
class PlaybackTest : public MediaTest {
 protected:
  void SetUp() override {
    MediaTest::SetUp();
    auto& board = Make<RectTransform>("Board");
    board.SetSize({832, 780});
    board.Owner().SetPosition({0, 1.5f, -1.2f});
    board.Owner().SetAngles({0, 180, 0});
    display = Template::Get("MediaDisplay")->Make(board.Owner().FindChild("Content"));
    audio = display->GetBelow<AudioPlaybackViewModel>(Reach::InactiveToo);
    video = display->GetBelow<VideoPlaybackViewModel>(Reach::InactiveToo);
    driver.LookAt(board.Owner().Position());
  }
  // The slider runs from 0 to 1, so its value is the share that has been played.
  static float BarOf(const Component& player) { return player.Owner().GetBelow<Slider>(Reach::InactiveToo)->Value(); }

  SceneObject* display = nullptr;
  AudioPlaybackViewModel* audio = nullptr;
  VideoPlaybackViewModel* video = nullptr;
};

TEST_F(PlaybackTest, AudioResumesAfterAPauseAndBeginsAnewAfterAStop) {
  Sound::UseDevice(false);
  // One channel of three seconds, thus 3 * kRate samples: a pause after one second leaves the bar
  // near 0.33.
  audio->Show(std::make_shared<SoundClip>(SoundData{Sound::kRate, 1, ToneAfter(0, 3)}));
  display->FindChild("TextContainer")->SetActive(true);
  display->FindChild("NoText")->SetActive(true);
  const SoundSource& source = *audio->Owner().Get<SoundSource>();
  program.Play("expect disabled Audio/Pause\nexpect disabled Audio/Stop\nclick Audio/Play\nwait 1\nclick Audio/Pause");
  program.Play("wait 0.3\npicture audio");
  const int paused = source.Position();
  EXPECT_NEAR(BarOf(*audio), paused / (3.0 * Sound::kRate), 0.02);
  // Play must go on from the paused position. No frame has run yet, so the position is still
  // exactly the same.
  audio->Play();
  EXPECT_EQ(source.Position(), paused);

  driver.RunFrames(5);
  // Hiding the player pauses it, and showing it again must not set it going by itself.
  audio->Owner().SetActive(false);
  audio->Owner().SetActive(true);
  EXPECT_EQ(audio->State(), MediaState::Paused);
  audio->Play();
  EXPECT_GT(source.Position(), paused);

  program.Play("click Audio/Stop");
  // After a stop, unlike after a pause, playing begins at the first sample.
  audio->Play();
  EXPECT_EQ(source.Position(), 0);
  WaitFor("the end", [&] { return audio->State() == MediaState::Stopped; });
  EXPECT_EQ(BarOf(*audio), 0);
}

TEST_F(PlaybackTest, AVideoIsStartedPausedRestartedAndPlayedToItsEnd) {
  const auto file = program.Home() / "comment.mp4";
  ASSERT_EQ(SampleVideo::Write(file, {320, 240}), "");
  VideoPlayer& player = video->VideoPlayer();
  video->Show(file);
  // A weak pointer doesn't keep the texture alive, so it shows whether the second Show released
  // the first target.
  const std::weak_ptr<Texture> firstTarget = player.Target();
  video->Show(file);
  WaitFor("the first picture", [&] { return player.IsPrepared(); });
  program.Play("picture waiting");
  EXPECT_TRUE(firstTarget.expired());

  // At a quarter of its speed the video is still far from its end when the script pauses it.
  player.SetSpeed(0.25f);
  program.Play("click Video/Start");
  WaitFor("some frames", [&] { return player.Frame() > 10; });
  // Pointing at the video brings up its controls. Pointing away afterwards checks that a paused
  // video keeps them.
  program.Play("point at Video/Hover\nclick Controls/PlayPause\npoint at 0 0 -3\nwait 0.3\npicture paused");
  program.Play("expect Controls/Restart");
  const int64_t paused = player.Frame();
  // The bar is the share of 60 frames: a pause at frame 15 gives 0.25.
  EXPECT_NEAR(BarOf(*video), paused / 60.0, 0.03);

  video->Play();
  video->Owner().SetActive(false);
  video->Owner().SetActive(true);
  EXPECT_EQ(video->State(), MediaState::Paused);
  video->OnPlayPauseButtonPressed();
  WaitFor("playing", [&] { return player.IsPlaying(); });
  EXPECT_GE(player.Frame(), paused);

  // Restart returns to frame 0 and waits there, so the next press of PlayPause starts the video
  // instead of pausing it.
  program.Play("point at Video/Hover\nclick Controls/Restart");
  EXPECT_EQ(player.Frame(), 0);
  player.SetSpeed(2);
  program.Play("click Controls/PlayPause");
  WaitFor("the end", [&] { return video->CurrentDisplayState() == DisplayState::PlaybackComplete; });
  program.Play("expect Video/Start\nexpect no Controls/Restart");

  // The same path can't be played any more, so a message must take the place of the start button.
  video->RemoveFile();
  driver.GetLog().ExpectError("can't be played");
  video->Show(file);
  WaitFor("the message", [&] { return driver.IsShown("This video can't be played."); });
  program.Play("expect no Video/Start\npicture missing");
}

}  // namespace
