#pragma once

#include <atomic>
#include <filesystem>
#include <stop_token>

#include "engine/media/Pipeline.h"

namespace engine::gst {

// Decodes the picture or the sound of a file as fast as it is asked for. Each track has a demuxer of its own, so that
// neither can hold up the other. Calls block, and throw DataError, or Cancelled once `stop` is requested.
class TrackReader {
 public:
  enum class Track {
    Picture,  // I420
    Sound,    // stereo floats at Sound::kRate
  };
  TrackReader(const std::filesystem::path& file, Track track, std::stop_token stop);

  bool FileHasSound() const { return fileHasSound_; }
  double Length() const;  // seconds; 0 when the file does not tell
  void Seek(double seconds);
  Owned<GstSample> Read();  // none at the end

  static double TimeOf(GstSample& sample);  // seconds from the file's beginning

 private:
  static int SelectElement(GstElement*, GstPad*, GstCaps*, GstElementFactory* factory, TrackReader* self);
  static gboolean NoteStream(GstElement*, GstPad*, GstCaps* caps, TrackReader* self);
  template <class Step>
  void WaitUntil(const Step& step);

  const Track track_;
  const std::stop_token stop_;
  std::atomic<bool> fileHasSound_ = false;
  Pipeline pipeline_;  // after what its callbacks use
  GstElement* const sink_;
};

}  // namespace engine::gst
