#pragma once

#include <vector>

#include "engine/devices/openxr/OpenXr.h"
#include "engine/render/GraphicsContext.h"

namespace engine::openxr {

// The extension through which a run-time shares this context; none when `offered` lacks it.
const char* GraphicsExtension(const GraphicsContext::Handles& handles, const std::vector<std::string>& offered);

// Makes the session that shares the context, which must be current.
XrResult CreateSession(XrInstance instance, XrSystemId system, const GraphicsContext::Handles& handles,
                       XrSession& session);

// The pictures of a swapchain as OpenGL textures.
std::vector<uint32_t> TexturesOf(XrSwapchain swapchain);

// The best of the offered colour formats; 0 when none will do.
int64_t ChooseFormat(const std::vector<int64_t>& offered);
bool IsLinear(int64_t format);  // run-times read every format that is not sRGB as linear light

}  // namespace engine::openxr
