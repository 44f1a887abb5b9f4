#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class Renderable;
}

namespace brindlow {

// Culls the small parts of a model, at the size that the graphics settings give.
class LODGroupsHandler : public engine::Component {
  RECORD(LODGroupsHandler);

 public:
  // For the graphics settings: the share of the picture's height, 0 to 1, below which parts of any model are culled.
  static void SetSmallMeshScreenPercentage(float share);
  void SetLODGroups(std::vector<engine::Ref<engine::Renderable>> lodGroups);

 protected:
  void OnWake() override;

 private:
  void Apply();
  std::vector<engine::Ref<engine::Renderable>> lodGroups_;
};

}  // namespace brindlow
