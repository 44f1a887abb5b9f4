// Scans in a layout. Each is a locked component whose object is the anchor of its points.
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/LayoutFiles.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/UndoManager.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "scenes/pointclouds/PointCloudReadManager.h"

namespace brindlow {

using engine::SceneObject;

// Builds the record for a newly added scan and passes it to the overload below. The scan starts
// where the main camera is, converted to the local space of the registry's owner.
SceneObject* ProductionLayoutManager::LoadPointCloud(const std::shared_ptr<CADFile>& file, int instanceId,
                                                     uint32_t readOneInEvery, std::function<void()> onFailed) {
  const engine::Vec3 place = registry_->Owner().ToLocal(engine::Camera::Main()->Owner().Position());
  const auto record = std::make_shared<LayoutComponentPointCloud>();
  // Only the base part is assigned, so the scan's own fields keep their defaults. It also
  // overwrites the type, which is why the lock is set after it.
  static_cast<LayoutComponent&>(*record) = *LayoutFiles::NewRecord(*file, instanceId, place);
  record->Type = LayoutComponent::ComponentType::Locked;
  record->ReadOneInEveryX = readOneInEvery;
  return LoadPointCloud(file, instanceId, record, std::move(onFailed));
}

SceneObject* ProductionLayoutManager::LoadPointCloud(const std::shared_ptr<CADFile>& file, int instanceId,
                                                     std::shared_ptr<LayoutComponentPointCloud> record,
                                                     std::function<void()> onFailed) {
  // Tested before the reader is touched. A duplicate id returns null without calling onFailed.
  if (registry_->HasInstance(instanceId)) {
    engine::Log::Error("Invalid component instance ID {} already used!", instanceId);
    return nullptr;
  }
  if (record->Name.empty()) record->Name = file->Name;
  PointCloudReadManager& reads = *PointCloudManager::Instance->PointCloudReadManager();
  reads.SetFile(file, record->ReadOneInEveryX);
  SceneObject* anchor = reads.StartRead(true, std::move(onFailed));
  // The anchor is registered within this call, so a caller can look up the record by its id as
  // soon as it returns.
  registry_->Add(*anchor, file, std::move(record), instanceId, false);
  return anchor;
}

}  // namespace brindlow
