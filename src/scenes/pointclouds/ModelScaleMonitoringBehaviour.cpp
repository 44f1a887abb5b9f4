/*
 * Polls the x scale of its object and passes changes on, so that point sizes can follow the model.
 */
#include "scenes/pointclouds/ModelScaleMonitoringBehaviour.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "scenes/pointclouds/PointCloudScalingManager.h"

namespace brindlow {

COMPONENT(ModelScaleMonitoringBehaviour, FIELD(checkFrequency_))

void ModelScaleMonitoringBehaviour::OnUpdate() {
  if (frames_++ <= checkFrequency_) return;
  frames_ = 0;
  PointCloudScalingManager* scaling = PointCloudScalingManager::Instance;
  const float scale = Owner().LocalScale().x;
  // The manager is tested first: without one, previousScale_ stays as it was and the change is
  // reported once a manager exists.
  if (scaling && std::exchange(previousScale_, scale) != scale) scaling->OnModelScaleChanged(scale);
}

void ModelScaleMonitoringBehaviour::OnDestroy() {
  if (PointCloudScalingManager* scaling = PointCloudScalingManager::Instance) scaling->OnModelScaleChanged(1);
}

}  // namespace brindlow
