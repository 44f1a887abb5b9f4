/*
 * Keeps solids and trigger volumes in two trees, answers rays and overlaps from the solids, and
 * reports contacts that begin or end. Changes to colliders are gathered first, and Update brings
 * them into the trees before a search. Colliders whose contacts may have changed wait in urgent_
 * or changed_ until UpdateContacts compares what they touch now with their touching_ lists. Those
 * lists mirror each other, and they are sorted by order_, on which the comparison relies.
 */
#include "engine/physics/PhysicsScene.h"

#include "engine/core/ComponentCalls.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/SectionCut.h"

namespace engine {
namespace {

// When a whole plant moves, its contacts are found over several frames. Counted in colliders, boxes and contacts
// rather than in time, so that a slow machine needs no more frames: about a millisecond.
constexpr size_t kContactWorkPerFrame = 3500;
constexpr size_t kCallCost = 8;  // of a contact that begins or ends
// 600 compared boxes thus count as 100 units of work.
constexpr size_t kBoxesPerUnit = 6;

// Empty where it is not finite.
Bounds BoxInWorld(const Collider& collider, const std::optional<Bounds>& localBounds, const Mat4& toWorld) {
  const Bounds box = localBounds ? Transformed(*localBounds, toWorld) : collider.WorldBounds();
  const Vec3 size = box.max - box.min;
  // One infinite or NaN side is enough to make the sum not finite.
  return std::isfinite(size.x + size.y + size.z) ? box : Bounds();
}

template <class List, class Item, class Order>
void InsertSorted(List& list, Item item, Order order) {
  // The list must already be sorted by the same order.
  list.insert(std::lower_bound(list.begin(), list.end(), item, order), item);
}

}  // namespace

PhysicsScene& PhysicsScene::Get() {
  static PhysicsScene scene;
  return scene;
}

bool PhysicsScene::ByOrder(const Collider* a, const Collider* b) {
  // The order is given once, when a collider is first enabled, so results do not depend on how a
  // tree happens to be arranged.
  return a->order_ < b->order_;
}

// Membership --------------------------------------------------------------------------------------

void PhysicsScene::Enabled(Collider& collider) {
  if (!collider.IsPlaced()) {
    // The first collider registers the step and the mesh listener under a new step_. Remove drops
    // that object with the last collider, and the next first one registers both again.
    if (count_++ == 0) {
      step_ = std::make_unique<Object>();
      World::Get().AddStep(Phase::Physics, step_.get(), [this] { UpdateContacts(); });
      Mesh::Edited().Add(step_.get(), [this](Mesh& mesh) { MeshEdited(mesh); });
    }
    // 0 stands for never enabled, so numbers start at 1, and a collider that is removed and placed
    // again keeps its own.
    if (collider.order_ == 0) collider.order_ = ++lastOrder_;
    collider.Refresh();
    // The box is empty for now: the tracking below reports a move, and the next Update fills it in
    // through Moved.
    collider.slot_ = TreeOf(collider).Add(collider, {});
    World::Get().SetTracked(&collider.Owner(), World::Tracked::Collider, true);  // which counts as a move
  } else {
    // A collider that was only switched off kept its slot and box, so just its contacts have to be
    // found again.
    AwaitContacts(collider);
  }
}

// The collider stays in its tree, where queries pass over it while it is inactive. Contacts are
// dropped on both sides without a TriggerExit call, and the others forget it before its own list
// goes.
void PhysicsScene::Disabled(Collider& collider) {
  if (!collider.touching_) return;
  for (Collider* other : *collider.touching_) std::erase(*other->touching_, &collider);
  collider.touching_ = nullptr;
}

// A collider that is not placed needs nothing here, because Enabled refreshes it when it is
// placed.
void PhysicsScene::Changed(Collider& collider) {
  if (!collider.IsPlaced()) return;
  collider.Refresh();
  Moved(collider);
}

// Looks through all colliders of both trees, so meshes without colliders leave early.
void PhysicsScene::MeshEdited(const Mesh& mesh) {
  if (!mesh.HasColliders()) return;
  for (ColliderTree* tree : {&solids_, &triggers_})
    tree->ForEach([&](Collider& collider) {
      auto* shown = CastComponent<MeshCollider>(&collider);
      if (shown && shown->Mesh().get() == &mesh) Changed(collider);
    });
}

void PhysicsScene::Moved(Collider& collider) {
  const std::optional<Bounds> localBounds = collider.PlacedLocalBounds();
  TreeOf(collider).Move(collider.slot_, BoxInWorld(collider, localBounds, collider.Owner().LocalToWorld()));
  // Bits are only added here. A layer whose last solid has gone costs a needless search, but no
  // contact is missed.
  if (!collider.trigger_) solidLayers_ |= 1u << collider.Owner().Layer();
  // The local bounds go along so that FollowCarriers can compute a new box from the carrier's
  // matrix alone.
  CarriedOf(collider).Put(collider.slot_, collider.Owner(), {&collider, localBounds});
  AwaitContacts(collider);
}

// Every contact has a trigger volume on one side, and there are far fewer of those than solids on a carrier.
void PhysicsScene::FollowCarriers() {
  const auto follow = [](CarriedItems<Carried>& items, ColliderTree& tree) {
    return items.FollowCarriers([&](uint32_t slot, const Carried& item, const Mat4& toWorld) {
      tree.Move(slot, BoxInWorld(*item.collider, item.localBounds, toWorld));
    });
  };
  // The sum makes sure that both lists are followed; a logical or would skip the second after a
  // move in the first.
  if (follow(carriedSolids_, solids_) + follow(carriedTriggers_, triggers_) > 0)
    triggers_.ForEach([this](Collider& trigger) { AwaitContacts(trigger); });
}

void PhysicsScene::AwaitContacts(Collider& collider) {
  // The flag keeps a collider from being queued twice. Without trigger volumes it is not set, and
  // nothing is lost: a volume added later is queued itself and finds the solids around it.
  if (triggers_.IsEmpty() || std::exchange(collider.awaitsContacts_, true)) return;
  // Volumes that test exact shapes are handled in full at each step, while the rest share the
  // limited work per frame.
  if (collider.trigger_ && !collider.testsBoundsOnly_)
    urgent_.push_back(&collider);
  else
    changed_.push_back(&collider);
}

// The slot is cleared last because both removals need it. Disabled comes first so that no
// touching_ list still names the collider.
void PhysicsScene::Remove(Collider& collider) {
  if (!collider.IsPlaced()) return;
  Disabled(collider);
  CarriedOf(collider).Remove(collider.slot_);
  TreeOf(collider).Remove(collider.slot_);
  collider.slot_ = Collider::kNoSlot;
  if (--count_ == 0) step_ = nullptr;
}

// The order matters: moved objects and then carriers change boxes, and each tree has to be updated
// after its changes and before a search.
void PhysicsScene::Update() {
  if (count_ == 0) return;
  World::Get().DrainMoved(World::Tracked::Collider, [this](SceneObject& object, const Mat4&) {
    for (Component* component : object.Components())
      if (auto* collider = CastComponent<Collider>(component); collider && collider->IsPlaced()) Moved(*collider);
  });
  FollowCarriers();
  solids_.Update();
  triggers_.Update();
}

// Queries -----------------------------------------------------------------------------------------

std::optional<RayHit> PhysicsScene::CastRay(const Ray& ray, float length, LayerMask layers, const SceneObject* within,
                                            const SectionCut* cut) {
  Update();
  Collider* nearest = nullptr;
  Collider::Entry entry;
  // The search reads length by reference, so each hit found leaves out the colliders behind it.
  solids_.Search(length, RayReach(ray.origin, ray.direction), [&](Collider& collider) {
    int layer = collider.Owner().Layer();
    if (!layers.Has(layer) || layer == kIgnoreRaycastLayer || !collider.IsActiveAndEnabled()) return;
    if (within && !collider.Owner().IsSelfOrBelow(within)) return;
    // The cut applies only to mesh colliders on objects it concerns; others are hit as if there
    // were none.
    const auto* mesh = cut && SectionCut::Concerns(collider.Owner()) ? dynamic_cast<MeshCollider*>(&collider) : nullptr;
    std::optional<Collider::Entry> found = mesh ? mesh->EnterCut(ray, length, *cut) : collider.Enter(ray, length);
    // At equal distance the collider enabled first wins. Of two walls that both lie at 4, it is
    // the same one whichever the tree visits first.
    if (!found || (nearest && found->distance == length && ByOrder(nearest, &collider))) return;
    nearest = &collider;
    entry = *found;
    length = found->distance;
  });
  return nearest ? std::optional(MakeHit(ray, entry, *nearest)) : std::nullopt;
}

RayHit PhysicsScene::MakeHit(const Ray& ray, const Collider::Entry& entry, Collider& collider) {
  return {ray.At(entry.distance), entry.normal, entry.distance, entry.triangle, &collider, &collider.Owner()};
}

std::vector<Collider*> PhysicsScene::Overlap(const Hull& hull, LayerMask layers) {
  Update();
  Colliders found;
  // The box search only narrows the choice, and Touches decides on the exact shapes.
  solids_.ForEachIn(hull.Limits(), [&](Collider& collider) {
    if (layers.Has(collider.Owner().Layer()) && collider.IsActiveAndEnabled() && collider.Touches(hull))
      found.push_back(&collider);
  });
  std::sort(found.begin(), found.end(), ByOrder);
  return found;
}

// Trigger volumes ---------------------------------------------------------------------------------

// Only colliders that changed are tested again: those at rest cost nothing.
void PhysicsScene::UpdateContacts() {
  if (triggers_.IsEmpty()) return;  // then colliders cost nothing until a ray looks for them
  Update();
  // Contacts are collected before anything is called, since the handlers may move, disable or
  // destroy colliders and so change the lists in use here.
  std::vector<Contact> contacts;
  const auto find = [&](Collider* collider) -> size_t {
    if (!collider) return 0;
    // Cleared before the checks, so that a collider that is inactive now can be queued again
    // later.
    collider->awaitsContacts_ = false;
    if (!collider->IsPlaced() || !collider->IsActiveAndEnabled()) return 0;
    const size_t compared = FindContacts(*collider, contacts);
    // A collider that touches 3 others after 60 compared boxes costs 1 + 3 + 10 = 14.
    return 1 + found_.size() + compared / kBoxesPerUnit;
  };
  for (Collider* collider : urgent_) find(collider);
  urgent_.clear();
  // The urgent ones add no work themselves, but their contacts count: 100 of them take 800 of the
  // 3500, and 438 take 3504, which puts off all of changed_. What is left stays queued for the
  // next step.
  for (size_t work = 0; !changed_.empty() && work + kCallCost * contacts.size() < kContactWorkPerFrame;
       changed_.pop_front())
    work += find(changed_.front());
  // Stable, so that contacts of one collider stay as FindContacts listed them, the ended before
  // the begun.
  std::stable_sort(contacts.begin(), contacts.end(), [](auto& x, auto& y) { return ByOrder(x.a, y.a); });
  for (const Contact& contact : contacts) {
    // Both sides are told, first the one whose test found the contact.
    for (auto [self, other] : {std::pair(contact.a, contact.b), std::pair(contact.b, contact.a)}) {
      // The calls before may have switched off or destroyed either.
      if (!self || !other || !self->IsActiveAndEnabled() || !other->IsActiveAndEnabled()) break;
      (contact.begins ? ComponentCalls::TriggerEnter : ComponentCalls::TriggerExit)(self->Owner(), *other);
    }
  }
}

PhysicsScene::Colliders& PhysicsScene::TouchingOf(Collider& collider) {
  if (!collider.touching_) collider.touching_ = std::make_unique<Colliders>();
  return *collider.touching_;
}

size_t PhysicsScene::FindContacts(Collider& collider, std::vector<Contact>& contacts) {
  // found_ is reused from call to call, and UpdateContacts reads its size right after this
  // returns.
  Colliders& now = found_;
  const size_t compared = FindTouching(collider, now);
  // A missing list counts as an empty one, so a collider that touches nothing is not given one.
  if (collider.touching_ ? *collider.touching_ == now : now.empty()) return compared;
  Colliders& before = TouchingOf(collider);
  Colliders begun, ended;
  // If the orders were 2 and 5 before and are 5 and 9 now, 9 has begun and 2 has ended.
  std::set_difference(now.begin(), now.end(), before.begin(), before.end(), std::back_inserter(begun), ByOrder);
  std::set_difference(before.begin(), before.end(), now.begin(), now.end(), std::back_inserter(ended), ByOrder);
  before = now;
  for (Collider* other : ended) {
    // The other side's list is changed at once. If that collider is tested later, it sees no
    // difference, and the contact is reported only once.
    std::erase(TouchingOf(*other), &collider);
    contacts.push_back({&collider, other, false});
  }
  for (Collider* other : begun) {
    InsertSorted(TouchingOf(*other), &collider, ByOrder);
    contacts.push_back({&collider, other, true});
  }
  return compared;
}

size_t PhysicsScene::FindTouching(const Collider& collider, Colliders& touching) {
  // Solids accept any layer and volumes only those they listen to. Both sides must agree, so two
  // volumes have to accept each other's layer.
  const auto counts = [](const Collider& volume, const Collider& other) {
    return !volume.trigger_ || volume.triggerLayers_.Has(other.Owner().Layer());
  };
  // The tree has already compared the boxes, so a volume that tests only bounds needs nothing more
  // for a solid. Between two volumes Touches still decides.
  const auto boundsSuffice = [](const Collider& volume, const Collider& other) {
    return volume.testsBoundsOnly_ && volume.trigger_ && !other.trigger_;
  };
  const auto look = [&](Collider& other) {
    if (&other == &collider || !counts(collider, other) || !counts(other, collider) || !other.IsActiveAndEnabled())
      return;
    if (boundsSuffice(collider, other) || boundsSuffice(other, collider) || collider.Touches(other))
      touching.push_back(&other);
  };
  touching.clear();
  // This is the box stored in the tree, so Update must have run since the last move.
  const Bounds& box = TreeOf(collider).BoxOf(collider.slot_);
  size_t compared = triggers_.ForEachIn(box, look);
  // A large volume that listens only to other volumes would look at a whole plant in vain.
  if (collider.trigger_ && (collider.triggerLayers_.bits & solidLayers_)) compared += solids_.ForEachIn(box, look);
  std::sort(touching.begin(), touching.end(), ByOrder);
  return compared;
}

}  // namespace engine
