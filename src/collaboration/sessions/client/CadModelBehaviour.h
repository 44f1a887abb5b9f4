#pragma once

#include "collaboration/sessions/avatars/EasedPose.h"
#include "collaboration/sessions/client/PoseThrottle.h"
#include "engine/core/SceneObject.h"
#include "protocol/ICADModel.h"

namespace brindlow {

class CADModelNetworkBehaviour;
class CADModelViewModel;

// The companion of the session's shared model. It has the announced model and experience loaded. The presenter's
// sends the model's pose; everybody else's eases the model towards it.
class CadModelBehaviour : public engine::Component, public ICADModel {
 public:
  void Initialise(CADModelViewModel& modelView);

  void LoadModel(ExperienceType expType, const std::vector<std::string>& additionalExperienceIds,
                 const std::string& modelID, const std::string& expId, bool useLayoutHeightOffset) override;
  void SetTransform(engine::Vec3 position, engine::Vec3 rotation, float scale) override;  // the presenter ignores it
  void RefreshTransform() override;

  std::string SelectedComponent() const override;
  void SelectComponent(const std::string& instanceName) override;
  void ComponentSelected(const std::string& instanceName) override;
  void ComponentHidden(const std::string& instanceName) override;
  void ComponentShown(const std::string& instanceName) override;
  void ComponentAllShown() override;

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void HostingChanged(bool isHosting);
  void SetTarget(const PoseThrottle::Pose& pose);
  void SendPose();
  void Follow();
  bool IsAtTarget() const;
  void JumpToTarget();

  engine::Ref<CADModelNetworkBehaviour> modelNetworkBehaviour_;
  engine::Ref<CADModelViewModel> modelView_;  // on the object that is moved
  PoseThrottle throttle_;
  EasedPose pose_;
  engine::Vec3 scale_{1}, scaleVelocity_{0};
  bool isModelReady_ = false;
};

}  // namespace brindlow
