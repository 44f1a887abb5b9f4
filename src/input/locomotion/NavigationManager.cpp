/*
 * Builds the walkable area for teleport mode out of the model meshes, which are registered by
 * root, and keeps it in one mesh. A change of the meshes or the movement bounds sets hasChanged_
 * and cancels the build under way; a new build starts when teleport mode is on and building is
 * allowed. Build gathers the sources in slices, computes in a job, and goes round again if a
 * change came in between. The area is shown only while it is wanted, up to date and not empty.
 */
#include "input/locomotion/NavigationManager.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/navigation/BuildNavMesh.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/MeshShape.h"
#include "engine/render/MeshRenderer.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "model/ModelLayers.h"
#include "model/tree/AssemblyManager.h"

namespace brindlow {

using engine::MeshRenderer;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

COMPONENT(NavigationManager, FIELD(tiling_), FIELD(userRadius_), FIELD(slopeAngle_), FIELD(stepHeight_),
          FIELD(minArea_))

namespace {

constexpr double kSliceMilliseconds = 2;

// With normals, and texture coordinates projected from above.
engine::MeshData RenderMesh(engine::NavMeshTriangulation area, float tiling) {
  engine::Bounds bounds;
  for (const Vec3& position : area.vertices) bounds.Grow(position);
  std::vector<Vec3> normals(area.vertices.size(), Vec3(0));
  for (size_t i = 0; i < area.indices.size(); i += 3) {
    const uint32_t a = area.indices[i], b = area.indices[i + 1], c = area.indices[i + 2];
    // Not normalized yet: the length of the cross product is twice the triangle's area, so large
    // triangles weigh more in a shared corner's normal.
    const Vec3 normal = glm::cross(area.vertices[b] - area.vertices[a], area.vertices[c] - area.vertices[a]);
    for (uint32_t corner : {a, b, c}) normals[corner] += normal;
  }
  std::vector<engine::Vertex> vertices;
  for (size_t i = 0; i < area.vertices.size(); ++i) {
    // The texture repeats `tiling` times along each side of the area, whatever its size: with 10 m
    // in x and a tiling of 4, a vertex 5 m from the edge gets 0.5 * 4 = 2.
    const Vec3 offset = area.vertices[i] - bounds.min, size = bounds.Size();
    vertices.push_back({.position = area.vertices[i],
                        .normal = engine::PackDirection(engine::Normalized(normals[i])),
                        .uv = Vec2(offset.x / size.x, offset.z / size.z) * tiling});
  }
  engine::MeshData data = engine::MeshData::Take(std::move(vertices), std::move(area.indices));
  data.Check();
  return data;
}

}  // namespace

void NavigationManager::OnWake() {
  Instance = this;
  navMesh_ = std::make_shared<engine::Mesh>("Walkable area");
  navigationObject_ = Owner().Child(0);
  // Renderer and collider share one mesh object, and Build only replaces its data, so what is
  // drawn is also what can be hit.
  navigationObject_->GetOrAdd<MeshRenderer>()->SetMesh(navMesh_);
  navigationObject_->GetOrAdd<engine::MeshCollider>()->SetMesh(navMesh_);
  ShowIfReady();
  if (NavigationBehaviour* navigation = NavigationBehaviour::Instance)
    navigation->NavigationBoundsChanged.Add(this, [this](engine::Bounds) { MarkChangedAndRefresh(); });
  AssemblyManager::Instance().AssemblyChanged.Add(this, &NavigationManager::OnMainModelChanged);
}

void NavigationManager::OnStart() {
  if (NavigationBehaviour::IsTeleportModeOn()) UpdateNavigation(true);
}

void NavigationManager::OnDestroy() {
  cancelBuild_.request_stop();
}

// Sources -------------------------------------------------------------------------------------------

void NavigationManager::AddMeshes(SceneObject* root) {
  // A root is taken once, and so is a renderer that lies below two roots: meshSources_ holds the
  // keys of those already taken.
  if (!root || navRoots_.contains(root->Key())) return;
  const std::vector<MeshRenderer*> renderers = root->GetAllBelow<MeshRenderer>();
  Meshes meshes;
  meshes.reserve(renderers.size());
  if (meshSources_.empty()) meshSources_.reserve(renderers.size());
  for (MeshRenderer* renderer : renderers) {
    if (!IsModelLayer(renderer->Owner().Layer())) continue;
    if (!renderer->Mesh())
      engine::Log::Warning("Mesh {} has no shared mesh! (mesh={})", renderer->Owner().Name(), "null");
    else if (meshSources_.insert(renderer->Key()).second)
      meshes.push_back(renderer);
  }
  // A root without usable meshes isn't registered, so a later call can try it again.
  if (meshes.empty()) return;
  navRoots_.emplace(root->Key(), std::move(meshes));
  MarkChangedAndRefresh();
}

bool NavigationManager::Unregister(uint64_t rootKey) {
  const auto entry = navRoots_.extract(rootKey);
  if (!entry) return false;
  for (const auto& mesh : entry.mapped()) meshSources_.erase(mesh.Key());
  return true;
}

void NavigationManager::RemoveMeshes(SceneObject* root, bool canRefresh) {
  if (!root || !Unregister(root->Key())) return;
  if (canRefresh)
    MarkChangedAndRefresh();
  else
    MarkChanged();
}

void NavigationManager::ClearMeshes() {
  navRoots_.clear();
  meshSources_.clear();
  MarkChangedAndRefresh();
}

void NavigationManager::OnMainModelChanged() {
  SceneObject* root = AssemblyManager::Instance().Root();
  // The old root's key is remembered, so that it can be dropped once another root has taken its
  // place. An unchanged root is dropped too, because AddMeshes would pass over it and miss its new
  // renderers.
  if (Unregister(std::exchange(mainModelKey_, root ? root->Key() : 0))) MarkChangedAndRefresh();
  AddMeshes(root);
}

void NavigationManager::ModifyMeshes(SceneObject* root, SceneObject*) {
  if (root && navRoots_.contains(root->Key()))
    MarkChangedAndRefresh();
  else
    AddMeshes(root);
}

void NavigationManager::ModifyMeshes(std::span<SceneObject* const> roots, std::span<SceneObject* const> modified) {
  assert(roots.size() == modified.size());
  for (size_t i = 0; i < roots.size(); ++i) ModifyMeshes(roots[i], modified[i]);
}

void NavigationManager::RefreshMeshes() {
  if (!navRoots_.empty()) MarkChangedAndRefresh();
}

// A build under way is out of date now.
void NavigationManager::MarkChanged() {
  // Build clears hasChanged_ only if its token wasn't stopped, so a change that comes during a
  // build isn't lost.
  hasChanged_ = true;
  cancelBuild_.request_stop();
}

void NavigationManager::MarkChangedAndRefresh() {
  MarkChanged();
  if (NavigationBehaviour::IsTeleportModeOn()) UpdateNavigation(true);
}

// Building ------------------------------------------------------------------------------------------

void NavigationManager::SetCanAutoGenerate(bool isAllowed) {
  canAutoGenerate_ = isAllowed;
  if (!isAllowed || NavigationBehaviour::IsTeleportModeOn()) UpdateNavigation(isAllowed);
}

void NavigationManager::UpdateNavigation(bool isActive) {
  isWanted_ = isActive && canAutoGenerate_;
  const bool canBuild = Owner().IsActiveInHierarchy() && !IsUpdating();  // inactive while the scene is unloaded
  // While a Build runs no second one is started, as its loop reads the new flags itself. If
  // teleport mode ends during a build, that round still finishes, and the next start shows its
  // area without building again.
  if (isWanted_ && hasChanged_ && canBuild) build_ = StartRoutine(Build());
  ShowIfReady();
}

void NavigationManager::ShowIfReady() {
  if (navigationObject_) navigationObject_->SetActive(isWanted_ && !hasChanged_ && !navMesh_->Indices().empty());
}

engine::Routine NavigationManager::Build() {
  navMesh_->SetData({});
  navShape_ = nullptr;
  const engine::NavMeshSettings settings{
      .agentRadius = userRadius_, .agentSlope = slopeAngle_, .agentClimb = stepHeight_, .minRegionArea = minArea_};
  while (hasChanged_ && isWanted_) {
    co_await engine::NextFrame();  // the changes of one frame make one build
    // Renewed after the wait: changes in the waited frame have stopped the old source, and
    // CollectSources is about to read them anyway. A later change stops this one.
    cancelBuild_ = {};
    const std::stop_token cancel = cancelBuild_.get_token();
    std::vector<engine::NavMeshSource> sources = co_await CollectSources(cancel);
    if (cancel.stop_requested()) continue;
    const NavigationBehaviour* navigation = NavigationBehaviour::Instance;
    const engine::Bounds volume = navigation ? navigation->MovementBounds() : engine::Bounds();
    // The job captures values and no `this`, so it may outlive the component; OnDestroy stops it
    // through the token.
    auto job = [sources = std::move(sources), settings, volume, cancel, tiling = tiling_] {
      return RenderMesh(engine::BuildNavMesh(sources, volume, settings, cancel), tiling);
    };
    engine::MeshData area = co_await engine::StartJob(std::move(job));
    if (cancel.stop_requested()) continue;
    navMesh_->SetData(std::move(area));
    // Without the tree, each segment of the arc would be tried against every triangle.
    navShape_ = engine::MeshShape::Of(*navMesh_);
    while (!navShape_->PrepareSearch()) co_await engine::NextFrame();
    // A change may also come while the search tree is prepared; the loop then starts over.
    if (!cancel.stop_requested()) hasChanged_ = false;
  }
  ShowIfReady();
}

// Every change of navRoots_ cancels, so the loops never go on over a changed map.
engine::Task<std::vector<engine::NavMeshSource>> NavigationManager::CollectSources(std::stop_token cancel) const {
  std::vector<engine::NavMeshSource> sources;
  sources.reserve(meshSources_.size());
  engine::TimeSlice slice(kSliceMilliseconds);
  for (const auto& [root, meshes] : navRoots_) {
    for (const MeshRenderer* renderer : meshes) {
      // A renderer may have gone, or lost its mesh, since it was registered.
      if (renderer && renderer->Mesh())
        AppendNavMeshSources(sources, *renderer->Mesh(), renderer->Owner().LocalToWorld());
      co_await slice;
      // The list is incomplete here, but Build drops it because it tests the same token.
      if (cancel.stop_requested()) co_return sources;
    }
  }
  co_return sources;
}

}  // namespace brindlow
