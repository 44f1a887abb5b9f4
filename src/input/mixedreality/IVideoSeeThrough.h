#pragma once

#include <memory>

namespace engine {
class Material;
}

namespace brindlow {

// The extras of a video see-through headset, which only its maker's kit can provide. This program links no such
// kit: a component that does implements this and is bound to the VarjoManager.
class IVideoSeeThrough {
 public:
  virtual ~IVideoSeeThrough() = default;

  virtual bool StartCameraSubsystem() = 0;  // false when the headset has none
  // Real things within this range of distances hide the picture, while depth estimation is on.
  virtual void SetDepthTestRange(float nearest, float farthest) = 0;
  virtual void SetDepthEstimation(bool isOn) = 0;
  // The cubemap stream together with the camera metadata that it needs. Tells whether they run now.
  virtual bool SetEnvironmentStream(bool isOn) = 0;
  virtual std::shared_ptr<engine::Material> LatestEnvironment() = 0;  // as a sky; none before the first frame
};

}  // namespace brindlow
