/*
 * Keeps the time of a video and shows the frame that is due, while a VideoDecoder works ahead on
 * its own thread. Prepare creates the decoder and connects its sound; OnUpdate then polls its
 * status, first to complete the preparation, later to move time_, draw and notice the end. time_
 * is the one clock: seeking sets it, AdvanceTime moves it, and ShowDueFrame asks for the frame
 * that fits it. A null decoder_ means stopped, and most calls then only store their values for the
 * next Prepare.
 */
#include "engine/media/VideoPlayer.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/media/VideoDecoder.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace engine {

COMPONENT(VideoPlayer, FIELD(speed_), FIELD(volume_), FIELD(isMuted_), FIELD(soundInSpace_), FIELD(skipOnDrop_),
          FIELD(PrepareCompleted), FIELD(Ended), METHOD(Play), METHOD(Pause), METHOD(Stop))

namespace {
constexpr float kFastest = 10;
constexpr double kSoundTolerance = 0.02;  // seconds; the mixer takes the sound in blocks of about half of this
constexpr double kLongestLag = 0.25;      // seconds that late pictures may fall behind before time waits
}  // namespace

void VideoPlayer::SetFile(std::filesystem::path file) {
  Stop();
  file_ = std::move(file);
  // Forgets the old length too, which would otherwise limit times set for the new file.
  info_ = {};
  error_.clear();
}

void VideoPlayer::SetTarget(std::shared_ptr<Texture> target) {
  assert(!target || target->IsTarget());
  target_ = std::move(target);
  // A texture from outside keeps its size; TakeInfo resizes only one the player has made.
  ownsTarget_ = false;
  if (isPrepared_ && target_) SetTime(time_);  // decodes the present picture again
}

void VideoPlayer::ClearTarget() {
  if (target_ && Renderer::Get()) Renderer::Get()->ClearToBlack(*target_);
}

void VideoPlayer::Prepare() {
  if (decoder_) return;
  error_.clear();
  decoder_ = std::make_shared<VideoDecoder>(file_);
  soundStart_ = 0;
  // A time set before preparing is sought now. soundStart_ must match the seek, since AdvanceTime
  // adds the seconds played to it.
  if (time_ > 0) decoder_->Seek(soundStart_ = time_);
  Owner().Get<SoundSource>()->SetStream(decoder_->Sound());
  ApplySoundSettings();
}

void VideoPlayer::Release() {
  plays_ = isPrepared_ = isSeeking_ = false;
  if (!decoder_) return;
  if (auto* source = Owner().Get<SoundSource>()) source->SetStream(nullptr);
  // The move leaves decoder_ null, so the player counts as stopped at once while the job destroys
  // the decoder.
  StartJob([decoder = std::move(decoder_)] {});  // its end waits for its threads
}

void VideoPlayer::Play() {
  // hasEnded_ covers files that do not tell their length.
  if (hasEnded_ || (info_.length > 0 && time_ >= info_.length)) SetTime(0);
  Prepare();
  plays_ = true;
}

void VideoPlayer::Pause() {
  plays_ = false;
  SetSoundPlaying(false);
}

void VideoPlayer::Stop() {
  Release();
  time_ = 0;
  hasEnded_ = false;
}

void VideoPlayer::SetTime(double seconds) {
  // The comparison also turns NaN into 0. Before the file is open there is no length to limit the
  // time by; TakeInfo makes up for that.
  time_ = seconds > 0 ? seconds : 0;
  if (info_.length > 0) time_ = std::min(time_, info_.length);
  hasEnded_ = false;
  if (!decoder_) return;
  SetSoundPlaying(false);
  decoder_->Seek(soundStart_ = time_);
  isSeeking_ = true;
}

void VideoPlayer::SetFrame(int64_t frame) {
  if (info_.frameRate > 0) SetTime(static_cast<double>(frame) / info_.frameRate);
}

void VideoPlayer::StepForward() {
  Pause();
  SetFrame(Frame() + 1);
}

void VideoPlayer::SetSpeed(float speed) {
  speed_ = std::clamp(speed, 0.f, kFastest);
  ApplySoundSettings();
}

void VideoPlayer::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.f, 1.f);
  ApplySoundSettings();
}

