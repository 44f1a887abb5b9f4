#pragma once

#include <memory>

#include "engine/devices/openxr/OpenXr.h"
#include "engine/render/GraphicsContext.h"

namespace engine::openxr {

inline constexpr const char* kClosed = "the headset's run-time was closed";  // why there is no headset

// The connection to the run-time. Making one can start the run-time, so it outlives a headset that was lost.
class Instance {
 public:
  // None without a run-time that can share the context; `reason` then says which it is.
  static std::unique_ptr<Instance> Connect(const GraphicsContext::Handles& graphics, std::string& reason);
  ~Instance();
  Instance(const Instance&) = delete;
  Instance& operator=(const Instance&) = delete;

  XrInstance Handle() const { return handle_; }
  const std::vector<std::string>& Extensions() const { return extensions_; }  // those switched on
  std::string RuntimeName() const;
  bool FindHeadset(XrSystemId& system, std::string& reason);

  // The next event; false when there is none. An instance that the run-time has closed, or wants to, is lost.
  bool ReadEvent(XrEventDataBuffer& event);
  // For the results of all calls, as any may be the first to hear that the instance is lost. True when it worked;
  // otherwise it is logged, once for each call and result.
  bool Check(XrResult result, const char* call);
  // The same for calls without which there are no pictures. A run-time that has crashed may only say that it failed.
  bool CheckVital(XrResult result, const char* call);
  bool IsLost() const { return isLost_; }

 private:
  Instance() = default;

  XrInstance handle_ = XR_NULL_HANDLE;
  std::vector<std::string> extensions_;
  bool isLost_ = false;
};

}  // namespace engine::openxr
