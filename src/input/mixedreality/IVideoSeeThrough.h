#pragma once

#include <memory>

namespace engine {
class Material;
}

namespace brindlow {

// Features of a video see-through headset that need its maker's SDK. This program links no such SDK; a component that
// does would implement this, and be set on the VarjoManager.
class IVideoSeeThrough {
 public:
  virtual ~IVideoSeeThrough() = default;

  virtual bool StartCameraSubsystem() = 0;  // false when the headset has none
  // Real objects within this range of distances occlude the rendered ones, while depth estimation is on.
  virtual void SetDepthTestRange(float nearest, float farthest) = 0;
  virtual void SetDepthEstimation(bool isOn) = 0;
  // The stream of environment cubemaps, with the camera metadata that it needs. Returns whether it is running now.
  virtual bool SetEnvironmentStream(bool isOn) = 0;
  virtual std::shared_ptr<engine::Material> LatestEnvironment() = 0;  // as a sky; none before the first frame
};

}  // namespace brindlow
