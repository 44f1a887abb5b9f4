#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <utility>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

// A bounding volume hierarchy: finds the boxes that a ray, a box or a point can touch. Items are given by number; their
// boxes stay with the caller.
class BoxTree {
 public:
  static constexpr float kOutOfReach = std::numeric_limits<float>::infinity();

  BoxTree() = default;
  // `boxes[i]` belongs to item `items[i]`, or to item i when there are no `items`. Empty boxes are left out.
  explicit BoxTree(std::span<const Bounds> boxes, std::span<const uint32_t> items = {});

  std::span<const uint32_t> Items() const { return items_; }

  // Calls visit(item) for the items of each leaf with reach(box) <= limit, nearest first as far as the
  // boxes tell. `visit` may lower the limit on the way; one below zero ends the search.
  template <class Reach, class Visit>
  void Search(const float& limit, const Reach& reach, const Visit& visit) const;

  // Refits the tree to items that moved. boxOf(item) gives the present box, an empty one for those gone.
  template <class BoxOf>
  void Refit(const BoxOf& boxOf);
  template <class BoxOf>
  void Refit(std::span<const uint32_t> moved, const BoxOf& boxOf);

  // The surface of all nodes together, a measure of what searches cost. It grows as items move away from their
  // neighbours.
  float Surface() const;

 private:
  struct Node {
    Bounds box;
    uint32_t first;  // item of a leaf in items_, or the first of two children that lie side by side
    uint32_t count;  // of items; 0: not a leaf
  };
  static constexpr int kMaxDepth = 80;

  template <class BoxOf>
  void Fit(Node& node, const BoxOf& boxOf);
  void LinkUpwards();

  std::vector<Node> nodes_;  // parents before children
  std::vector<uint32_t> items_;
  std::vector<uint32_t> parents_;  // of the nodes; made when single items first move
  std::vector<uint32_t> leaves_;   // of the items, by their numbers
};

// For searches along a ray: the distance at which it enters a box.
class RayReach {
 public:
  RayReach(Vec3 origin, Vec3 direction) : origin_(origin) {
    // Not zero: a ray that lies in a side of a box would give NaN.
    for (int axis = 0; axis < 3; ++axis)
      inverse_[axis] = 1 / (std::abs(direction[axis]) > 1e-30f ? direction[axis] : 1e-30f);
  }
  float operator()(const Bounds& box) const {
    Vec3 a = (box.min - origin_) * inverse_, b = (box.max - origin_) * inverse_;
    Vec3 near = glm::min(a, b), far = glm::max(a, b);
    float enter = std::max(std::max(near.x, near.y), std::max(near.z, 0.f));
    float leave = std::min(std::min(far.x, far.y), far.z);
    return enter <= leave * 1.000001f ? enter : BoxTree::kOutOfReach;
  }

 private:
  Vec3 origin_;
  Vec3 inverse_;
};

template <class Reach, class Visit>
void BoxTree::Search(const float& limit, const Reach& reach, const Visit& visit) const {
  if (nodes_.empty()) return;
  struct Waiting {
    uint32_t node;
    float reach;
  };
  Waiting stack[kMaxDepth];
  int height = 0;
  Waiting next{0, reach(nodes_[0].box)};
  while (true) {
    if (next.reach <= limit && next.reach != kOutOfReach) {
      const Node& node = nodes_[next.node];
      if (node.count == 0) {
        Waiting near{node.first, reach(nodes_[node.first].box)};
        Waiting far{node.first + 1, reach(nodes_[node.first + 1].box)};
        if (far.reach < near.reach) std::swap(near, far);
        if (far.reach <= limit) stack[height++] = far;
        next = near;
        continue;
      }
      for (uint32_t i = node.first; i < node.first + node.count; ++i) visit(items_[i]);
    }
    if (height == 0) return;
    next = stack[--height];
  }
}

template <class BoxOf>
void BoxTree::Fit(Node& node, const BoxOf& boxOf) {
  node.box = {};
  if (node.count == 0) {
    node.box.Grow(nodes_[node.first].box);
    node.box.Grow(nodes_[node.first + 1].box);
  }
  for (uint32_t i = node.first; i < node.first + node.count; ++i) node.box.Grow(boxOf(items_[i]));
}

template <class BoxOf>
void BoxTree::Refit(const BoxOf& boxOf) {
  for (size_t i = nodes_.size(); i-- > 0;) Fit(nodes_[i], boxOf);
}

template <class BoxOf>
void BoxTree::Refit(std::span<const uint32_t> moved, const BoxOf& boxOf) {
  if (parents_.empty()) LinkUpwards();
  for (uint32_t item : moved) {
    uint32_t node = leaves_[item];
    while (true) {
      Bounds before = nodes_[node].box;
      Fit(nodes_[node], boxOf);
      if (node == 0 || (before.min == nodes_[node].box.min && before.max == nodes_[node].box.max)) break;
      node = parents_[node];
    }
  }
}

}  // namespace engine
