#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class MeshRenderer;
}

namespace brindlow {

// Moves a loaded cloud, in a frame, along in front of the user until a click places it.
class CloudPositioningManager : public engine::Component {
  RECORD(CloudPositioningManager);

 public:
  static inline engine::Ref<CloudPositioningManager> Instance;

  void OnPointCloudRenderComplete(bool isParticles);  // takes up the cloud that PointCloudManager built last
  void OnPrimaryClick();

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  engine::Vec3 pointCloudStartingRotation_{0};
  engine::Ref<engine::SceneObject> pc_;            // the cloud's root
  engine::Ref<engine::MeshRenderer> pcContainer_;  // the frame
  engine::Ref<engine::SceneObject> cameraAnchor_;  // what the frame follows
  bool isFollowingHead_ = false;
  float yaw_ = 0, rotateVelocity_ = 0;
};

}  // namespace brindlow
