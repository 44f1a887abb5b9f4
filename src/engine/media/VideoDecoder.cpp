/*
 * Decodes a video file on a thread of its own, keeping a few pictures and about a second of sound
 * ready for the player. The thread builds a Session, which opens the tracks, publishes the first
 * picture and then loops: a waiting seek comes first, then sound, then pictures. Seek and
 * TakeFrame talk to it through members guarded by the mutex, which is not held while decoding. A
 * result decoded before a newer seek is dropped when the lock is taken again. An exception ends
 * the thread and becomes the status's fault.
 */
#include "engine/media/VideoDecoder.h"

#include <gst/video/video.h>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/DataError.h"
#include "engine/media/TrackReader.h"
#include "engine/sound/Sound.h"

namespace engine {
namespace {

using gst::TrackReader;

constexpr size_t kFramesAhead = 4;
constexpr double kSoundAhead = 1;  // seconds
constexpr double kAssumedFrameRate = 30;
constexpr int kLargestSide = 8192;
constexpr double kLongestSoundGap = 60;  // seconds of silence that are filled in

// Every picture passes through here, so one that exceeds the limit in mid-stream is refused too.
GstVideoInfo FormatOf(GstSample& sample) {
  GstVideoInfo format;
  if (!gst_video_info_from_caps(&format, gst_sample_get_caps(&sample))) throw DataError("its pictures have no format");
  if (std::max(format.width, format.height) > kLargestSide)
    throw DataError(fmt::format("its pictures are larger than {} pixels", kLargestSide));
  return format;
}

Int2 ShownSize(const GstVideoInfo& format) {
  // Pixels need not be square: 720 of them at 16:15 are shown 768 wide. The height stays as it is.
  const double width =
      format.par_n > 0 && format.par_d > 0 ? 1.0 * format.width * format.par_n / format.par_d : format.width;
  return {std::clamp<double>(std::round(width), 1, kLargestSide), format.height};
}

double FrameRateOf(GstSample& sample) {
  const GstVideoInfo format = FormatOf(sample);
  if (format.fps_n > 0 && format.fps_d > 0) return 1.0 * format.fps_n / format.fps_d;
  // Without a rate in the format, the first picture's duration serves: 40 ms gives 25 a second.
  const GstClockTime duration = GST_BUFFER_DURATION(gst_sample_get_buffer(&sample));
  return GST_CLOCK_TIME_IS_VALID(duration) && duration > 0 ? 1.0 * GST_SECOND / duration : kAssumedFrameRate;
}

Mat4 YuvToRgb(const GstVideoColorimetry& colorimetry) {
  double red = 0.299, blue = 0.114;  // BT.601, unless the file says otherwise
  gst_video_color_matrix_get_Kr_Kb(colorimetry.matrix, &red, &blue);
  const double green = 1 - red - blue;
  const bool isFull = colorimetry.range == GST_VIDEO_COLOR_RANGE_0_255;
  // In limited range luma runs from 16 to 235 and chroma spans 224 steps, so both are stretched:
  // 235 becomes (235 - 16) / 219 = 1, and 16 becomes 0.
  const float luma = isFull ? 1 : 255.f / 219, chroma = isFull ? 1 : 255.f / 224;
  const Vec3 y = Vec3(luma);
  const Vec3 u = Vec3(0, -blue / green, 1) * static_cast<float>(2 * (1 - blue)) * chroma;
  const Vec3 v = Vec3(1, -red / green, 0) * static_cast<float>(2 * (1 - red)) * chroma;
  // Takes off the black level and the chroma's midpoint of 128, already scaled, since the matrix
  // adds this after multiplying.
  const Vec3 offset = -(y * (isFull ? 0.f : 16.f) + (u + v) * 128.f) / 255.f;
  return {Vec4(y, 0), Vec4(u, 0), Vec4(v, 0), Vec4(offset, 1)};
}

// Without copying the planes.
VideoFrame FrameOf(GstSample& sample) {
  GstVideoInfo format = FormatOf(sample);
  auto mapped = std::make_unique<GstVideoFrame>();
  if (!gst_video_frame_map(mapped.get(), &format, gst_sample_get_buffer(&sample), GST_MAP_READ))
    throw DataError("a picture can't be read");
  const Vec2 size = ShownSize(format);
  VideoFrame frame{
      .yuvToRgb = YuvToRgb(format.colorimetry), .aspect = size.x / size.y, .time = TrackReader::TimeOf(sample)};
  const GstVideoFrame* planes = mapped.get();
  for (int i = 0; i < 3; ++i)
    frame.planes[i] = {GST_VIDEO_FRAME_COMP_DATA(planes, i),
                       {GST_VIDEO_FRAME_COMP_WIDTH(planes, i), GST_VIDEO_FRAME_COMP_HEIGHT(planes, i)},
                       GST_VIDEO_FRAME_COMP_STRIDE(planes, i)};
  // The planes point into the mapped buffer and are valid only while this is held. The mapping
  // keeps its own reference to the buffer, so the sample may be released earlier.
  frame.memory = std::shared_ptr<GstVideoFrame>(mapped.release(), [](GstVideoFrame* done) {
    gst_video_frame_unmap(done);
    delete done;
  });
  return frame;
}

// Cut or padded at the front, so that they begin at `seconds`.
std::vector<float> SamplesFrom(GstSample& sample, double seconds) {
  GstBuffer* buffer = gst_sample_get_buffer(&sample);
  std::vector<float> samples(gst_buffer_get_size(buffer) / sizeof(float));
  gst_buffer_extract(buffer, 0, samples.data(), samples.size() * sizeof(float));
  // Positive when the sample starts late: one stamped 2.5 s where 2.0 is due gets half a second of
  // zeros in front, while one stamped 1.9 loses its first 0.1 s. Differences under 10 ms are left
  // alone, so that small errors in the stamps don't cause clicks.
  const double gap = std::clamp(TrackReader::TimeOf(sample) - seconds, -kLongestSoundGap, kLongestSoundGap);
  if (std::abs(gap) < 0.01) return samples;
  // Doubled after rounding down, so that whole stereo pairs are added or cut and the channels
  // never swap.
  const auto count = static_cast<size_t>(std::abs(gap) * Sound::kRate) * 2;
  if (gap > 0)
    samples.insert(samples.begin(), count, 0.f);
  else
    samples.erase(samples.begin(), samples.begin() + static_cast<ptrdiff_t>(std::min(count, samples.size())));
  return samples;
}

}  // namespace

// The decoder's thread. What it decoded before a seek that is waiting, it drops.
class VideoDecoder::Session {
 public:
  Session(VideoDecoder& decoder, const std::filesystem::path& file, std::stop_token stop)
      : decoder_(decoder), stop_(stop), pictures_(file, TrackReader::Track::Picture, stop) {
    const gst::Owned<GstSample> first = pictures_.Read();
    if (!first) throw DataError("it has no pictures");
    info_ = {ShownSize(FormatOf(*first)), pictures_.Length(), FrameRateOf(*first)};
    if (pictures_.FileHasSound()) OpenSound(file);
    // Opening ends like a seek to 0, so the first picture and the file's details are published
    // together.
    FinishSeek(FrameOf(*first), 0);
  }

