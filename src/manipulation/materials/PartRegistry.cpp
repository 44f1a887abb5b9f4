/*
 * Finds the paintable parts of loaded models and answers look-ups about them. Add puts a model
 * root on a stack, and Continue or Finish take objects off it and push their children until it is
 * empty. The maps by object, by key and by material share one Part for each mesh, so a change to
 * it is seen through all of them. Remove takes a model's parts out of the maps and clears their
 * renderer, which tells other holders of a Part that it is gone.
 */
#include "manipulation/materials/PartRegistry.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "model/MaterialOverride.h"
#include "model/ModelLayers.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

using engine::SceneObject;

namespace {

constexpr size_t kManyParts = 1000, kUsualMostParts = 50'000;

const MeshNodeViewModel* NodeOf(const SceneObject& part) {
  return part.Parent() ? part.Parent()->Get<MeshNodeViewModel>() : nullptr;
}

}  // namespace

bool PartRegistry::Part::HasOneMaterial() const {
  // Slots A, A count 2 of 2 and pass; A, B count 1 of 2 and fail. A part without materials fails
  // too.
  return !originals.empty() && std::ranges::count(originals, originals.front()) == std::ssize(originals);
}

std::string PartRegistry::KeyOf(const SceneObject& part) {
  const MeshNodeViewModel* node = NodeOf(part);
  return node ? node->InstanceName() + part.Name() : std::string();
}

// Registering -------------------------------------------------------------------------------------

void PartRegistry::Continue(const engine::TimeSlice& slice) {
  // The time is checked on every 128th step, so a call handles 127 objects, or all that wait if
  // there are fewer, even when the slice is already spent.
  for (int step = 1; !waiting_.empty() && (step % 128 != 0 || !slice.IsSpent()); ++step) RegisterNext();
}

void PartRegistry::Finish() {
  while (!waiting_.empty()) RegisterNext();
}

void PartRegistry::RegisterNext() {
  const SceneObject* object = waiting_.back();
  waiting_.pop_back();
  if (!object) return;
  // Pushed in reverse, so that the first child is taken next and the order of registration follows
  // the tree. This comes before the tests below, because an object that is no part itself may have
  // parts under it.
  waiting_.insert(waiting_.end(), object->Children().rbegin(), object->Children().rend());
  if (!IsModelLayer(object->Layer()) || !NodeOf(*object)) return;
  if (auto* renderer = object->Get<engine::MeshRenderer>()) Register(*renderer);
}

void PartRegistry::Register(engine::Renderable& renderer) {
  // Rehashing tens of thousands of parts takes much of a frame, so reserve room as soon as a model turns out to be
  // large.
  if (byObject_.size() == kManyParts) {
    byObject_.reserve(kUsualMostParts);
    byKey_.reserve(kUsualMostParts);
  }
  std::shared_ptr<Part>& part = byObject_[renderer.Owner().Key()];
  // An object that is registered already keeps its Part, and with it the originals and the record
  // of changes.
  if (part) return;
  part = std::make_shared<Part>(
      Part{&renderer, MaterialOverride::OwnMaterials(renderer), KeyOf(renderer.Owner()), nextOrder_++});
  if (part->originals.size() > 1 && !part->HasOneMaterial())
    engine::Log::Info("Multiple materials for {}", renderer.Owner().Name());
  for (const auto& material : part->originals) {
    Parts& users = byMaterial_[material.get()];
    // A material used in several slots would list the part twice. The part can only be the last
    // entry here, so looking at the end is enough.
    if (users.empty() || users.back() != part) users.push_back(part);
  }
  const auto [known, isNew] = byKey_.try_emplace(part->key, part);
  if (isNew) return;
  if (known->second->renderer) return engine::Log::Error("Part reference already exists within dictionary");
  // The map's key is a view of the old part's text, so the entry is replaced as a whole. Assigning
  // a new value would leave the view pointing into a part that may be freed.
  byKey_.erase(known);  // of a model that was destroyed without being removed
  byKey_.emplace(part->key, part);
}

void PartRegistry::Remove(const SceneObject& modelRoot) {
  std::erase_if(waiting_, [&](const SceneObject* object) { return !object || object->IsSelfOrBelow(&modelRoot); });
  for (const engine::MeshRenderer* renderer : modelRoot.GetAllBelow<engine::MeshRenderer>(engine::Reach::InactiveToo)) {
    const std::shared_ptr<Part> part = Find(renderer->Owner());
    if (!part) continue;
    // Of two parts with the same key only the first is in this map, so removing the second must
    // not take the first one's entry.
    if (Find(part->key) == part)
      byKey_.erase(part->key);
    else
      engine::Log::Warning("Unable to find part reference in dictionary");
    byObject_.erase(renderer->Owner().Key());
    part->renderer = nullptr;
  }
  // Other models may use the same materials.
  for (auto& [material, users] : byMaterial_) std::erase_if(users, [](const auto& part) { return !part->renderer; });
  // The originals keep a material alive. Once its last user is gone, its address could come to
  // stand for another material.
  std::erase_if(byMaterial_, [](const auto& entry) { return entry.second.empty(); });
}

// Looking up --------------------------------------------------------------------------------------

std::shared_ptr<PartRegistry::Part> PartRegistry::Find(const SceneObject& object) const {
  const auto found = byObject_.find(object.Key());
  return found != byObject_.end() && found->second->renderer ? found->second : nullptr;
}

std::shared_ptr<PartRegistry::Part> PartRegistry::Find(const std::string& key) const {
  const auto found = byKey_.find(key);
  return found != byKey_.end() && found->second->renderer ? found->second : nullptr;
}

PartRegistry::Parts PartRegistry::PartsOf(const SceneObject& node) const {
  Parts parts;
  for (const SceneObject* child : node.Children())
    if (std::shared_ptr<Part> part = Find(*child)) parts.push_back(std::move(part));
  return parts;
}

PartRegistry::Parts PartRegistry::NearestParts(const SceneObject& node) const {
  Parts parts = PartsOf(node);
  if (!parts.empty()) return parts;
  // Each branch stops at its own first level with parts, so the depth can differ between branches.
  for (const SceneObject* child : node.Children()) std::ranges::move(NearestParts(*child), std::back_inserter(parts));
  return parts;
}

PartRegistry::Parts PartRegistry::UsersOf(const engine::Material* original) const {
  const auto found = byMaterial_.find(original);
  return found == byMaterial_.end() ? Parts() : found->second;
}

PartRegistry::Parts PartRegistry::Changed() const {
  Parts changed;
  for (const auto& [object, part] : byObject_)
    if (part->isChanged && part->renderer) changed.push_back(part);
  // The hash map has no useful order of its own.
  std::ranges::sort(changed, {}, [](const auto& part) { return part->order; });
  return changed;
}

}  // namespace brindlow
