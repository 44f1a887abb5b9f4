#include "guides/objects/PointCloudObject.h"

#include "engine/physics/BoxCollider.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/objects/GuideMediaManager.h"
#include "layoutmodel/components/ComponentInstance.h"

using namespace engine;

namespace brindlow {

void PointCloudObject::Initialise(bool isNew, std::string name, Guid id, uint32_t readOneLineInEveryX) {
  name_ = std::move(name);
  Owner().SetName(name_);  // which the pointer shows
  id_ = id;
  readOneLineInEveryX_ = readOneLineInEveryX;
  InitialiseAs(GuideObjectType::PointCloud, Owner());
  isCurrentlyActive_ = true;
  thumbnail_ = GuideMediaManager::Instance->PointCloudSprite();
  if (isNew)
    DataManager().CreateNewPointCloudData(*this);
  else
    DataManager().PairWithData(*this, 0, 0);  // paired by its id, so the indices don't matter

  const engine::Bounds bounds = Bounds();
  compInstance_ = ComponentInstance::EnsureComponentInstance(Owner(), Owner());
  if (!bounds.IsEmpty()) {
    compInstance_->SetBoundingBox(bounds.Centre(), bounds.Size());
    AddCollider(bounds);
  }
  CloudsChanged();
}

// Rays don't hit points, so the cloud gets a box.
void PointCloudObject::AddCollider(const engine::Bounds& bounds) {
  BoxCollider& collider = *Owner().Add<BoxCollider>();
  collider.SetCentre(Owner().ToLocal(bounds.Centre()));
  collider.SetSize(bounds.Size());
  GuidesManager::Instance->OnModeChange.Add(this, &PointCloudObject::FollowMode);
  FollowMode();
}

// A trainee's ray goes on to what stands in the scan.
void PointCloudObject::FollowMode() {
  Owner().Get<BoxCollider>()->SetEnabled(IsAuthorMode());
}

void PointCloudObject::Delete() {
  GuidesObject::Delete();
  CloudsChanged();
}

}  // namespace brindlow
