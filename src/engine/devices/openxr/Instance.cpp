/*
 * Makes the connection to the OpenXR run-time and keeps watch over whether it still stands.
 * Connect lists the offered extensions, picks from them and creates the instance; the other
 * methods work on its handle. Results pass through Check or CheckVital, which log failures and set
 * isLost_, and the owner is to drop an instance that is lost and connect again.
 */
#include "engine/devices/openxr/Instance.h"

#include <set>

#include <openxr/openxr_reflection.h>

#include "engine/core/Log.h"
#include "engine/devices/openxr/Controllers.h"
#include "engine/devices/openxr/Graphics.h"
#include "engine/devices/openxr/PlaneDetection.h"

namespace engine::openxr {
namespace {

constexpr auto kOpenGl = "XR_KHR_opengl_enable";  // its header would bring the window system's

// Needs no instance yet. The list is also empty when the call fails, which Connect takes to mean
// that there is no run-time.
std::vector<std::string> OfferedExtensions() {
  const auto properties = List(XrExtensionProperties{.type = XR_TYPE_EXTENSION_PROPERTIES},
                               [](uint32_t capacity, uint32_t* count, XrExtensionProperties* items) {
                                 return xrEnumerateInstanceExtensionProperties(nullptr, capacity, count, items);
                               });
  std::vector<std::string> names;
  for (const auto& property : properties) names.push_back(property.extensionName);
  return names;
}

// An EGL context gives XR_MNDX_egl_enable, then XR_KHR_opengl_enable, then the wanted ones; with
// GLX the first already is the OpenGL one and isn't added twice. Wanted names are checked against
// the offer because a single unknown one makes xrCreateInstance fail.
std::vector<std::string> ChooseExtensions(const char* graphics, const std::vector<std::string>& offered) {
  std::vector<std::string> chosen{graphics};
  if (chosen[0] != kOpenGl) chosen.push_back(kOpenGl);
  std::vector<std::string> wanted = Controllers::WantedExtensions();
  wanted.push_back(XR_FB_PASSTHROUGH_EXTENSION_NAME);
  wanted.push_back(PlaneDetection::kExtension);
  for (const std::string& name : wanted)
    if (std::find(offered.begin(), offered.end(), name) != offered.end()) chosen.push_back(name);
  return chosen;
}

std::string NameOf(XrResult result) {
  switch (result) {
// The header's list calls this once for each result it knows, which makes one case each. Other
// numbers end in the default as "result" and the number.
#define RESULT_NAME(name, number) \
  case name:                      \
    return #name;
    XR_LIST_ENUM_XrResult(RESULT_NAME)
#undef RESULT_NAME
        default : return fmt::format("result {}", static_cast<int>(result));
  }
}

}  // namespace

std::unique_ptr<Instance> Instance::Connect(const GraphicsContext::Handles& graphics, std::string& reason) {
  // Most machines have no run-time: the loader need not complain about it on the console as well.
  setenv("XR_LOADER_DEBUG", "none", 0);
  const std::vector<std::string> offered = OfferedExtensions();
  const char* extension = GraphicsExtension(graphics, offered);
  if (!extension) {
    reason = offered.empty() ? "no OpenXR run-time is installed and running"
                             : "the headset's run-time can't share the OpenGL context";
    return nullptr;
  }
  // The constructor is private, so std::make_unique can't be used.
  std::unique_ptr<Instance> instance(new Instance);
  instance->extensions_ = ChooseExtensions(extension, offered);
  // These point into the strings of extensions_, which must not change until the instance is
  // created.
  std::vector<const char*> names;
  for (const std::string& name : instance->extensions_) names.push_back(name.c_str());

  XrInstanceCreateInfo info{.type = XR_TYPE_INSTANCE_CREATE_INFO};
  SetText(info.applicationInfo.applicationName, "Brindlow XR");
  SetText(info.applicationInfo.engineName, "Brindlow");
  info.applicationInfo.apiVersion = XR_MAKE_VERSION(1, 0, 0);  // newer headers would shut out older run-times
  info.enabledExtensionCount = static_cast<uint32_t>(names.size());
  info.enabledExtensionNames = names.data();
  if (const XrResult result = xrCreateInstance(&info, &instance->handle_); XR_FAILED(result)) {
    // The destructor runs on this return and must find no handle to destroy.
    instance->handle_ = XR_NULL_HANDLE;
    reason = fmt::format("the OpenXR run-time does not start (error {})", static_cast<int>(result));
    return nullptr;
  }
  return instance;
}

Instance::~Instance() {
  if (handle_ != XR_NULL_HANDLE) xrDestroyInstance(handle_);
}

// The fallback is worded to start a sentence: "The run-time finds no headset".
std::string Instance::RuntimeName() const {
  XrInstanceProperties properties{.type = XR_TYPE_INSTANCE_PROPERTIES};
  return XR_SUCCEEDED(xrGetInstanceProperties(handle_, &properties)) ? properties.runtimeName : "The run-time";
}

bool Instance::FindHeadset(XrSystemId& system, std::string& reason) {
  XrSystemGetInfo info{.type = XR_TYPE_SYSTEM_GET_INFO};
  info.formFactor = XR_FORM_FACTOR_HEAD_MOUNTED_DISPLAY;
  const XrResult result = xrGetSystem(handle_, &info, &system);
  if (XR_SUCCEEDED(result)) return true;
  // These two errors come from a working run-time that has no headset to give. Any other failure
  // counts as a lost connection.
  isLost_ = result != XR_ERROR_FORM_FACTOR_UNAVAILABLE && result != XR_ERROR_FORM_FACTOR_UNSUPPORTED;
  reason = isLost_ ? kClosed : fmt::format("{} finds no headset", RuntimeName());
  return false;
}

bool Instance::ReadEvent(XrEventDataBuffer& event) {
  // Each poll needs a fresh type, since the event before has overwritten it.
  event = {.type = XR_TYPE_EVENT_DATA_BUFFER};
  const XrResult result = xrPollEvent(handle_, &event);
  // XR_EVENT_UNAVAILABLE is a success code: CheckVital would let it pass as an event.
  if (result == XR_EVENT_UNAVAILABLE || !CheckVital(result, "xrPollEvent")) return false;
  if (event.type == XR_TYPE_EVENT_DATA_INSTANCE_LOSS_PENDING) isLost_ = true;
  return true;
}

// Any success code gives true, so callers that care about a special one must look at the result
// themselves.
bool Instance::Check(XrResult result, const char* call) {
  if (result == XR_ERROR_INSTANCE_LOST) isLost_ = true;
  if (XR_SUCCEEDED(result)) return true;
  // Shared by all instances until the program ends: a call that fails in every frame gives one
  // warning, and connecting again doesn't repeat it.
  static std::set<std::pair<std::string, XrResult>> told;
  if (told.emplace(call, result).second) Log::Warning("[OpenXR] {}: {}", call, NameOf(result));
  return false;
}

bool Instance::CheckVital(XrResult result, const char* call) {
  // Check alone doesn't take this error for a loss.
  if (result == XR_ERROR_RUNTIME_FAILURE) isLost_ = true;
  return Check(result, call);
}

}  // namespace engine::openxr
