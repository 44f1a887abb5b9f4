#pragma once

#include <gst/gst.h>

#include <memory>
#include <string>

// GStreamer's types stay in this folder: only its sources include this header.
namespace engine::gst {

struct Unref {
  void operator()(GstCaps* caps) const { gst_caps_unref(caps); }
  void operator()(GstMessage* message) const { gst_message_unref(message); }
  void operator()(GstSample* sample) const { gst_sample_unref(sample); }
  void operator()(void* object) const { gst_object_unref(object); }
};
template <class T>
using Owned = std::unique_ptr<T, Unref>;

bool HasElement(const char* factory);

// A GStreamer pipeline, built from a description in the syntax of gst-launch. Its calls may block: not for the main
// thread.
class Pipeline {
 public:
  // Throws DataError when an element is not installed. File names are set as properties, never in the description.
  explicit Pipeline(const std::string& description);
  ~Pipeline();

  GstElement* Get() const { return pipeline_.get(); }
  GstElement* Element(const char* name) const;  // lives as long as the pipeline
  void SetState(GstState state);                // throws DataError when that fails at once

  // Reads the messages that have come. Throws DataError for an error among them; true once the stream has ended.
  bool Poll();

 private:
  Owned<GstElement> pipeline_;
  Owned<GstBus> bus_;
  bool hasEnded_ = false;
};

}  // namespace engine::gst
