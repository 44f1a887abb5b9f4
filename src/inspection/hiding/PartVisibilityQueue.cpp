#include "inspection/hiding/PartVisibilityQueue.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "model/HiddenItem.h"
#include "model/ModelLayers.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/transition/QuadTreeItem.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::SceneObject;
using Change = PartVisibilityQueue::Change;

namespace {

constexpr size_t kSiblingsPerObject = 32;  // looking at so many siblings takes as long as switching one object

bool IsCulledByRoomTransition(const SceneObject& mesh) {
  const auto* item = mesh.Get<QuadTreeItem>();
  return item && item->RendererDisabled() && ApplicationManager::Instance().IsTransitionMode();
}

void SetMeshHidden(SceneObject& mesh, bool isHidden) {
  if (auto* collider = mesh.Get<engine::MeshCollider>()) collider->SetEnabled(!isHidden);
  auto* renderer = mesh.Get<engine::MeshRenderer>();
  if (!renderer) return;
  if (isHidden)
    mesh.GetOrAdd<HiddenItem>();
  else if (auto* marker = mesh.Get<HiddenItem>())
    mesh.World().DestroyNow(marker);
  renderer->SetEnabled(!isHidden && !IsCulledByRoomTransition(mesh));
  if (auto* item = mesh.Get<QuadTreeItem>()) item->DisableBoxBoundsCheck();
}

void Switch(SceneObject& object, Change change) {
  auto* part = object.Get<MeshNodeViewModel>();
  if (change == Change::MakeSeeThrough || change == Change::MakeOpaque) {
    if (part) part->ChangeMaterials(change == Change::MakeSeeThrough);
    return;
  }
  if (IsModelLayer(object.Layer())) SetMeshHidden(object, change == Change::Hide);
  if (CADNode* node = part ? part->AssemblyNode() : nullptr) node->SetComponentHideState(change == Change::Hide, false);
}

// Returns the number of siblings that were looked at.
size_t AnnounceToParents(SceneObject& object, bool isHidden) {
  auto* part = object.Get<MeshNodeViewModel>();
  CADNode* node = part ? part->AssemblyNode() : nullptr;
  if (!node) {
    engine::Log::Warning("[HideShowManager] {} is not in the product structure.", object.Name());
    return 0;
  }
  node->SetComponentHideState(isHidden, true);
  return node->Parent() ? node->Parent()->Children().size() : 0;
}

}  // namespace

void PartVisibilityQueue::Add(Request request) {
  requests_.push_back(std::move(request));
  if (!worker_.IsRunning()) worker_ = engine::StartRoutine(Work());
}

void PartVisibilityQueue::Clear() {
  worker_.Stop();
  requests_.clear();
}

engine::Routine PartVisibilityQueue::Work() {
  while (!requests_.empty()) {
    co_await CarryOut(requests_.front());
    requests_.pop_front();
    if (requests_.empty()) Finished();
  }
}

engine::Task<> PartVisibilityQueue::CarryOut(Request request) {
  const std::shared_ptr<HiddenStruct> record = request.record ? request.record : std::make_shared<HiddenStruct>();
  HiddenStruct& objects = *record;
  const bool isCollecting = objects.empty();
  if (isCollecting) objects.push_back(request.part);
  for (size_t i = 0; i < objects.size(); ++i) {
    if (!budget_.Spend()) co_await engine::NextFrame();
    SceneObject* object = objects[i];
    if (!object) continue;
    if (isCollecting) objects.insert(objects.end(), object->Children().begin(), object->Children().end());
    Switch(*object, request.change);
  }
  const bool isAnnounced = request.change == Change::Hide || request.change == Change::Show;
  if (isAnnounced && request.updateParents && request.part)
    budget_.Spend(AnnounceToParents(*request.part, request.change == Change::Hide) / kSiblingsPerObject);
}

}  // namespace brindlow
