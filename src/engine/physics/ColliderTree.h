#pragma once

#include <optional>
#include <vector>

#include "engine/core/Tasks.h"
#include "engine/physics/BoxTree.h"

namespace engine {

class Collider;

// The scene's colliders in a tree, for spatial searches. Adding many at once is cheap: new ones are tested one by one
// until a worker has built a tree that includes them.
class ColliderTree {
 public:
  uint32_t Add(Collider& collider, const Bounds& box);
  void Remove(uint32_t slot);
  void Move(uint32_t slot, const Bounds& box);
  const Bounds& BoxOf(uint32_t slot) const { return entries_[slot].box; }
  bool IsEmpty() const { return count_ == 0; }

  // The colliders whose boxes intersect this one. Returns how many boxes were compared with it.
  template <class Visit>
  size_t ForEachIn(const Bounds& box, const Visit& visit) const {
    size_t compared = 0;
    const auto intersects = [&](const Bounds& other) {
      ++compared;
      return other.Intersects(box);
    };
    const auto look = [&](uint32_t slot) {
      const Entry& entry = entries_[slot];
      if (entry.collider && intersects(entry.box)) visit(*entry.collider);
    };
    tree_.Search(
        0, [&](const Bounds& other) { return intersects(other) ? 0 : BoxTree::kOutOfReach; }, look);
    for (uint32_t slot : loose_) look(slot);
    return compared;
  }

  template <class Visit>
  void ForEach(const Visit& visit) {
    for (const Entry& entry : entries_)
      if (entry.collider) visit(*entry.collider);
  }

  void Update();  // to be called between changes and searches

  // As BoxTree::Search. Finds no more than the colliders whose boxes are in reach, and some others.
  template <class Reach, class Visit>
  void Search(const float& limit, const Reach& reach, const Visit& visit) const {
    tree_.Search(limit, reach, [&](uint32_t slot) {
      const Entry& entry = entries_[slot];
      if (entry.collider) visit(*entry.collider);
    });
    for (uint32_t slot : loose_) {
      const Entry& entry = entries_[slot];
      if (!entry.collider || entry.box.IsEmpty()) continue;
      float nearest = reach(entry.box);
      if (nearest <= limit && nearest != BoxTree::kOutOfReach) visit(*entry.collider);
    }
  }

 private:
  enum class Place : uint8_t { None, Loose, Tree };
  struct Entry {
    Bounds box;  // empty where there is no collider, or none with a surface
    Collider* collider = nullptr;
    Place place = Place::None;
  };

  void AdoptTree(BoxTree tree);
  void StartTree();

  std::vector<Entry> entries_;
  std::vector<uint32_t> free_;
  std::vector<uint32_t> retired_;  // unused, but still in a tree
  std::vector<uint32_t> leftOut_;  // retired ones that the tree being built is without
  std::vector<uint32_t> loose_;
  std::vector<uint32_t> moved_;  // in the tree
  size_t count_ = 0;
  size_t movedSinceMeasured_ = 0;
  BoxTree tree_;
  float surface_ = 0;  // of the tree when it was new
  std::optional<Job<BoxTree>> building_;
};

}  // namespace engine
