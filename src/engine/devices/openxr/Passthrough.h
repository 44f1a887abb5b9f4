#pragma once

#include <optional>

#include "engine/devices/openxr/Instance.h"

namespace engine::openxr {

// The real surroundings behind a picture that is partly transparent. Run-times have one of two ways:
// a blend mode for the whole frame, or a layer of their own beneath ours.
class Passthrough {
 public:
  Passthrough(Instance& instance, XrSystemId system, XrSession session);
  ~Passthrough();
  Passthrough(const Passthrough&) = delete;
  Passthrough& operator=(const Passthrough&) = delete;

  bool IsAvailable() const { return hasBlendMode_ || hasLayers_; }
  void Set(bool on);
  bool IsOn() const { return isOn_; }

  XrEnvironmentBlendMode BlendMode() const;
  // Goes beneath the others while it is on; none where the blend mode does the job.
  const XrCompositionLayerBaseHeader* Layer() const;

 private:
  bool CreateLayer();

  Instance& instance_;
  XrSession session_;
  XrEnvironmentBlendMode usualMode_ = XR_ENVIRONMENT_BLEND_MODE_OPAQUE;
  bool hasBlendMode_ = false;
  bool hasLayers_ = false;
  bool isOn_ = false;
  XrPassthroughFB passthrough_ = XR_NULL_HANDLE;
  XrCompositionLayerPassthroughFB layer_{.type = XR_TYPE_COMPOSITION_LAYER_PASSTHROUGH_FB};
};

}  // namespace engine::openxr
