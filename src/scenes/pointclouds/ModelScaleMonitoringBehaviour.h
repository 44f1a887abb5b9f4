#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// On the object that scales the model: reports changes of the scale to PointCloudScalingManager.
class ModelScaleMonitoringBehaviour : public engine::Component {
  RECORD(ModelScaleMonitoringBehaviour);

 protected:
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  int checkFrequency_ = 5;  // compares the scale every checkFrequency + 2 frames
  int frames_ = 0;
  float previousScale_ = 0;
};

}  // namespace brindlow
