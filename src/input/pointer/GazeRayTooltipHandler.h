#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

class GazeRayTooltip;
class MeshNodeViewModel;

// The two tooltips of one pointer ray: one close to the controller and one at what it points at.
class GazeRayTooltipHandler : public engine::Component {
  RECORD(GazeRayTooltipHandler);

 public:
  enum class GazeRayTooltipType { Close, Far };

  GazeRayTooltip* CloseTooltip() const { return closeTooltip_; }
  GazeRayTooltip* FarTooltip() const { return farTooltip_; }
  void ShowTooltip(GazeRayTooltipType type, const std::string& tip, bool isFollowingUser);
  void ShowTooltipForMNVM(GazeRayTooltipType type, const MeshNodeViewModel& part, bool isFollowingUser);  // its name
  void HideTooltip(GazeRayTooltipType type);

 protected:
  void OnStart() override;

 private:
  GazeRayTooltip* Find(GazeRayTooltipType type, const char* operation) const;

  engine::Ref<GazeRayTooltip> closeTooltip_;
  engine::Ref<GazeRayTooltip> farTooltip_;
};

}  // namespace brindlow
