// Adding scans to a layout and taking them out, by this user and by others.
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/LayoutFiles.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/UndoManager.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "scenes/pointclouds/PointCloudReadManager.h"

namespace brindlow {

// Removes a scan again if its points can't be loaded. It would be invisible and impossible to select, but would be
// saved.
void LayoutBehaviour::LoadPointCloud(std::shared_ptr<CADFile> file, uint32_t readOneInEvery) {
  if (!layoutManager_->HasLayoutLoaded() || layoutManager_->IsSavingToLeave()) return;
  const int id = registry_->ReserveInstanceId();
  layoutManager_->LoadPointCloud(file, id, readOneInEvery, [layout = engine::Ref(this), id] {
    if (layout) layout->RemoveScanForGood(id);
  });
  UndoManager::Instance().Record(std::make_shared<AddPointCloudAction>(id, file->Id, readOneInEvery));
  if (Listener()) Listener()->PointCloudAdd(id, file->Id, readOneInEvery);
}

std::vector<int> LayoutBehaviour::PointCloudsOf(const CADFile& file) const {
  std::vector<int> ids;
  for (const ComponentInstance* component : registry_->GetComponentInstances()) {
    const auto* scan = dynamic_cast<const LayoutComponentPointCloud*>(component->LinkedLayoutData());
    if (scan && scan->GUID == file.Id) ids.push_back(component->InstanceId());
  }
  return ids;
}

void LayoutBehaviour::RemovePointCloud(const CADFile& file) {
  for (const int id : PointCloudsOf(file)) RemoveScanForGood(id);
}

// The others hear of it as of a component too, which tells it from the undoing of its adding.
void LayoutBehaviour::RemoveScanForGood(int instanceId) {
  DeletePointCloud(instanceId);
  if (Listener()) Listener()->ComponentRemove(instanceId, true);
  UndoManager::Instance().RemovedForGood(instanceId);
}

engine::Vec3 LayoutBehaviour::SceneryOffset() const {
  return registry_->SceneryOffset();
}

}  // namespace brindlow
