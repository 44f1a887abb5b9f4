/*
 * Turns numbered pictures and a live sound mix into an MP4 file by way of a GStreamer pipeline.
 * AddPicture and Finish leave their orders under mutex_. The thread in Run picks them up in
 * WriteAll, fetches the sound that belongs before each picture and hands both to Writer, which
 * stamps them and pushes them into the pipeline. A complete file needs the call to Finish: a stop
 * without it ends in Cancelled. Run closes the pipeline before it publishes the outcome.
 */
#include "engine/media/VideoEncoder.h"

#include <gst/app/gstappsrc.h>

#include "engine/core/Tasks.h"
#include "engine/data/DataError.h"
#include "engine/media/Pipeline.h"
#include "engine/sound/Sound.h"

namespace engine {
namespace {

constexpr auto kPollInterval = std::chrono::milliseconds(2);
// MP3 coding delays sound by this many samples, and MP4 players do not take them off: they are left out at the start.
constexpr size_t kMp3Delay = 1105;

// A key frame each second keeps seeking quick.
std::string DescribeH264(const VideoEncoder::Settings& settings) {
  if (gst::HasElement("openh264enc"))
    return fmt::format(
        "openh264enc name=encoder bitrate={} gop-size={} rate-control=bitrate complexity=low multi-thread=2 "
        "slice-mode=n-slices num-slices=2",
        settings.bitRate, settings.frameRate);
  // x264enc counts its bit rate in thousands, openh264enc in single bits: 8,000,000 becomes 8000
  // here.
  if (gst::HasElement("x264enc"))
    return fmt::format("x264enc name=encoder bitrate={} key-int-max={} speed-preset=veryfast tune=zerolatency",
                       settings.bitRate / 1000, settings.frameRate);
  throw DataError("no H.264 encoder is installed");
}

// Writer finds the elements by the names given here. The queue of two pictures lets a slow encoder
// hold up the source, which WritePicture notices. The queue behind the encoder has no limit, so
// coded pictures can pile up while the muxer waits for sound.
std::string Describe(const VideoEncoder::Settings& settings) {
  // Players take small pictures without a note for BT.601 and large ones for BT.709: convert as they expect.
  std::string description = fmt::format(
      "mp4mux name=mux ! filesink name=file "
      "appsrc name=pictures format=time caps=video/x-raw,format=RGBx,width={},height={},framerate={}/1 ! "
      "videoconvert ! video/x-raw,format=I420,colorimetry={} ! videorate ! "
      "queue max-size-buffers=2 max-size-bytes=0 max-size-time=0 ! {} ! h264parse ! "
      "queue max-size-buffers=0 max-size-bytes=0 max-size-time=0 ! mux.",
      settings.size.x, settings.size.y, settings.frameRate, settings.size.y > 576 ? "bt709" : "bt601",
      DescribeH264(settings));
  if (settings.hasSound)
    description += fmt::format(
        " appsrc name=sound format=time max-bytes=0 caps=audio/x-raw,format=F32LE,layout=interleaved,channels=2,"
        "rate={} ! audioconvert ! lamemp3enc target=bitrate bitrate=160 cbr=true ! mpegaudioparse ! mux.",
        Sound::kRate);
  return description;
}

// At the end of a stream GStreamer drains OpenH264 with an empty picture, which that refuses with an error on the
// console. It holds no pictures back, so the end is led round it.
void SkipDraining(GstElement* encoder) {
  if (GST_OBJECT_NAME(gst_element_get_factory(encoder)) != std::string_view("openh264enc")) return;
  const auto passEnd = [](GstPad*, GstPadProbeInfo* info, void* element) {
    GstEvent* event = GST_PAD_PROBE_INFO_EVENT(info);
    if (GST_EVENT_TYPE(event) != GST_EVENT_EOS) return GST_PAD_PROBE_OK;
    const gst::Owned<GstPad> output(gst_element_get_static_pad(GST_ELEMENT(element), "src"));
    // Pushing takes over the reference to the event, and HANDLED tells the pad neither to pass it
    // on nor to release it.
    gst_pad_push_event(output.get(), event);
    return GST_PAD_PROBE_HANDLED;
  };
  const gst::Owned<GstPad> input(gst_element_get_static_pad(encoder, "sink"));
  gst_pad_add_probe(input.get(), GST_PAD_PROBE_TYPE_EVENT_DOWNSTREAM, passEnd, encoder, nullptr);
}

// The buffer keeps `owner`, of which `bytes` are a part.
template <class Owner>
GstBuffer* Wrap(std::shared_ptr<Owner> owner, std::span<const std::byte> bytes) {
  using Kept = std::shared_ptr<Owner>;
  // The heap copy of the pointer holds the owner until GStreamer frees the buffer, which may be
  // after the caller has let go. The memory is read-only because several buffers can show the same
  // picture.
  return gst_buffer_new_wrapped_full(GST_MEMORY_FLAG_READONLY, const_cast<std::byte*>(bytes.data()), bytes.size(), 0,
                                     bytes.size(), new Kept(std::move(owner)),
                                     [](void* kept) { delete static_cast<Kept*>(kept); });
}

// `first` and `count` are in frames or samples, `rate` of them a second.
void Push(GstElement* source, GstBuffer* buffer, int64_t first, int64_t count, int rate) {
  GST_BUFFER_PTS(buffer) = gst_util_uint64_scale(first, GST_SECOND, rate);
  // The duration is the difference of two rounded times, so each buffer ends exactly where the
  // next begins. At 30 a second, frame 1 starts at 33333333 ns and lasts 33333333, frame 2 starts
  // at 66666666 and lasts 33333334.
  GST_BUFFER_DURATION(buffer) = gst_util_uint64_scale(first + count, GST_SECOND, rate) - GST_BUFFER_PTS(buffer);
  gst_app_src_push_buffer(GST_APP_SRC(source), buffer);
}

}  // namespace

class VideoEncoder::Writer {
 public:
  explicit Writer(const Settings& settings)
      : settings_(settings),
        pipeline_(Describe(settings)),
        pictures_(pipeline_.Element("pictures")),
        sound_(settings.hasSound ? pipeline_.Element("sound") : nullptr) {
    // The file sink opens its location as the pipeline starts, so the path must be set before
    // PLAYING.
    g_object_set(pipeline_.Element("file"), "location", settings.file.c_str(), nullptr);
    SkipDraining(pipeline_.Element("encoder"));
    pipeline_.SetState(GST_STATE_PLAYING);
  }

