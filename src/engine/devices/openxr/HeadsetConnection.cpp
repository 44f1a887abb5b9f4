/*
 * Keeps one connection to the headset's run-time and makes it when first needed. Open builds a
 * device on it; Look checks for a headset and drops a lost connection, so that a later call makes
 * a new one.
 */
#include "engine/devices/HeadsetConnection.h"

#include "engine/devices/openxr/Instance.h"
#include "engine/devices/openxr/OpenXrDevice.h"

namespace engine {

HeadsetConnection::HeadsetConnection(const GraphicsContext& context)
    : context_(context), handles_(context.NativeHandles()) {}
HeadsetConnection::~HeadsetConnection() = default;

bool HeadsetConnection::Connect(std::string& reason) {
  if (!instance_) instance_ = openxr::Instance::Connect(handles_, reason);
  return instance_ != nullptr;
}

std::unique_ptr<XrDevice> HeadsetConnection::Open(std::string& reason) {
  return Connect(reason) ? openxr::OpenDevice(*instance_, context_, reason) : nullptr;
}

// Returns an empty text when a headset is there, otherwise the reason why not.
std::string HeadsetConnection::Look() {
  const int timesClosed = timesClosed_;
  LetGoIfClosing();
  std::string reason = openxr::kClosed;
  if (timesClosed_ != timesClosed) return reason;  // to connect again at once would start it again
  XrSystemId system = XR_NULL_SYSTEM_ID;
  if (Connect(reason) && instance_->FindHeadset(system, reason)) return "";
  // The search itself may have found the instance lost.
  LetGoIfClosing();
  return reason;
}

void HeadsetConnection::LetGoIfClosing() {
  if (!instance_) return;
  XrEventDataBuffer event;
  // The events are dropped; reading them is what lets the instance notice its end.
  while (!instance_->IsLost() && instance_->ReadEvent(event)) {
  }
  if (!instance_->IsLost()) return;
  instance_.reset();
  ++timesClosed_;
}

}  // namespace engine