  void Run() {
    while (!stop_.stop_requested()) {
      std::unique_lock lock(decoder_.mutex_);
      // Taking the request out marks it as served; one that arrives during the work is seen on the
      // next round.
      const std::optional<double> seek = std::exchange(decoder_.wantedSeek_, std::nullopt);
      const bool needsPicture = !decoder_.status_.picturesEnded && decoder_.frames_.size() < kFramesAhead;
      if (!seek && !needsPicture && !NeedsSound(kSoundAhead)) {
        // Sound running low wakes nobody, so the wait is short and the queue is looked at again.
        decoder_.wake_.wait_for(lock, std::chrono::milliseconds(100));
        continue;
      }
      lock.unlock();
      if (seek) {
        Seek(*seek);
        continue;
      }
      FillSound(kSoundAhead);
      if (needsPicture) DecodePicture();
    }
  }

 private:
  void OpenSound(const std::filesystem::path& file) {
    try {
      sound_.emplace(file, TrackReader::Track::Sound, stop_);
    } catch (const DataError& error) {
      // sound_ stays empty, which FinishSeek treats as sound that has ended.
      Log::Warning("[Video] {} plays without its sound: {}", file.string(), error.what());
    }
  }

  void Seek(double seconds) {
    // Half a picture before the end, so that a seek past it still finds the last one: 10 s at 25 a
    // second gives 9.98.
    const double lastFrame = info_.length > 0 ? std::max(info_.length - 0.5 / info_.frameRate, 0.0) : seconds;
    const double target = std::min(seconds + VideoInfo::kStampTolerance, lastFrame);
    pictures_.Seek(target);
    gst::Owned<GstSample> sample = pictures_.Read();
    if (!sample) {  // the sound outlasts the pictures: the last of them stays
      // Starts again a second earlier and reads to the end, keeping the latest picture. If there
      // is none even there, the seek finishes without one.
      pictures_.Seek(std::max(target - 1, 0.0));
      while (gst::Owned<GstSample> next = pictures_.Read()) sample = std::move(next);
    }
    if (sound_) sound_->Seek(std::min(seconds, lastFrame));
    FinishSeek(sample ? std::optional(FrameOf(*sample)) : std::nullopt, seconds);
  }

