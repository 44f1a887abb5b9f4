/*
 * Holds what links a swap alternative to its original: the component it stands in for, the file it
 * came from, its own instance and that instance's id. SetAlternativeProperties sets these links
 * together; before it they are empty. OriginalComponentModel decides whether the alternative is
 * shown, and the flag here only records that.
 */
#pragma once

#include <memory>

#include "engine/core/SceneObject.h"

namespace brindlow {

class CADFile;
class ComponentInstance;
class GroupedComponent;
class ModelTriangleDefinitionTracker;
class OriginalComponentModel;

// On a model that can be shown in place of a component. It is registered under a negative id and is never saved.
class AlternativeComponentModel : public engine::Component {
 public:
  // Must agree with the object's active state, as IsSwappedOut reads this flag alone.
  bool IsCurrentlyVisible = false;

  void SetAlternativeProperties(brindlow::OriginalComponentModel& original, std::shared_ptr<CADFile> file,
                                brindlow::ComponentInstance& instance);

  // The types need brindlow:: because accessors of the same names hide them inside the class.
  brindlow::OriginalComponentModel* OriginalComponentModel() const { return originalComponentModel_; }
  const std::shared_ptr<CADFile>& AlternativeModelCADFile() const { return cadFile_; }
  brindlow::ComponentInstance* ComponentInstance() const { return componentInstance_; }
  int ComponentInstanceID() const { return componentInstanceID_; }
  brindlow::ModelTriangleDefinitionTracker* ModelTriangleDefinitionTracker() const { return modelTriangleTracker_; }
  brindlow::GroupedComponent* GroupedComponent() const;

 private:
  engine::Ref<brindlow::OriginalComponentModel> originalComponentModel_;
  std::shared_ptr<CADFile> cadFile_;
  engine::Ref<brindlow::ComponentInstance> componentInstance_;
  // A copy, so that it can be read without going through the instance; 0 until the properties are
  // set.
  int componentInstanceID_ = 0;
  engine::Ref<brindlow::ModelTriangleDefinitionTracker> modelTriangleTracker_;
};

}  // namespace brindlow
