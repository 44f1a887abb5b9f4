#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/math/AnimationCurve.h"
#include "engine/render/Material.h"

namespace brindlow {

class GhostVisuals;

// Gives a ghost materials of its own, and pulses their opacity and glow while its visuals are enabled.
class GhostMatHandler : public engine::Component {
  RECORD(GhostMatHandler);

 public:
  void Initialise(GhostVisuals& visuals, bool useGlowPulse);
  float GetAlphaValueForPulse() const;
  float GetEmissionValueForPulse() const;  // falls as the opacity rises

 protected:
  void OnUpdate() override;

 private:
  void PrepareRenderers();
  std::shared_ptr<engine::Material> MakeGhostMaterial(const engine::Material& source) const;

  engine::Ref<GhostVisuals> visuals_;
  engine::AnimationCurve pulseCurve_;  // repeats
  bool useGlowPulse_ = false;
  float updateTime_ = 0;
  float pulse_ = 0;
  std::vector<std::shared_ptr<engine::Material>> materials_;  // one for each material that the ghost came with
};

}  // namespace brindlow