  // The first picture stands from the beginning.
  void WritePicture(int64_t frame, Image image, const std::stop_token& stop) {
    // The caps of the source promise one fixed size, and the buffers carry none of their own.
    if (Int2(image.Width(), image.Height()) != settings_.size) throw DataError("a picture has the wrong size");
    // The rate converter fills a gap with the nearer picture, which would show the new one too early.
    if (last_) HoldUntil(frame);
    last_ = std::make_shared<const Image>(std::move(image));
    // A first picture for frame 5 is pushed at 0 and, by the next line, again at 5. If one for
    // frame 9 follows, the old picture is first repeated at 8 and the new one starts at 9.
    PushLast(nextFrame_);
    HoldUntil(frame + 1);
    while (!pipeline_.Poll() && gst_app_src_get_current_level_buffers(GST_APP_SRC(pictures_)) > 1) Pause(stop);
  }

  // Counts in floats, two to a sample, so 2210 are dropped at the start. If the first call brings
  // 3200, the remaining 990 become 495 samples stamped from 0; if it brings 1000, all go and 1210
  // are still to be skipped.
  void WriteSound(std::vector<float> stereo) {
    const size_t skipped = std::min(stereo.size(), toSkip_);
    toSkip_ -= skipped;
    if (!sound_ || stereo.size() == skipped) return;
    const auto kept = std::make_shared<const std::vector<float>>(std::move(stereo));
    const std::span<const float> samples = std::span(*kept).subspan(skipped);
    const auto count = static_cast<int64_t>(samples.size() / 2);
    Push(sound_, Wrap(kept, std::as_bytes(samples)), nextSample_, count, Sound::kRate);
    nextSample_ += count;
  }

