#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/LayoutState.h"
#include "shell/RemoteEditQueue.h"

namespace brindlow {

class ComponentInstance;
class ComponentManager;
class LayoutBehaviour;
class LayoutComponent;
class ProductionLayoutManager;

// Applies the presenter's edits to the layout, without publishing or recording them. Moves, locks, poses and groupings
// of a component that is not loaded yet wait for it, up to a minute.
class RemoteActions : public engine::Component, public ILayoutActionHandler {
 public:
  void Initialise(LayoutBehaviour& layout, ComponentManager& registry, ProductionLayoutManager& manager);
  bool IsEmpty() const { return actions_.IsEmpty(); }
  void Clear() { actions_.Clear(); }
  void Forget(int instance);  // what waits for it: the id may be used again
  // What still waits from the presenter before. If that one was lost, a component that they were about to place is put
  // before this user. One that they held, or that an animation of theirs carried, returns to its place.
  void CatchUpAsPresenter();
  bool IsLookingUpModels() const { return !lookups_.empty(); }

  void SetActiveState(bool isActive) override;
  void HandleActionTableMode(bool isOn) override;
  engine::Task<bool> ComponentAdd(int instance, engine::Guid modelId, bool isComponent,
                                  std::vector<engine::Guid> additiveExperiences) override;
  engine::Task<> SliceComponentAdd(int instanceId, engine::Guid outputId, engine::Guid baseModelId,
                                   bool isComponent) override;
  void PoseableComponentAdd(int instance, const std::string& poseableModelName) override;
  void SceneryComponentAdd(int sceneryInstance, int componentInstance, const std::string& meshName) override;
  void SubComponentAdd(int rootInstance, int componentInstance, const std::string& meshName) override;
  void ComponentRemove(int instance, bool isComponent) override;
  void ComponentTransform(int instance, engine::Vec3 position, engine::Vec3 rotation, bool isAnimating) override;
  void ComponentLock(int instance) override;
  void ComponentUnlock(int instance) override;
  void PoseablePoseChange(int instance, int poseIndex) override;
  void GroupingComponent(int instance, int groupIndex, engine::Vec3 colour) override;
  void MissingComponentBounds(int instance, engine::Vec3 extents) override;
  void PointCloudAdd(int instanceId, engine::Guid id, uint32_t readOneInEvery) override;
  void PointCloudRemove(int instanceId) override;
  void SealerGunLine(int instanceId, const std::vector<engine::Vec3>& points) override;
  void EraseSealerLines(int instance) override;
  void EraseSealerLine(int instance) override;
  void AutoDimension(int instance, engine::Vec3 properties, engine::Vec3 pointA, engine::Vec3 pointB) override;
  void UngroupComponent(int instance, const std::string& nodeName) override;
  void UngroupComponentUndo(int instance, const std::string& nodeName) override;
  void SetCintooProject(const std::string&) override {}  // the scan service is not supported on this platform

 private:
  void WhenLoaded(int instance, InteractionMode kind, std::function<void(ComponentInstance&)> edit);
  engine::Task<bool> AddRemoteModel(int instance, engine::Guid modelId, std::optional<engine::Guid> outputId,
                                    bool isComponent, std::vector<engine::Guid> additiveExperiences);
  std::shared_ptr<LayoutComponent> RecordOfRestored(int instance, engine::Guid fileId) const;
  void TakeOver(ComponentInstance& component, bool isNew) const;
  void FollowLookups() const;
  engine::Routine AddListedPointCloud(int instanceId, engine::Guid id, uint32_t readOneInEvery);
  engine::Routine SplitOffWhenLoaded(std::function<ComponentInstance*()> splitOff);

  engine::Ref<LayoutBehaviour> layout_;
  engine::Ref<ComponentManager> registry_;
  engine::Ref<ProductionLayoutManager> layoutManager_;
  static constexpr int kMaximumTries = 121;  // a minute, for an edit whose component has not been loaded
  RemoteEditQueue actions_{kMaximumTries};
  std::map<int, int> lookups_;  // new models that are being looked up: instance id, number of the lookup
  int lastLookup_ = 0;
  std::set<int> downloads_;  // new models that are being loaded
  // Components whose pose the presenter hasn't sent yet. True for new ones, which wait below the floor.
  std::map<int, bool> unplaced_;
  std::set<int> moved_;  // by the presenter, since this user has joined
};

}  // namespace brindlow
