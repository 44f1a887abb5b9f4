/*
 * Ties a loaded alternative to the component it can replace, to its file and to its own instance.
 * SetAlternativeProperties must run before the original takes the alternative in, as locking and
 * grouping need the id and the instance. The file must not be null, since the search for loaded
 * alternatives reads its id.
 */
#include "layoutmodel/swap/AlternativeComponentModel.h"

#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupedComponent.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "model/ModelTriangleDefinitionTracker.h"

namespace brindlow {

void AlternativeComponentModel::SetAlternativeProperties(brindlow::OriginalComponentModel& original,
                                                         std::shared_ptr<CADFile> file,
                                                         brindlow::ComponentInstance& instance) {
  originalComponentModel_ = &original;
  cadFile_ = std::move(file);
  componentInstance_ = &instance;
  instance.SetAlternativeComponentModelReference(this);
  componentInstanceID_ = instance.InstanceId();
  // Inactive objects are searched too, so a hidden model's tracker is found.
  modelTriangleTracker_ = Owner().GetBelow<brindlow::ModelTriangleDefinitionTracker>(engine::Reach::InactiveToo);
}

GroupedComponent* AlternativeComponentModel::GroupedComponent() const {
  return Owner().Get<brindlow::GroupedComponent>();
}

}  // namespace brindlow
