/*
 * Copies a tree of scene objects by walking source and copy in step: CopyPlace makes an object
 * with the source's local pose, CopyMesh gives it a renderer and, if wanted, a collider, and
 * CopyContents goes on to the children. Meshes are handed on, not cloned here.
 */
#include "model/ObjectDuplicator.h"

#include "engine/core/Layers.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace brindlow {
namespace {

using engine::SceneObject;

struct Options {
  bool includeColliders;
  // When empty, each copy takes the shared material of its source.
  std::shared_ptr<engine::Material> material;
};

bool IsCopied(const SceneObject& object) {
  return object.Layer() == engine::kCadModelLayer || object.Layer() == engine::kDefaultLayer;
}

void CopyMesh(const SceneObject& source, SceneObject& copy, const Options& options) {
  const auto* renderer = source.Get<engine::Renderable>();
  if (!renderer || source.Layer() != engine::kCadModelLayer) return;
  std::shared_ptr<engine::Mesh> mesh;
  if (const auto* plain = dynamic_cast<const engine::MeshRenderer*>(renderer)) {
    mesh = plain->Mesh();
  } else if (const auto* skinned = dynamic_cast<const engine::SkinnedMeshRenderer*>(renderer)) {
    // A skinned mesh goes to a plain MeshRenderer too, which is given no bones.
    mesh = skinned->Mesh();
    if (source.Parent()) copy.SetLocalRotation(copy.LocalRotation() * source.Parent()->LocalRotation());
  }
  if (!mesh) return;
  // A part of the mesh without a material would not be drawn.
  const std::shared_ptr<engine::Material> material = options.material ? options.material : renderer->SharedMaterial();
  // A mesh that lists no parts still gets one material.
  const size_t parts = std::max<size_t>(mesh->Parts().size(), 1);
  auto* copied = copy.Add<engine::MeshRenderer>();
  copied->SetMesh(mesh);
  copied->SetSharedMaterials(engine::Renderable::Materials(parts, material));
  if (options.includeColliders) copy.Add<engine::MeshCollider>()->SetMesh(mesh);
}

SceneObject* CopyPlace(const SceneObject& source, std::string name, SceneObject* parent) {
  SceneObject* copy = source.World().Create(std::move(name), parent);
  copy->SetLocalPose(source.LocalPosition(), source.LocalRotation());
  copy->SetLocalScale(source.LocalScale());
  return copy;
}

// `copy` is none when the source was left out.
void CopyContents(const SceneObject& source, SceneObject* copy, const Options& options) {
  if (copy) CopyMesh(source, *copy, options);
  for (const SceneObject* child : source.Children()) {
    // An inactive child drops out with all below it.
    if (!child->IsActive()) continue;
    if (IsCopied(*child) && !copy)
      engine::Log::Warning("ObjectDuplicator cannot find parent '{}' for '{}'", source.Name(), child->Name());
    // Below a child left out the walk goes on with no copy: nothing more is made there, and the
    // warning above names the children that would otherwise have been copied.
    CopyContents(*child, copy && IsCopied(*child) ? CopyPlace(*child, child->Name(), copy) : nullptr, options);
  }
}

}  // namespace

SceneObject* ObjectDuplicator::DuplicateObject(const SceneObject& object, bool includeColliders,
                                               const std::shared_ptr<engine::Material>& matOverride) {
  if (!IsCopied(object)) return nullptr;
  // Made beside the object, not below it, so the walk over the object's children never meets the
  // copy.
  SceneObject* root = CopyPlace(object, "Duplicate: " + object.Name(), object.Parent());
  CopyContents(object, root, {includeColliders, matOverride});
  return root;
}

}  // namespace brindlow
