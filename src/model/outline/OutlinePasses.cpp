/*
 * Puts the two passes on renderers and takes them off again, through one queue for all outlines.
 * Each request, to show, to hide or to search again, only queues the outline; a single worker then
 * takes off what it had and, if it is still to be shown, walks its objects anew. The worker's
 * steps draw on one budget per frame.
 */
#include "model/outline/OutlinePasses.h"

#include <deque>

#include "model/ModelLayers.h"
#include "shell/FrameBudget.h"

namespace brindlow {

namespace {

constexpr int kOutlinableLayer = engine::LayerNumber("Outlinable");
constexpr int kNodePhotoLayer = engine::LayerNumber("NodePhoto");
constexpr size_t kObjectsPerFrame = 1200;

struct Queue {
  std::deque<std::shared_ptr<OutlinePasses>> waiting;
  engine::RoutineHandle worker;
  FrameBudget budget{kObjectsPerFrame};
};

Queue& TheQueue() {
  static auto& queue = *new Queue;  // outlines may end as late as the program
  return queue;
}

}  // namespace

bool OutlinePasses::AppliesTo(const engine::SceneObject& object) {
  const int layer = object.Layer();
  return IsModelLayer(layer) || layer == kOutlinableLayer || layer == kNodePhotoLayer;
}

bool OutlinePasses::IsAnySwitching() {
  return TheQueue().worker.IsRunning();
}

void OutlinePasses::SetShown(bool isShown) {
  isShown_ = isShown;
  Enqueue();
}

void OutlinePasses::FindRenderersAgain() {
  // A hidden outline needs no search, as showing it looks for the renderers anyway.
  if (isShown_) Enqueue();
}

void OutlinePasses::Enqueue() {
  Queue& queue = TheQueue();
  // An outline waits at most once, and a new request moves it to the end: with A and B waiting,
  // another for A leaves B, A.
  std::erase(queue.waiting, shared_from_this());
  queue.waiting.push_back(shared_from_this());
  if (!queue.worker.IsRunning()) queue.worker = engine::StartRoutine(WorkOffQueue());
}

engine::Routine OutlinePasses::WorkOffQueue() {
  for (auto& waiting = TheQueue().waiting; !waiting.empty();) {
    const std::shared_ptr<OutlinePasses> outline = std::move(waiting.front());
    waiting.pop_front();
    // Taking off first keeps a renderer from getting the passes twice when the outline is already
    // shown.
    co_await outline->TakeOff();
    co_await outline->PutOn();
  }
}

engine::Task<> OutlinePasses::TakeOff() {
  // An entry leaves the list only after its passes are off, so the list stays right during a wait.
  for (; !renderers_.empty(); renderers_.pop_back()) {
    if (!TheQueue().budget.Spend()) co_await engine::NextFrame();
    if (engine::Renderable* renderer = renderers_.back()) {
      renderer->RemoveExtraPass(mask_);
      renderer->RemoveExtraPass(fill_);
    }
  }
}

engine::Task<> OutlinePasses::PutOn() {
  // Hiding during a wait ends the walk early; what was added so far is in renderers_, for the
  // TakeOff of the request that hid it.
  for (std::vector pending{root_}; isShown_ && !pending.empty();) {
    if (!TheQueue().budget.Spend()) co_await engine::NextFrame();
    const engine::SceneObject* object = pending.back();
    pending.pop_back();
    // Skips everything below an inactive object too.
    if (!object || !object->IsActiveInHierarchy()) continue;
    pending.insert(pending.end(), object->Children().begin(), object->Children().end());
    if (auto* renderer = AppliesTo(*object) ? object->Get<engine::Renderable>() : nullptr) {
      renderer->AddExtraPass(mask_);
      renderer->AddExtraPass(fill_);
      renderers_.emplace_back(renderer);
    }
  }
}

}  // namespace brindlow
