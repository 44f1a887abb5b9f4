#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/data/Guid.h"
#include "engine/math/Types.h"

namespace engine {
class Material;
}

namespace brindlow {

class ComponentInstance;

// The edits of the open layout, for undo records and for features below layout editing. None adds an undo record.
class ILayoutEdits {
 public:
  static inline engine::Ref<ILayoutEdits> Instance;  // none outside a layout
  virtual ~ILayoutEdits() = default;

  // Applied and published ---------------------------------------------------------------------------
  // Those that load a model set LayoutState::IsLoading before they return, so that further undo steps wait for it.
  // BaseComponentManager::GetRemovedLayoutData has the record of a component that is restored.
  virtual void ComponentAdded(int instanceId, engine::Guid modelId, bool isComponent, engine::Vec3 position,
                              engine::Quat rotation, const std::vector<engine::Guid>& additiveExperiences) = 0;
  virtual void PosedComponentAdded(int instanceId, const std::string& poseableName, engine::Vec3 position,
                                   engine::Quat rotation) = 0;
  virtual void ComponentDeleted(int instanceId, bool isComponent) = 0;
  virtual void AddPointCloudUndoHandler(int instanceId, engine::Guid id, uint32_t readOneInEvery) = 0;
  virtual void PointCloudRemove(int instanceId) = 0;
  virtual void ComponentLocked(int instanceId) = 0;
  virtual void ComponentUnlocked(int instanceId) = 0;
  virtual void UndoUngroup(int instanceId, const std::string& nodeName) = 0;
  virtual void RedoUngroup(int instanceId, const std::string& nodeName) = 0;
  // The node is not there yet, but a scenery or package that may contain it is still loading.
  virtual bool IsUngroupNodeLoading(int instanceId, const std::string& nodeName) const = 0;
  virtual bool IsLoadingDetail() const { return false; }  // of an ungrouped node

  // Applied but not published, like those of ILayoutActionHandler --------------------------------------
  virtual void ComponentLock(int instanceId) = 0;
  virtual void ComponentUnlock(int instanceId) = 0;
  virtual void ComponentRemove(int instanceId, bool isComponent) = 0;

  // What the user sees --------------------------------------------------------------------------------
  virtual void ShowUnlockPrompt(ComponentInstance& component) = 0;
  virtual void ManipulationBoxComponentSelectionMode(bool isOn) = 0;
  virtual bool LockedComponentBoundsVisibile() const = 0;
  virtual std::shared_ptr<engine::Material> LockedComponentMaterial() const = 0;
};

}  // namespace brindlow
