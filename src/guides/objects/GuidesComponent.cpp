/*
 * Ties a whole model to its record in the guide and shows it at the stored pose on each step. Both
 * ways of setting up make the owner the active transform and get a record before Initialise, which
 * reads the thumbnail for this object. Visibility passes through SetActiveState, which remembers
 * it so that it can be applied again later.
 */
#include "guides/objects/GuidesComponent.h"

#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/objects/GuideModelsManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

void GuidesComponent::InitialiseFromData(int modelsIndex, int componentsIndex) {
  InitialiseAs(GuideObjectType::Component, Owner());
  DataManager().PairWithData(*this, modelsIndex, componentsIndex);
  name_ = DataManager().GetName(*this);
  Initialise();
  SetActiveState(false);
  LoadConstraints(Owner().Parent(), false);
}

void GuidesComponent::InitialiseAsNew(const std::string& name, int modelsIndex, bool inCADPosition) {
  InitialiseAs(GuideObjectType::Component, Owner());
  DataManager().CreateNewComponentData(*this, modelsIndex);
  Initialise();
  if (inCADPosition && meshNode_) {  // the model's own origin comes to lie on the scenery's
    // With the owner at x = 2 and the mesh node at x = 5, origin is 3. A scenery offset of 10 then
    // puts the owner at 7 and the node at 10.
    const engine::Vec3 origin = meshNode_->Owner().Position() - Owner().Position();
    Owner().SetPosition(BaseComponentManager::Instance->SceneryOffset() - origin);
    DataManager().SaveCADPositionValues(*this, Owner().Position(), Owner().Angles());
  } else {
    PlaceInFrontOfUser(ViewingDistance(Bounds()));
  }
  // Comes after the record is made, because SetName also writes to the guide's data.
  SetName(name);
  SetActiveState(true);
}

void GuidesComponent::Initialise() {
  thumbnail_ = DataManager().GetSprite(*this);
  GetMaxTreeLevel(Owner());
  compInstance_ = ComponentInstance::EnsureComponentInstance(Owner(), Owner());
  meshNode_ = Owner().GetBelow<MeshNodeViewModel>(engine::Reach::InactiveToo);
  StartMonitoringSteps();
  GuidesSettings::Instance->OnShowHiddenChanged.Add(this, &GuidesComponent::SetMaterialState);
}

bool GuidesComponent::LoadedInCADPosition() {
  return DataManager().IsLoadedInCADPosition(*this);
}

void GuidesComponent::SetActiveState(bool active) {
  isCurrentlyActive_ = active;
  GuideModelsManager::Instance->ShowModel(Owner(), active);
  if (meshNode_) meshNode_->SetHiddenState(!active, true);
}

void GuidesComponent::SetMaterialState(bool) {
  // The new setting isn't used here. The unchanged state goes through ShowModel again so that the
  // look is chosen anew.
  GuideModelsManager::Instance->ShowModel(Owner(), isCurrentlyActive_);
}

void GuidesComponent::ShowAsOnStep(engine::Guid stepId) {
  LoadPose(stepId);
  SetActiveState(DataManager().GetActiveState(*this, stepId));
}

void GuidesComponent::LoadAStep(engine::Guid stepId) {
  ShowAsOnStep(stepId);
  LoadGhosts(stepId);
  FinishStepLoad(stepId);
}

}  // namespace brindlow
