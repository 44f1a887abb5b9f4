#include "engine/media/TrackReader.h"

#include <gst/app/gstappsink.h>

#include "engine/core/Tasks.h"
#include "engine/data/DataError.h"
#include "engine/sound/Sound.h"

namespace engine::gst {
namespace {

constexpr GstClockTime kPollInterval = 20 * GST_MSECOND;
constexpr double kPatience = 60;  // seconds without any result

// decodebin's answers to "autoplug-select"; its header is not installed.
enum Selection { kTry = 0, kSkip = 2 };

std::string Describe(TrackReader::Track track) {
  const bool isPicture = track == TrackReader::Track::Picture;
  const std::string conversion =
      isPicture ? "videoconvert n-threads=2 ! video/x-raw,format=I420 ! videoflip video-direction=auto"
                : fmt::format(
                      "audioconvert ! audioresample ! audio/x-raw,format=F32LE,layout=interleaved,channels=2,"
                      "rate={}",
                      Sound::kRate);
  return fmt::format(
      "filesrc name=file ! decodebin name=decoder expose-all-streams=false caps=\"{}/x-raw(ANY)\" ! {} ! "
      "appsink name=sink sync=false max-buffers={} enable-last-sample=false",
      isPicture ? "video" : "audio", conversion, isPicture ? 2 : 16);
}

// A demuxer reads the file on a thread of its own, which it pauses when it finds no streams. If that happens while
// decodebin is still setting it up, decodebin swallows the error, and the pipeline would wait for ever.
bool HasDemuxerGivenUp(GstElement* decoder) {
  const auto look = [](const GValue* item, void* hasGivenUp) {
    auto* element = GST_ELEMENT(g_value_get_object(item));
    const Owned<GstPad> input(gst_element_get_static_pad(element, "sink"));
    if (!input || gst_pad_get_task_state(input.get()) != GST_TASK_PAUSED) return;
    // Its thread holds this lock while it works: an Ogg demuxer also pauses it for its first seek.
    if (!GST_PAD_STREAM_TRYLOCK(input.get())) return;
    GST_PAD_STREAM_UNLOCK(input.get());
    GST_OBJECT_LOCK(element);
    *static_cast<bool*>(hasGivenUp) |= element->numsrcpads == 0;
    GST_OBJECT_UNLOCK(element);
  };
  bool hasGivenUp = false;
  GstIterator* elements = gst_bin_iterate_elements(GST_BIN(decoder));
  gst_iterator_foreach(elements, look, &hasGivenUp);  // stops early if the bin changes; the next call sees all
  gst_iterator_free(elements);
  return hasGivenUp;
}

}  // namespace

TrackReader::TrackReader(const std::filesystem::path& file, Track track, std::stop_token stop)
    : track_(track), stop_(std::move(stop)), pipeline_(Describe(track)), sink_(pipeline_.Element("sink")) {
  g_object_set(pipeline_.Element("file"), "location", file.c_str(), nullptr);
  g_signal_connect(pipeline_.Element("decoder"), "autoplug-select", G_CALLBACK(SelectElement), this);
  g_signal_connect(pipeline_.Element("decoder"), "autoplug-continue", G_CALLBACK(NoteStream), this);
  pipeline_.SetState(GST_STATE_PLAYING);
  WaitUntil([this] {
    if (HasDemuxerGivenUp(pipeline_.Element("decoder"))) {
      pipeline_.Poll();  // throws the pipeline's own error, if it reported one
      throw DataError("it has no playable streams");
    }
    return gst_element_get_state(pipeline_.Get(), nullptr, nullptr, kPollInterval) == GST_STATE_CHANGE_SUCCESS;
  });
}

// Files come from other people: a playlist among them must not make the program fetch addresses.
int TrackReader::SelectElement(GstElement*, GstPad*, GstCaps*, GstElementFactory* factory, TrackReader* self) {
  const std::string_view kind = gst_element_factory_get_metadata(factory, GST_ELEMENT_METADATA_KLASS);
  const auto has = [&](std::string_view word) { return kind.find(word) != kind.npos; };
  const bool fetches = has("Adaptive") || std::string_view(GST_OBJECT_NAME(factory)) == "sdpdemux";
  const bool isForOtherTrack = has("Decoder") && has(self->track_ == Track::Picture ? "Audio" : "Video");
  return fetches || isForOtherTrack ? kSkip : kTry;
}

gboolean TrackReader::NoteStream(GstElement*, GstPad*, GstCaps* caps, TrackReader* self) {
  if (gst_caps_get_size(caps) > 0 &&
      g_str_has_prefix(gst_structure_get_name(gst_caps_get_structure(caps, 0)), "audio/"))
    self->fileHasSound_ = true;
  return true;
}

template <class Step>
void TrackReader::WaitUntil(const Step& step) {
  const Stopwatch watch;
  do {
    if (stop_.stop_requested()) throw Cancelled();
    if (watch.Seconds() > kPatience) throw DataError("the decoder does not answer");
    pipeline_.Poll();
  } while (!step());
}

double TrackReader::Length() const {
  gint64 length = 0;
  const bool isKnown = gst_element_query_duration(sink_, GST_FORMAT_TIME, &length) && length > 0;
  return isKnown ? static_cast<double>(length) / GST_SECOND : 0;
}

void TrackReader::Seek(double seconds) {
  const auto flags = static_cast<GstSeekFlags>(GST_SEEK_FLAG_FLUSH | GST_SEEK_FLAG_ACCURATE);
  if (!gst_element_seek_simple(pipeline_.Get(), GST_FORMAT_TIME, flags, std::llround(seconds * GST_SECOND)))
    throw DataError("the file does not allow seeking");
}

Owned<GstSample> TrackReader::Read() {
  Owned<GstSample> sample;
  WaitUntil([&] {
    sample.reset(gst_app_sink_try_pull_sample(GST_APP_SINK(sink_), kPollInterval));
    return sample || gst_app_sink_is_eos(GST_APP_SINK(sink_));
  });
  if (!sample) pipeline_.Poll();  // an error ends the stream too
  return sample;
}

double TrackReader::TimeOf(GstSample& sample) {
  const GstClockTime stamp = GST_BUFFER_PTS(gst_sample_get_buffer(&sample));
  guint64 time = 0;
  const int sign = GST_CLOCK_TIME_IS_VALID(stamp)
                       ? gst_segment_to_stream_time_full(gst_sample_get_segment(&sample), GST_FORMAT_TIME, stamp, &time)
                       : 0;
  return sign * static_cast<double>(time) / GST_SECOND;
}

}  // namespace engine::gst
