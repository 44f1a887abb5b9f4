#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// On the object whose scale is the model's: tells PointCloudScalingManager when that changes.
class ModelScaleMonitoringBehaviour : public engine::Component {
  RECORD(ModelScaleMonitoringBehaviour);

 protected:
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  int checkFrequency_ = 5;  // 5 looks at every seventh frame
  int frames_ = 0;
  float previousScale_ = 0;
};

}  // namespace brindlow