void VideoPlayer::SetMuted(bool isMuted) {
  isMuted_ = isMuted;
  ApplySoundSettings();
}

void VideoPlayer::ApplySoundSettings() {
  if (!decoder_) return;
  decoder_->Sound()->SetSpeed(speed_);
  auto* source = Owner().Get<SoundSource>();
  source->SetVolume(isMuted_ ? 0 : volume_);
  source->SetInSpace(soundInSpace_);
}

void VideoPlayer::SetSoundPlaying(bool plays) {
  auto* source = Owner().Get<SoundSource>();
  // Acts only on a change, so OnUpdate can call it every time.
  if (source && source->IsPlaying() != plays) plays ? source->Play() : source->Pause();
}

void VideoPlayer::OnUpdate() {
  if (!decoder_) return;
  const VideoDecoder::Status status = decoder_->GetStatus();
  if (!status.fault.empty()) return Fail(status.fault);
  // The preparation also waits for the first picture and sound, so that PrepareCompleted finds a
  // picture to show.
  if (!status.info || (!isPrepared_ && status.isSeeking)) return;
  if (!isPrepared_) {
    TakeInfo(*status.info);
    ShowDueFrame();
    isSeeking_ = false;
    // Raised last, because a handler may stop the player and so take the decoder away.
    return PrepareCompleted();
  }

  const bool hasSound = !status.soundEnded || decoder_->Sound()->SecondsQueued() > 0;
  // With time_ at 4.0 and pictures decoded up to 3.8, time runs on when late frames are skipped,
  // as the limit is 3.75; otherwise it waits.
  const bool isBehind = !status.picturesEnded && status.decodedUpTo < time_ - (skipOnDrop_ ? kLongestLag : 0);
  const bool runs = plays_ && !isSeeking_ && !isBehind;
  SetSoundPlaying(runs);
  if (runs) AdvanceTime(hasSound);
  ShowDueFrame();
  // Taken over only after drawing: the sought picture is shown first, and time moves on from the
  // next update.
  isSeeking_ = status.isSeeking;

  // The last picture counts until its own end has been reached, not just until it has been taken.
  const bool hasPictures = !status.picturesEnded || status.hasFrames || time_ < status.decodedUpTo;
  if (runs && !hasPictures && !hasSound) End();
}

void VideoPlayer::End() {
  Pause();
  if (info_.length > 0) time_ = info_.length;
  hasEnded_ = true;
  Ended();
}

void VideoPlayer::Fail(const std::string& fault) {
  // Stop leaves error_ alone, so the order matters only for the handlers, which find the player
  // stopped.
  Stop();
  error_ = fault;
  Log::Error("[Video] {} can't be played: {}", file_.string(), fault);
  ErrorReceived(fault);
}

void VideoPlayer::TakeInfo(const VideoInfo& info) {
  info_ = info;
  isPrepared_ = true;
  if (info_.length > 0) time_ = std::min(time_, info_.length);
  if (!target_) {
    target_ = Texture::Target("Video", info_.size);
    ownsTarget_ = true;
  } else if (ownsTarget_) {
    target_->Resize(info_.size);
  }
}

// Frames give even steps; the sound device's clock keeps them from drifting.
void VideoPlayer::AdvanceTime(bool followsSound) {
  double time = time_ + Clock::RealStep() * speed_;
  if (followsSound) {
    const double heard = soundStart_ + decoder_->Sound()->SecondsPlayed();
    // At normal speed, with the sound heard up to 10.00, a time of 10.05 is pulled back to 10.02
    // and one of 9.90 raised to 9.98.
    time = std::clamp(time, heard - kSoundTolerance * speed_, heard + kSoundTolerance * speed_);
  }
  // Time never runs backwards here: if it is already past the corrected value, it stands until the
  // sound catches up.
  time_ = std::max(time_, time);
}

void VideoPlayer::ShowDueFrame() {
  // The frame is taken even without a target, so that the decoder's queue keeps moving.
  const std::optional<VideoFrame> frame = decoder_->TakeFrame(time_, skipOnDrop_);
  if (frame && target_ && Renderer::Get()) Renderer::Get()->Draw(*frame, *target_);
}

}  // namespace engine
