#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "layoutmodel/package/LayoutComponent.h"

namespace engine {
class ParentConstraint;
}

namespace brindlow {

class AlternativeComponentModel;
class CADFile;
class ComponentInstance;
class ModelTriangleDefinitionTracker;

// On a component from its first swap on. Shows either the component or one of its alternatives, and keeps their
// pose, lock and group the same. The component stays what the layout saves.
class OriginalComponentModel : public engine::Component {
 public:
  engine::Event<OriginalComponentModel*> Removed;  // it is being destroyed

  // To be called once, right after adding it. From then on it observes the component's lock and group.
  void SetOriginalComponentModel(brindlow::ComponentInstance& component);

  // The instance that is visible in the component's place: the alternative that is shown, or the component itself.
  static brindlow::ComponentInstance& ShownFor(brindlow::ComponentInstance& component);

  brindlow::ComponentInstance* ComponentInstance() const { return componentInstance_; }
  AlternativeComponentModel* CurrentAlternativeComponentModel() const { return current_; }
  bool IsCurrentlySwapped() const { return static_cast<bool>(current_); }
  // Without a match: false, index -1 and id 0.
  bool CheckAlternativeModelAlreadyLoaded(const CADFile& file, int& index, int& instanceId) const;

  // With `isHost` the original follows the shown alternative, which the user moves; else the other way round.
  void AlternativeComponentModelLoaded(AlternativeComponentModel& alternative, bool isHost, bool visible);
  void EnableExistingAlternativeModel(int index, bool isHost);
  void ChangeActiveParentConstraint(bool isHost);
  void ReturnToOriginalModel();
  // Moves the locked box and the group indicator to that alternative, or with none to the original.
  void SwapCurrentAlternativeComponentModel(AlternativeComponentModel* shown);

  void SetLockedState(LayoutComponent::ComponentType state);
  void SetGroupedState(int groupIndex);
  void RepositionAlternativeComponentModels();  // to the original's pose
  void FollowNow();                             // copies the pose now instead of at the end of the frame
  void DestroyAlterativeComponents();

 protected:
  void OnDestroy() override;

 private:
  void OnLockChanged(int instanceId, bool isLocked);
  void Show(AlternativeComponentModel& alternative, bool isHost);
  void HideShownModel();
  void SetOriginalVisible(bool isVisible);
  void CopyPoseTo(const AlternativeComponentModel& alternative) const;
  void ApplyLock(const AlternativeComponentModel& alternative) const;
  void ApplyGroup(const AlternativeComponentModel& alternative) const;
  void RemoveConstraint();
  brindlow::ComponentInstance* ShownInstance() const;

  std::vector<engine::Ref<AlternativeComponentModel>> alternativeComponentModels_;  // in the order of loading
  engine::Ref<AlternativeComponentModel> current_;
  engine::Ref<brindlow::ComponentInstance> componentInstance_;
  engine::Ref<engine::SceneObject> originalComponentRenderable_;
  engine::Ref<engine::ParentConstraint> currentConstraint_;
  engine::Ref<ModelTriangleDefinitionTracker> modelTriangleTracker_;
  LayoutComponent::ComponentType componentState_ = LayoutComponent::ComponentType::Movable;
  int groupIndex_ = -1;
};

}  // namespace brindlow
