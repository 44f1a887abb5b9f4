#pragma once

#include <memory>

#include "collaboration/sessions/avatars/EasedPose.h"
#include "engine/data/Record.h"

namespace engine {
class Material;
}

namespace brindlow {

// Another user's pointer ray: a full beam, or a stub at each end, as the site's preference says. Its object is active
// while that user shares the pointer.
class RemoteUserPointer : public engine::Component {
  RECORD(RemoteUserPointer);

 public:
  void SetMaterial(const std::shared_ptr<engine::Material>& material);
  void SetTransform(bool transmit, engine::Vec3 position, engine::Vec3 rotation, float length);

 protected:
  void OnWake() override;
  void OnUpdate() override { pose_.Step(Owner()); }

 private:
  engine::Ref<engine::SceneObject> beam_, cursor_, pointerStart_, pointerEnd_;
  EasedPose pose_;
};

}  // namespace brindlow
