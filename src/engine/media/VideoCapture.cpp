/*
 * Films a camera against a stopwatch and feeds the pictures, with live sound, to a video encoder.
 * StartCapture opens the recording on a worker and then starts a routine, which at each frame's
 * end hands finished readbacks to the encoder and requests new ones. StopCapture only fixes the
 * length: the routine goes on until the encoder reports an outcome. Every ending goes through
 * CancelCapture, which also makes a start that is still waiting give up.
 */
#include "engine/media/VideoCapture.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/media/VideoEncoder.h"
#include "engine/render/Readback.h"
#include "engine/render/Renderer.h"
#include "engine/sound/Microphone.h"
#include "engine/sound/Sound.h"

namespace engine {

COMPONENT(VideoCapture, FIELD(camera_), FIELD(frameWidth_), FIELD(frameHeight_), FIELD(frameRate_), FIELD(bitRate_),
          FIELD(captureAudio_), FIELD(captureMicrophone_))

namespace {
// Counts readbacks on their way and pictures queued at the encoder together; at this number
// TakeShot skips frames instead of letting memory grow.
constexpr size_t kMostPicturesUnderWay = 4;
}

// Made and destroyed on workers: both wait for devices and threads.
struct VideoCapture::Recording {
  using Heard = SharedEvent<std::span<const float>>;

  Recording(const VideoEncoder::Settings& settings, bool withMicrophone)
      : file(settings.file), encoder(settings), microphone(withMicrophone ? Microphone::Open() : nullptr) {}
  // Runs before the members are destroyed, so the microphone's event still exists when its
  // subscription is removed.
  ~Recording() { StopListening(); }

  void Listen(Heard& event, LiveSoundMix::Source source) {
    // The callback takes a copy of the clock, so Listen must follow the clock's restart: a later
    // one would not reach the copy, and sound would drift from the pictures.
    const auto add = [mix = encoder.Sound(), source, clock = clock](std::span<const float> samples) {
      mix->Add(source, samples, clock.Seconds());
    };
    subscriptions.emplace_back(&event, event.Add(add));
  }

  void StopListening() {
    // The list is emptied first, so the destructor finds nothing left to remove after StopCapture.
    for (const auto& [event, subscription] : std::exchange(subscriptions, {})) event->Remove(subscription);
  }

  const std::filesystem::path file;
  VideoEncoder encoder;
  std::shared_ptr<Microphone> microphone;
  Stopwatch clock;  // the time line of both picture and sound
  std::vector<std::pair<Heard*, uint64_t>> subscriptions;
};

Task<bool> VideoCapture::StartCapture(std::filesystem::path file) {
  if (status_ != CaptureStatus::Ready || !camera_ || !Renderer::Get() || !IsActiveAndEnabled()) {
    Log::Error("[Video] Recording can't start: {}", camera_ ? "the recorder is not ready" : "there is no camera");
    co_return false;
  }
  status_ = CaptureStatus::Pending;
  lastVideoFile_.clear();
  const int attempt = ++attempt_;
  const VideoEncoder::Settings settings{file, FrameSize(), std::max(frameRate_, 1), bitRate_, captureAudio_};
  auto open = [settings, withMicrophone = captureAudio_ && captureMicrophone_]() -> std::shared_ptr<Recording> {
    try {
      std::filesystem::create_directories(settings.file.parent_path());
      return std::make_shared<Recording>(settings, withMicrophone);
    } catch (const std::exception& error) {
      Log::Error("[Video] Recording can't start: {}", error.what());
      return nullptr;
    }
  };
  std::shared_ptr<Recording> recording = co_await StartJob(std::move(open));
  co_await Renderer::Get()->ReserveReadbacks(settings.size, kMostPicturesUnderWay + 1);  // one is being encoded
  // CancelCapture may have run during either wait, and a newer start may own the members by now.
  // The empty job carries the recording away, because destroying it here could block.
  if (attempt != attempt_) {
    StartJob([recording = std::move(recording)] {});
    co_return false;
  }
  recording_ = std::move(recording);
  status_ = recording_ ? CaptureStatus::Started : CaptureStatus::Ready;
  if (!recording_) co_return false;

  // Time spent opening devices must not count as part of the recording.
  recording_->clock.Restart();
  if (settings.hasSound) recording_->Listen(Sound::Played(), LiveSoundMix::Source::Program);
  if (recording_->microphone) recording_->Listen(recording_->microphone->Heard, LiveSoundMix::Source::Microphone);
  nextFrame_ = picturesTaken_ = 0;
  routine_ = StartRoutine(Record());
  co_return true;
}

bool VideoCapture::StopCapture() {
  if (status_ != CaptureStatus::Started) return false;
  // A recording stopped before its first picture still tries to get one.
  if (nextFrame_ == 0) TakeShot();
  status_ = CaptureStatus::Stopped;
  // From here on this is the recording's length in frames: stopped at 2.01 s with 30 frames a
  // second, FrameNow gives 60 and the length is 61.
  nextFrame_ = FrameNow() + 1;
  recording_->StopListening();
  return true;
}

void VideoCapture::CancelCapture() {
  ++attempt_;
  status_ = CaptureStatus::Ready;
  std::exchange(routine_, {}).Stop();
  shots_.clear();
  if (recording_) StartJob([recording = std::move(recording_)] {});
}

int64_t VideoCapture::FrameNow() const {
  return static_cast<int64_t>(recording_->clock.Seconds() * std::max(frameRate_, 1));
}

Routine VideoCapture::Record() {
  // Empty while the encoder works; then an empty text for success, or the reason of the failure.
  std::optional<std::string> fault;
  while (!(fault = recording_->encoder.Outcome())) {
    co_await EndOfFrame();
    HandOverShots();
    // After a stop, the encoder is told the length only when the last readback has been handed
    // over, or those pictures would be missing.
    if (status_ == CaptureStatus::Started)
      TakeShot();
    else if (shots_.empty())
      recording_->encoder.Finish(nextFrame_);
    co_await NextFrame();
  }
  if (fault->empty()) lastVideoFile_ = recording_->file;
  // Clearing the handle first keeps CancelCapture from stopping the very routine that calls it.
  // The file's name is saved before, as the recording goes away here, and the events come last,
  // when the status is Ready and a handler can start anew.
  routine_ = {};
  CancelCapture();
  fault->empty() ? OnComplete() : OnError(*fault);
}

void VideoCapture::TakeShot() {
  const int64_t frame = FrameNow();
  const bool isBusy = shots_.size() + recording_->encoder.PicturesWaiting() >= kMostPicturesUnderWay;
  // At 30 frames a second, 0.15 s is frame 4: if that was taken, nextFrame_ is 5 and nothing
  // happens. At 0.21 s it is frame 6, and the numbers simply skip 5.
  if (frame < nextFrame_ || isBusy || !camera_) return;
  shots_.push_back({frame, Renderer::Get()->RequestPicture(*camera_, FrameSize())});
  nextFrame_ = frame + 1;
  ++picturesTaken_;
}

void VideoCapture::HandOverShots() {
  // Stops at the first picture that is not ready, so they reach the encoder in order. The function
  // shares ownership of the picture, which thus outlives its entry, and leaves the conversion to
  // the encoder.
  for (; !shots_.empty() && shots_.front().picture->IsReady(); shots_.pop_front())
    recording_->encoder.AddPicture(shots_.front().frame,
                                   [picture = shots_.front().picture] { return picture->ToImage(); });
}

}  // namespace engine