  void FinishSeek(std::optional<VideoFrame> frame, double seconds) {
    // Must be set before FillSound, which aligns the first samples with it.
    soundTime_ = seconds;
    soundEnded_ = !sound_;
    // A quarter of the usual amount lets the seek finish sooner; Run fills in the rest.
    FillSound(kSoundAhead / 4);
    std::lock_guard lock(decoder_.mutex_);
    decoder_.status_.decodedUpTo = seconds + 1 / info_.frameRate;
    decoder_.sought_ = std::move(frame);
    decoder_.status_.info = info_;
    // Stays true if another seek was requested meanwhile.
    decoder_.status_.isSeeking = decoder_.wantedSeek_.has_value();
    decoder_.status_.soundEnded = soundEnded_;
  }

  bool NeedsSound(double seconds) const { return !soundEnded_ && decoder_.sound_->SecondsQueued() < seconds; }

  void FillSound(double seconds) {
    while (NeedsSound(seconds)) {
      const gst::Owned<GstSample> sample = sound_->Read();
      const std::vector<float> samples = sample ? SamplesFrom(*sample, soundTime_) : std::vector<float>();
      // Counts silence that was added too, so each sample is aligned with what the stream has
      // really been given.
      soundTime_ += static_cast<double>(samples.size() / 2) / Sound::kRate;
      std::lock_guard lock(decoder_.mutex_);
      // Seek has cleared the stream under this lock; writing now would put old sound in front of
      // the new.
      if (decoder_.wantedSeek_) return;
      decoder_.sound_->Write(samples);
      decoder_.status_.soundEnded = soundEnded_ = !sample;
    }
  }

  void DecodePicture() {
    const gst::Owned<GstSample> sample = pictures_.Read();
    std::optional<VideoFrame> frame = sample ? std::optional(FrameOf(*sample)) : std::nullopt;
    std::lock_guard lock(decoder_.mutex_);
    if (decoder_.wantedSeek_) return;
    decoder_.status_.picturesEnded = !frame;
    if (!frame) return;
    decoder_.status_.decodedUpTo = frame->time + 1 / info_.frameRate;
    // The player is already past this picture, so those queued before it are of no use. It is kept
    // itself, so a decoder that lags still has something to show.
    if (frame->time < decoder_.lateBefore_) decoder_.frames_.clear();
    decoder_.frames_.push_back(std::move(*frame));
  }

  VideoDecoder& decoder_;
  const std::stop_token stop_;
  TrackReader pictures_;
  std::optional<TrackReader> sound_;
  VideoInfo info_;
  double soundTime_ = 0;  // of the next sample for the stream
  bool soundEnded_ = false;
};

VideoDecoder::VideoDecoder(std::filesystem::path file)
    : thread_([this, file = std::move(file)](std::stop_token stop) {
        // Ends the wait in Run at once when the thread is asked to stop.
        const std::stop_callback wakeUp(stop, [this] { wake_.notify_one(); });
        try {
          Session(*this, file, stop).Run();
        } catch (const std::exception& error) {
          std::lock_guard lock(mutex_);
          status_.fault = error.what();
        }
      }) {}

VideoDecoder::Status VideoDecoder::GetStatus() const {
  std::lock_guard lock(mutex_);
  Status status = status_;
  status.hasFrames = sought_ || !frames_.empty();
  return status;
}

void VideoDecoder::Seek(double seconds) {
  std::lock_guard lock(mutex_);
  // Replaces a request not yet served, so quick successive seeks cost only the last.
  wantedSeek_ = seconds;
  status_.isSeeking = true;
  // Otherwise Run would decode no more pictures after a seek back from the end.
  status_.picturesEnded = false;
  // After a seek backwards the old limit would make each new picture count as late and empty the
  // queue.
  lateBefore_ = 0;
  frames_.clear();
  sound_->Clear();
  wake_.notify_one();
}

std::optional<VideoFrame> VideoDecoder::TakeFrame(double seconds, bool skipsLate) {
  std::lock_guard lock(mutex_);
  lateBefore_ = skipsLate ? seconds : 0;
  std::optional<VideoFrame> frame = std::exchange(sought_, std::nullopt);
  // With pictures at 1.00, 1.04 and 1.08 and 1.05 asked for, skipping returns 1.04 and drops 1.00;
  // otherwise 1.00 comes now and 1.04 at the next call. A sought picture goes first whatever its
  // time, unless skipping finds a later one due.
  while ((!frame || skipsLate) && !frames_.empty() && frames_.front().time <= seconds + VideoInfo::kStampTolerance) {
    frame = std::move(frames_.front());
    frames_.pop_front();
  }
  if (frame) wake_.notify_one();
  return frame;
}

}  // namespace engine
