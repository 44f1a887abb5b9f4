/*
 * Places a marker at its sample and gives it the mesh and scale for a head path or for another
 * one. Pooled markers may have served a different kind of path, so both are set each time.
 */
#include "pathanalysis/display/PathNodeIndicator.h"

#include "engine/data/Fields.h"
#include "engine/render/Mesh.h"
#include "layout/editing/StoredPlaces.h"

namespace brindlow {

COMPONENT(PathNodeIndicator, FIELD(componentMesh_).Required(), FIELD(userMesh_).Required(),
          FIELD(userHeadPositionScale_), FIELD(componentScale_))

void PathNodeIndicator::SetLinkedPathNode(const PathNode& node, const Path& path) {
  const bool isUser = path.TrackedObjectType == TrackedObjectType::User;
  Owner().SetPose(StoredPlaces::ToWorld(node.Position()), node.Rotation());
  Owner().SetLocalScale(engine::Vec3(isUser ? userHeadPositionScale_ : componentScale_));
  Owner().Get<engine::MeshRenderer>()->SetMesh(isUser ? userMesh_ : componentMesh_);
}

// The material is shared, not copied, so a display recolours all its markers by tinting one
// material.
void PathNodeIndicator::SetMaterial(std::shared_ptr<engine::Material> material) {
  Owner().Get<engine::MeshRenderer>()->SetSharedMaterial(std::move(material));
}

}  // namespace brindlow
