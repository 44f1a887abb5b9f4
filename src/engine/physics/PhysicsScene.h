#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/core/CarriedItems.h"
#include "engine/core/Ref.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderTree.h"
#include "engine/physics/Hull.h"

namespace engine {

class Mesh;
struct SectionCut;

// All colliders that were ever enabled and still exist, and the contacts of trigger volumes.
class PhysicsScene {
 public:
  static PhysicsScene& Get();

  void Enabled(Collider& collider);
  void Disabled(Collider& collider);
  void Changed(Collider& collider);  // all but its place
  void Remove(Collider& collider);
  void Update();  // follows what has moved; every query begins with it

  // With `within`, only colliders on that object and below it count; with `cut`, only what that leaves.
  std::optional<RayHit> CastRay(const Ray& ray, float length, LayerMask layers, const SceneObject* within,
                                const SectionCut* cut = nullptr);
  std::vector<Collider*> Overlap(const Hull& hull, LayerMask layers);
  static RayHit MakeHit(const Ray& ray, const Collider::Entry& entry, Collider& collider);

 private:
  struct Contact {
    Ref<Collider> a, b;
    bool begins;
  };
  struct Carried {
    Collider* collider;
    std::optional<Bounds> localBounds;
  };
  using Colliders = std::vector<Collider*>;

  ColliderTree& TreeOf(const Collider& collider) { return collider.trigger_ ? triggers_ : solids_; }
  CarriedItems<Carried>& CarriedOf(const Collider& collider) {
    return collider.trigger_ ? carriedTriggers_ : carriedSolids_;
  }
  static bool ByOrder(const Collider* a, const Collider* b);
  void MeshEdited(const Mesh& mesh);
  void Moved(Collider& collider);
  void FollowCarriers();
  void AwaitContacts(Collider& collider);
  static Colliders& TouchingOf(Collider& collider);
  void UpdateContacts();
  // These two return how many boxes they compared.
  size_t FindContacts(Collider& collider, std::vector<Contact>& contacts);
  size_t FindTouching(const Collider& collider, Colliders& touching);

  ColliderTree solids_;
  ColliderTree triggers_;
  CarriedItems<Carried> carriedSolids_;  // by their slots
  CarriedItems<Carried> carriedTriggers_;
  uint32_t solidLayers_ = 0;  // all that ever had a solid, as bits
  uint32_t lastOrder_ = 0;
  size_t count_ = 0;
  std::unique_ptr<Object> step_;  // owner of the step in each frame; there while there are colliders

  // Colliders whose contacts must be found anew. Exact trigger volumes, such as those of head and hands, never wait.
  std::vector<Ref<Collider>> urgent_;
  std::deque<Ref<Collider>> changed_;
  Colliders found_;  // kept for its memory
};

}  // namespace engine
