#pragma once

#include "guides/objects/GhostParent.h"

namespace brindlow {

// A model that a guide shows and moves as a whole.
class GuidesComponent : public GhostParent {
 public:
  void InitialiseFromData(int modelsIndex, int componentsIndex);  // hidden until a step loads
  void InitialiseAsNew(const std::string& name, int modelsIndex, bool inCADPosition);
  bool LoadedInCADPosition();

  void SetActiveState(bool active) override;
  void SetMaterialState(bool onShowHidden);  // after the setting for hidden objects has changed
  void ShowAsOnStep(engine::Guid stepId);    // only its pose and visibility
  void LoadAStep(engine::Guid stepId) override;

 private:
  void Initialise();
};

}  // namespace brindlow
