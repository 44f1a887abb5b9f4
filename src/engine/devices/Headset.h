#pragma once

#include <memory>
#include <string>

namespace engine {

class GraphicsContext;
class XrDevice;

// The headset that the machine's OpenXR run-time offers. None without a run-time or headset; `reason`
// then says which. Nothing drawn with the context may outlive it.
std::unique_ptr<XrDevice> OpenHeadset(const GraphicsContext& context, std::string& reason);

// Whether there would be one. Takes a while: for workers. Never while a headset is open.
bool IsHeadsetThere();

}  // namespace engine
