#pragma once

#include <deque>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Routine.h"
#include "engine/data/Record.h"

namespace engine {
class Material;
}

namespace brindlow {

// The templates that replace the materials of one shader while sectioning is on.
struct SectioningMaterialLookup {
  RECORD(SectioningMaterialLookup);
  std::string originalShader;
  std::shared_ptr<engine::Material> replacementOpaqueMaterial, replacementTransparentMaterial;
};

// Gives models the materials that the section box, plane and sphere can clip. They override the parts' own materials,
// so paint and transparent parts are not lost. A large model takes a few frames.
class SectioningManager : public engine::Component {
  RECORD(SectioningManager);

 public:
  static constexpr float ALPHA_CLIP_THRESHOLD_VALUE = 0.005f;

  SectioningManager();
  ~SectioningManager() override;

  void Initialise(std::span<engine::SceneObject* const> roots);  // replaces the current ones
  void EndSectioning();
  bool IsSectioningOn() const { return run_ != nullptr; }
  bool IsBusy() const { return work_.IsRunning(); }  // materials are still being replaced or given back

 protected:
  void OnDestroy() override;

 private:
  class Run;

  void Continue();
  engine::Routine Work();

  std::vector<SectioningMaterialLookup> sectioningMaterialLookups_;
  std::unique_ptr<Run> run_;
  std::deque<std::unique_ptr<Run>> endedRuns_;
  engine::RoutineHandle work_;
};

}  // namespace brindlow
