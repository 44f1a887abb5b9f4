/*
 * Turns a model's definitions into scene objects in two phases. BuildAssemblyAsync has a worker
 * compute an AssemblyPlan, then creates nodes and inactive mesh objects from it in slices on the
 * main thread; RenderAssemblyAsync, to be called after it, activates the meshes. Frames pass
 * between slices, so the container or the root can vanish meanwhile, and the slices check for that
 * before they use the stored raw pointers.
 */
#include "model/builder/AssemblyBuilder.h"

#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "model/file/ModelFormat.h"

namespace brindlow {

using engine::SceneObject;
using engine::World;

constexpr size_t kManyMeshes = 2000;  // moving so many one by one would take a good part of a frame

// Also clears up after a failure or cancellation halfway; the listener is told false even if it
// never heard true.
AssemblyBuilder::~AssemblyBuilder() {
  if (isShown_ || !root_) return;
  World::Get().DestroyNow(root_);
  if (settings_.pointCloudListener) settings_.pointCloudListener(false);
}

engine::Task<BuildAssemblyResult> AssemblyBuilder::BuildAssemblyAsync(
    std::shared_ptr<IObjectDetailManager> details, std::shared_ptr<IAssemblyDefinitionInternal> assembly,
    std::shared_ptr<const BuildModelResult> modelObjects, std::stop_token cancel, Progress progress) {
  const engine::Mat4 toWorld = container_->LocalToWorld();
  // Captures copies, shared pointers included, so the job keeps its inputs alive by itself; the
  // container's matrix was read beforehand, outside the job.
  const auto makePlan = [=] { return AssemblyPlan(*assembly, *details, toWorld, cancel); };
  const AssemblyPlan plan = co_await engine::StartJob(makePlan, cancel);

  nodes_.reserve(plan.nodes.size());
  meshObjects_.reserve(plan.meshes.size());
  // Nodes first: below a part its sub-assemblies stand before its meshes.
  const auto make = [&](size_t i) {
    // Number 0 makes the root, so only later numbers can demand that it exists.
    if (!container_ || (i > 0 && !root_)) throw std::runtime_error("The model was removed while it was built");
    // With 3 nodes and 5 meshes, numbers 0 to 2 are nodes and number 4 is mesh 1.
    if (i < plan.nodes.size())
      CreateNode(plan, i);
    else
      CreateMeshObject(plan.meshes[i - plan.nodes.size()], *modelObjects, details->IsDoubleSided());
  };
  MainThreadTaskProcessor processor(plan.nodes.size() + plan.meshes.size(), make);
  co_await processor.ProcessTasksAsync(progress, cancel);
  co_await engine::NextFrame();  // the last slice may have filled this one, and the rest visits every node
  if (!root_) throw std::runtime_error("The model was removed while it was built");

  if (plan.hasPointClouds && settings_.pointCloudListener) settings_.pointCloudListener(true);

  BuildAssemblyResult result;
  result.root = root_;
  result.trianglesInstanced = plan.trianglesInstanced;
  // Units counts millimetres: 25.4 gives 0.0254.
  result.unitScale = assembly->Units() / format::kMillimetresPerMetre;
  result.modelDiameter = plan.diameter;
  result.nodeBounds.reserve(plan.nodes.size());
  for (size_t i = 0; i < plan.nodes.size(); ++i)
    if (plan.nodes[i].hasBounds) result.nodeBounds.push_back({nodes_[i], plan.nodes[i].bounds});
  co_return result;
}

void AssemblyBuilder::CreateNode(const AssemblyPlan& plan, size_t number) {
  const PlannedNode& planned = plan.nodes[number];
  // Nodes are made in the plan's order, so the parent's number is already an index into nodes_.
  SceneObject* parent = number == 0 ? container_.Get() : nodes_[planned.parent];
  SceneObject* node = World::Get().Create(*planned.name, parent);
  nodes_.push_back(node);
  if (number == 0) {
    root_ = node;
    node->SetIsCarrier(plan.meshes.size() >= kManyMeshes);
    node->SetLocalPosition(plan.rootPosition);
  } else {
    node->SetLocalPose(planned.instance->position, planned.instance->transform);
    node->SetLocalScale(planned.instance->scale);
  }
}

void AssemblyBuilder::CreateMeshObject(const AssemblyPlan::PlannedMesh& planned, const BuildModelResult& modelObjects,
                                       bool isDoubleSided) {
  const ModelObject& record = *planned.object;
  const std::shared_ptr<engine::Mesh> mesh = modelObjects.GetMesh(record);
  SceneObject* object = World::Get().CreateInactive(kMeshPrefix + record.name, nodes_[planned.node]);
  meshObjects_.push_back(object);
  object->SetLayer(settings_.layer);
  auto* renderer = object->Add<engine::MeshRenderer>();
  // A mesh without faces is a point cloud: it takes the settings' material and, below, gets no
  // collider.
  renderer->Show(mesh, record.HasFaces() ? modelObjects.GetMaterial(record.material) : settings_.pointCloudMaterial);
  if (!settings_.castShadows) renderer->SetCastsShadows(false);
  if (!settings_.receiveShadows) renderer->SetReceivesShadows(false);
  if (!record.HasFaces()) return;
  auto* collider = object->Add<engine::MeshCollider>();
  collider->SetMesh(mesh);
  collider->SetTwoSided(isDoubleSided);
}

engine::Task<> AssemblyBuilder::RenderAssemblyAsync(std::stop_token cancel, Progress progress) {
  const auto show = [this](size_t i) {
    if (!root_) throw std::runtime_error("The model was removed while it was built");
    meshObjects_[i]->SetActive(true);
  };
  MainThreadTaskProcessor processor(meshObjects_.size(), show);
  co_await processor.ProcessTasksAsync(progress, cancel);
  // Set only after the last mesh, so that a cancellation halfway still lets the destructor remove
  // the model.
  isShown_ = true;
}

}  // namespace brindlow
