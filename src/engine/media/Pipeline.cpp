#include "engine/media/Pipeline.h"

#include "engine/data/DataError.h"
#include "engine/media/ChildProcess.h"

namespace engine::gst {
namespace {

[[noreturn]] void Throw(GError* error) {
  const std::string text = error ? error->message : "unknown failure";
  g_clear_error(&error);
  throw DataError(text);
}

// To look for new plug-ins GStreamer forks the program, which stalls every thread and causes a page fault at the next
// write to each page. So the registry is updated by one of GStreamer's tools in a process of its own, where they are
// installed.
bool UpdatePluginListApart() {
  try {
    ChildProcess{.command = {"gst-inspect-1.0", "--exists", "filesrc"},
                 .timeoutSeconds = 120,
                 .mostMemoryBytes = std::numeric_limits<size_t>::max()}
        .Run();
    return true;
  } catch (const DataError&) {
    return false;
  }
}

void Start() {
  static std::once_flag once;
  std::call_once(once, [] {
    char program[] = "brindlow-xr", noUpdate[] = "--gst-disable-registry-update";
    char* words[] = {program, noUpdate, nullptr};
    char** arguments = words;
    int count = UpdatePluginListApart() ? 2 : 1;
    GError* error = nullptr;
    if (!gst_init_check(&count, &arguments, &error)) Throw(error);
  });
}

}  // namespace

bool HasElement(const char* factory) {
  Start();
  return Owned<GstElementFactory>(gst_element_factory_find(factory)) != nullptr;
}

Pipeline::Pipeline(const std::string& description) {
  Start();
  GError* error = nullptr;
  GstElement* made = gst_parse_launch_full(description.c_str(), nullptr, GST_PARSE_FLAG_FATAL_ERRORS, &error);
  if (!made) Throw(error);
  pipeline_.reset(GST_ELEMENT(gst_object_ref_sink(made)));
  bus_.reset(gst_element_get_bus(made));
}

Pipeline::~Pipeline() {
  gst_element_set_state(Get(), GST_STATE_NULL);
}

GstElement* Pipeline::Element(const char* name) const {
  GstElement* element = gst_bin_get_by_name(GST_BIN(Get()), name);
  assert(element);
  gst_object_unref(element);  // the pipeline holds it
  return element;
}

void Pipeline::SetState(GstState state) {
  if (gst_element_set_state(Get(), state) != GST_STATE_CHANGE_FAILURE) return;
  Poll();
  throw DataError("it can't be started");
}

bool Pipeline::Poll() {
  while (const Owned<GstMessage> message{gst_bus_pop(bus_.get())}) {
    if (GST_MESSAGE_TYPE(message.get()) == GST_MESSAGE_EOS) hasEnded_ = true;
    if (GST_MESSAGE_TYPE(message.get()) != GST_MESSAGE_ERROR) continue;
    GError* error = nullptr;
    gst_message_parse_error(message.get(), &error, nullptr);
    Throw(error);
  }
  return hasEnded_;
}

}  // namespace engine::gst
