/*
 * Carries out requests one after another in a single coroutine, which Add starts when none is
 * running. Each request walks the objects of its record, first collecting them if the record is
 * empty, and pauses for a frame whenever budget_ is used up. The product structure above the part
 * is told last, once the objects have been switched.
 */
#include "inspection/hiding/PartVisibilityQueue.h"

#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "model/MeshVisibility.h"
#include "model/ModelLayers.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

using engine::SceneObject;
using Change = PartVisibilityQueue::Change;

namespace {

constexpr size_t kSiblingsPerObject = 32;  // looking at so many siblings takes as long as switching one object

void Switch(SceneObject& object, Change change) {
  if (change == Change::UpdateStyle) return MeshVisibility::UpdateStyle(object);
  const bool isHidden = change == Change::Hide;
  // Hiding is limited to objects on a model layer with a renderer. Showing has no such test, so an
  // object whose layer or renderer has changed since it was hidden is still shown.
  if (!isHidden || (IsModelLayer(object.Layer()) && object.Get<engine::MeshRenderer>()))
    MeshVisibility::Set(object, MeshVisibility::Person, isHidden);
  auto* part = object.Get<MeshNodeViewModel>();
  if (CADNode* node = part ? part->AssemblyNode() : nullptr) node->SetComponentHideState(isHidden, false);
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

bool PartVisibilityQueue::IsWaiting(const SceneObject& part) const {
  return std::ranges::any_of(requests_, [&](const Request& request) { return request.part.Key() == part.Key(); });
}

void PartVisibilityQueue::Clear() {
  worker_.Stop();
  requests_.clear();
}

engine::Routine PartVisibilityQueue::Work() {
  while (!requests_.empty()) {
    co_await CarryOut(requests_.front());
    // Removed after the work, not before, so that IsBusy and IsWaiting include the request in
    // progress.
    requests_.pop_front();
    if (requests_.empty()) Finished();
  }
}

engine::Task<> PartVisibilityQueue::CarryOut(Request request) {
  const std::shared_ptr<HiddenStruct> record = request.record ? request.record : std::make_shared<HiddenStruct>();
  HiddenStruct& objects = *record;
  const bool isCollecting = objects.empty();
  if (isCollecting) objects.push_back(request.part);
  // The list grows during the loop: children are appended behind their parent, so the whole
  // subtree is reached level by level. Hence the index, as an insertion can invalidate iterators.
  for (size_t i = 0; i < objects.size(); ++i) {
    if (!budget_.Spend()) co_await engine::NextFrame();
    // Read after the possible pause, since the object may have been destroyed in the frames
    // between.
    SceneObject* object = objects[i];
    if (!object) continue;
    if (isCollecting) objects.insert(objects.end(), object->Children().begin(), object->Children().end());
    Switch(*object, request.change);
  }
  const bool isAnnounced = request.change == Change::Hide || request.change == Change::Show;
  // 320 siblings cost as much as 10 objects; fewer than 32 cost nothing, because the division
  // rounds down.
  if (isAnnounced && request.updateParents && request.part)
    budget_.Spend(AnnounceToParents(*request.part, request.change == Change::Hide) / kSiblingsPerObject);
}

}  // namespace brindlow