  void Finish(int64_t frameCount, const std::stop_token& stop) {
    if (!last_) throw DataError("no picture was recorded");
    // Carries the last picture to the end: with nextFrame_ at 10 and 60 frames in all it is pushed
    // once more at 59, and videorate fills the frames between.
    HoldUntil(frameCount);
    // The muxer completes the file only when each of its inputs has ended.
    gst_app_src_end_of_stream(GST_APP_SRC(pictures_));
    if (sound_) gst_app_src_end_of_stream(GST_APP_SRC(sound_));
    while (!pipeline_.Poll()) Pause(stop);
  }

 private:
  void HoldUntil(int64_t frame) {
    if (nextFrame_ < frame) PushLast(frame - 1);
  }

  void PushLast(int64_t frame) {
    Push(pictures_, Wrap(last_, std::as_bytes(last_->Pixels())), frame, 1, settings_.frameRate);
    nextFrame_ = frame + 1;
  }

  static void Pause(const std::stop_token& stop) {
    if (stop.stop_requested()) throw Cancelled();
    std::this_thread::sleep_for(kPollInterval);
  }

  // Refers to the encoder's own member, which is destroyed after the writer.
  const Settings& settings_;
  gst::Pipeline pipeline_;
  GstElement* const pictures_;
  GstElement* const sound_;
  std::shared_ptr<const Image> last_;
  int64_t nextFrame_ = 0;
  int64_t nextSample_ = 0;
  size_t toSkip_ = kMp3Delay * 2;
};

// The writer is built on the caller's thread, so that its exceptions leave the constructor, and
// from the member settings_, as it keeps a reference and the parameter has been moved from.
VideoEncoder::VideoEncoder(Settings settings)
    : settings_(std::move(settings)),
      writer_(std::make_unique<Writer>(settings_)),
      thread_([this](std::stop_token stop) { Run(stop); }) {}

VideoEncoder::~VideoEncoder() = default;

void VideoEncoder::AddPicture(int64_t frame, PictureSource picture) {
  std::lock_guard lock(mutex_);
  // Once the thread has finished nobody would take the picture.
  if (outcome_) return;
  pictures_.push_back({frame, std::move(picture)});
  wake_.notify_one();
}

size_t VideoEncoder::PicturesWaiting() const {
  std::lock_guard lock(mutex_);
  return pictures_.size();
}

void VideoEncoder::Finish(int64_t frameCount) {
  std::lock_guard lock(mutex_);
  frameCount_ = frameCount;
  wake_.notify_one();
}

std::optional<std::string> VideoEncoder::Outcome() const {
  std::lock_guard lock(mutex_);
  return outcome_;
}

void VideoEncoder::WriteAll(std::stop_token stop) {
  const auto timeOf = [this](int64_t frame) { return static_cast<double>(frame) / settings_.frameRate; };
  std::unique_lock lock(mutex_);
  // Waiting pictures are written even after Finish; the loop ends only when the queue is empty and
  // either a frame count or a stop has come.
  while (wake_.wait(lock, stop, [this] { return !pictures_.empty() || frameCount_; }) && !pictures_.empty()) {
    Picture picture = std::move(pictures_.front());
    pictures_.pop_front();
    lock.unlock();
    // Called without the lock, as making the picture may take long. The exchange destroys the
    // source, with all it has captured, right after the call.
    Image image = std::exchange(picture.source, nullptr)();
    writer_->WriteSound(sound_->Take(timeOf(picture.frame) - LiveSoundMix::kDelay));
    writer_->WritePicture(picture.frame, std::move(image), stop);
    lock.lock();
  }
  if (!frameCount_) throw Cancelled();
  const int64_t frameCount = *frameCount_;
  lock.unlock();
  // The rest of the sound is taken up to the very end, without the delay held back in the loop.
  writer_->WriteSound(sound_->Take(timeOf(frameCount)));
  writer_->Finish(frameCount, stop);
}

void VideoEncoder::Run(std::stop_token stop) {
  std::string fault;
  try {
    WriteAll(stop);
  } catch (const std::exception& error) {
    fault = error.what();
  }
  // It must precede the removal and the outcome: whoever sees an outcome finds the file closed.
  writer_.reset();  // closes the file
  std::error_code ignored;
  if (!fault.empty() && std::filesystem::is_regular_file(settings_.file, ignored))
    std::filesystem::remove(settings_.file, ignored);
  std::lock_guard lock(mutex_);
  pictures_.clear();
  outcome_ = std::move(fault);
}

}  // namespace engine
