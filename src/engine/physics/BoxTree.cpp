/*
 * Builds the tree from the root down by reordering one array of items: each node covers a
 * continuous range, which is split until it has at most kLeafSize items. Splits go by surface
 * area, or by count where that finds none or the tree has grown deep. LinkUpwards adds the way
 * back from items to leaves and from nodes to parents, which refitting single items needs.
 */
#include "engine/physics/BoxTree.h"

namespace engine {
namespace {

struct Item {
  Bounds box;
  uint32_t number;
};

constexpr uint32_t kLeafSize = 4;
constexpr int kBins = 16;
// From there each level halves the range: 2^32 items would need 30 more levels to get down to 4,
// so 70 in all, within the kMaxDepth of 80 that sizes the stack in Search.
constexpr int kMaxUnevenDepth = 40;  // below it splits are by count, which limits the depth for any input

// Half the true surface, which is enough for comparing: 1 by 2 by 3 gives 2 + 6 + 3 = 11.
float Surface(const Bounds& box) {
  if (box.IsEmpty()) return 0;
  Vec3 size = box.Size();
  return size.x * size.y + size.y * size.z + size.z * size.x;
}

// Splits the items by the surface area heuristic. Returns the size of the first side, or 0 when all centres coincide.
size_t SplitBySurface(std::span<Item> items, const Bounds& centres, int axis) {
  struct Bin {
    Bounds box;
    uint32_t count = 0;
  };
  std::array<Bin, kBins> bins;
  float start = centres.min[axis];
  float scale = kBins / (centres.max[axis] - start);
  // Infinite when the centres coincide on this axis. Otherwise, centres from 0 to 8 give a scale
  // of 2: one at 3 falls into bin 6, and one at 8 into 16, clamped to 15.
  if (!std::isfinite(scale)) return 0;
  auto binOf = [&](const Item& item) {
    return std::clamp(static_cast<int>((item.box.Centre()[axis] - start) * scale), 0, kBins - 1);
  };
  for (const Item& item : items) {
    Bin& bin = bins[binOf(item)];
    bin.box.Grow(item.box);
    ++bin.count;
  }

  std::array<float, kBins> costAbove{};
  Bin above;
  for (int i = kBins - 1; i > 0; --i) {
    above.box.Grow(bins[i].box);
    above.count += bins[i].count;
    // The cost of having bins i and up on the second side; the loop below adds that of the bins
    // before i.
    costAbove[i] = Surface(above.box) * above.count;
  }
  Bin below;
  int best = 0;
  float bestCost = std::numeric_limits<float>::max();
  for (int i = 1; i < kBins; ++i) {
    below.box.Grow(bins[i - 1].box);
    below.count += bins[i - 1].count;
    float cost = Surface(below.box) * below.count + costAbove[i];
    // Both sides need an item, or a child would get the whole range again.
    if (below.count > 0 && below.count < items.size() && cost < bestCost) {
      bestCost = cost;
      best = i;
    }
  }
  if (best == 0) return 0;
  auto middle = std::partition(items.begin(), items.end(), [&](const Item& item) { return binOf(item) < best; });
  return middle - items.begin();
}

size_t SplitByCount(std::span<Item> items, int axis) {
  size_t half = items.size() / 2;
  std::nth_element(items.begin(), items.begin() + half, items.end(), [axis](const Item& a, const Item& b) {
    // The sum is twice the centre, which orders the items just as well.
    return a.box.min[axis] + a.box.max[axis] < b.box.min[axis] + b.box.max[axis];
  });
  return half;
}

}  // namespace

BoxTree::BoxTree(std::span<const Bounds> boxes, std::span<const uint32_t> numbers) {
  std::vector<Item> items;
  items.reserve(boxes.size());
  for (uint32_t i = 0; i < boxes.size(); ++i)
    if (!boxes[i].IsEmpty()) items.push_back({boxes[i], numbers.empty() ? i : numbers[i]});
  if (items.empty()) return;

  struct Open {
    uint32_t node, begin, end;
    int depth;
  };
  std::vector<Open> open{{0, 0, static_cast<uint32_t>(items.size()), 0}};
  nodes_.reserve(items.size());
  nodes_.push_back({});
  while (!open.empty()) {
    auto [node, begin, end, depth] = open.back();
    open.pop_back();
    std::span<Item> range(items.data() + begin, end - begin);
    Bounds box, centres;
    for (const Item& item : range) {
      box.Grow(item.box);
      centres.Grow(item.box.Centre());
    }
    if (range.size() <= kLeafSize) {
      nodes_[node] = {box, begin, end - begin};
      continue;
    }
    Vec3 size = centres.Size();
    int axis = size.x > size.y ? (size.x > size.z ? 0 : 2) : (size.y > size.z ? 1 : 2);
    size_t split = depth < kMaxUnevenDepth ? SplitBySurface(range, centres, axis) : 0;
    if (split == 0) split = SplitByCount(range, axis);
    // Both children are added together, so the second is always at child + 1. They stay blank
    // until their ranges are taken from the stack.
    auto child = static_cast<uint32_t>(nodes_.size());
    nodes_[node] = {box, child, 0};
    nodes_.resize(nodes_.size() + 2);
    auto middle = static_cast<uint32_t>(begin + split);
    open.push_back({child, begin, middle, depth + 1});
    open.push_back({child + 1, middle, end, depth + 1});
  }
  nodes_.shrink_to_fit();
  items_.reserve(items.size());
  // In the order the splits left them, so that a leaf's `first` and `count` apply to items_ too.
  for (const Item& item : items) items_.push_back(item.number);
}

void BoxTree::LinkUpwards() {
  parents_.resize(nodes_.size());
  // Indexed by item number, not by position: items 2 and 7 need 8 entries.
  leaves_.resize(items_.empty() ? 0 : *std::max_element(items_.begin(), items_.end()) + 1);
  for (uint32_t i = 0; i < nodes_.size(); ++i) {
    const Node& node = nodes_[i];
    if (node.count == 0) parents_[node.first] = parents_[node.first + 1] = i;
    for (uint32_t k = node.first; k < node.first + node.count; ++k) leaves_[items_[k]] = i;
  }
}

float BoxTree::Surface() const {
  double sum = 0;
  for (const Node& node : nodes_) sum += engine::Surface(node.box);
  return static_cast<float>(sum);
}

}  // namespace engine
