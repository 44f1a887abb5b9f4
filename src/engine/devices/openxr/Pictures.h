#pragma once

#include "engine/devices/openxr/Instance.h"
#include "engine/devices/XrDevice.h"

namespace engine::openxr {

// The pictures that go to the headset, two at a time.
class Pictures {
 public:
  Pictures(Instance& instance, XrSystemId system, XrSession session);
  ~Pictures();
  Pictures(const Pictures&) = delete;
  Pictures& operator=(const Pictures&) = delete;
  bool IsReady() const { return chains_.size() == 2; }

  // Takes the next pictures for the eyes as they will be at `time`. Empty on failure; if that is because nobody knows
  // where the head looks, the layer goes on with the last ones.
  const HeadsetPictures& Begin(XrSpace origin, XrTime time);
  // Gives them back; afterwards the layer can be shown.
  void End();
  const std::vector<XrCompositionLayerProjectionView>& LayerViews() const { return layerViews_; }

 private:
  struct Chain {
    XrSwapchain swapchain;
    Int2 size;
    std::vector<uint32_t> textures;
  };

  bool Take(const Chain& chain, uint32_t& image) const;

  void KeepPosition(std::array<XrView, 2>& views, bool isValid);

  Instance& instance_;
  XrSession session_;
  bool isLinear_ = false;
  glm::vec3 betweenEyes_{0, 1.65f, 0};  // when the position was last valid, in OpenXR's axes
  float eyeDistance_ = 0.064f;
  std::vector<Chain> chains_;
  std::vector<XrCompositionLayerProjectionView> layerViews_;
  bool areTaken_ = false;
  HeadsetPictures pictures_;
};

}  // namespace engine::openxr
