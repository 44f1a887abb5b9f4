#pragma once

#include "engine/devices/openxr/Instance.h"
#include "engine/devices/XrDevice.h"

namespace engine::openxr {

// The headset of this run-time, which must outlive it. None when it can't be used; `reason` then says why.
std::unique_ptr<XrDevice> OpenDevice(Instance& instance, const GraphicsContext& context, std::string& reason);

}  // namespace engine::openxr
