/*
 * Turns the visible parts of all draw groups into indirect draw commands and a list of instance
 * and material numbers, both written straight into streams from the device. Build and BuildShadows
 * call Start first, which empties the last plan and allocates for the worst case. Opaque groups go
 * through AddGroup in the order that culling finds them, see-through ones through AddSorted from
 * far to near. Both feed Add, which gathers equal meshes in current_, so each run must end by
 * writing out that last command. Runs point into `groups`, which must stay in place while the plan
 * is used.
 */
#include "engine/render/DrawPlan.h"

#include <bit>

namespace engine {

void DrawPlan::Start(std::vector<DrawGroup>& groups, gpu::Device& device) {
  opaque_.clear();
  seeThrough_.clear();
  commandCount_ = instanceCount_ = 0;
  size_t parts = 0, largest = 0;
  for (const DrawGroup& group : groups) {
    parts += group.draws.size();
    largest = std::max(largest, group.draws.size());
  }
  // Four more than the largest group, as the culling functions demand; the array never shrinks.
  visible_.resize(std::max(visible_.size(), largest + 4));
  // Room for one command and two numbers per part, the most that can come up when no two meshes in
  // a row are equal.
  commands_ = device.Allocate(parts * sizeof(gpu::DrawCommand));
  instances_ = device.Allocate(parts * 2 * sizeof(uint32_t));
  nextCommand_ = reinterpret_cast<gpu::DrawCommand*>(commands_.data);
  nextInstance_ = reinterpret_cast<uint32_t*>(instances_.data);

  // The sorted order is kept while the number of groups stays the same. The stable sort leaves
  // groups of equal order in their given sequence.
  if (order_.size() == groups.size()) return;
  order_.resize(groups.size());
  for (uint32_t i = 0; i < order_.size(); ++i) order_[i] = i;
  std::stable_sort(order_.begin(), order_.end(),
                   [&](uint32_t a, uint32_t b) { return groups[a].key.order < groups[b].key.order; });
}

// Equal meshes in a row become one command.
inline void DrawPlan::Add(const Draw& draw) {
  *nextInstance_++ = draw.instance;
  *nextInstance_++ = draw.material;
  // The material is not compared, since it travels with each instance. Meshes A, A, B give two
  // commands: A with 2 instances from 0, and B with 1 instance from 2.
  const bool repeats = current_.instanceCount > 0 && current_.firstIndex == draw.firstIndex &&
                       current_.baseVertex == draw.baseVertex && current_.indexCount == draw.indexCount;
  if (repeats) {
    ++current_.instanceCount;
  } else {
    if (current_.instanceCount > 0) *nextCommand_++ = current_, ++commandCount_;
    current_ = {draw.indexCount, 1, draw.firstIndex, draw.baseVertex, instanceCount_};
  }
  ++instanceCount_;
}

void DrawPlan::AddGroup(const DrawGroup& group, size_t visibleCount, std::vector<Run>& runs) {
  // Without this an empty command would be written below.
  if (visibleCount == 0) return;
  const uint32_t first = commandCount_;
  // An instance count of 0 keeps the first part from joining the command of the group before.
  current_ = {};
  for (size_t i = 0; i < visibleCount; ++i) Add(group.draws[visible_[i]]);
  *nextCommand_++ = current_, ++commandCount_;
  runs.push_back({&group, first, commandCount_ - first});
}

void DrawPlan::SortByDistance() {  // far ones first
  if (sorted_.size() < 256) {
    // Distances are swapped between the two sides and so fall, while group and index rise, which
    // settles ties the same way in every frame.
    std::sort(sorted_.begin(), sorted_.end(), [](const Visible& a, const Visible& b) {
      return std::tie(b.distance, a.group, a.index) < std::tie(a.distance, b.group, b.index);
    });
    return;
  }
  scratch_.resize(sorted_.size());
  // A radix sort for long lists: three stable passes of 11 bits cover all 32 bits of the distance,
  // lowest first. Taking each digit from 2047 puts large distances in front.
  for (int shift = 0; shift < 33; shift += 11) {
    uint32_t starts[2048] = {};
    for (const Visible& part : sorted_) ++starts[2047 - (part.distance >> shift & 2047)];
    uint32_t sum = 0;
    // Counts become starting places: 2, 0, 3 turns into 0, 2, 2.
    for (uint32_t& start : starts) sum += std::exchange(start, sum);
    for (const Visible& part : sorted_) scratch_[starts[2047 - (part.distance >> shift & 2047)]++] = part;
    sorted_.swap(scratch_);
  }
}

// All groups of one render order, from `first` in order_ on; returns where the next order begins.
size_t DrawPlan::AddSorted(std::vector<DrawGroup>& groups, size_t first, const ViewVolume& view) {
  const int order = groups[order_[first]].key.order;
  sorted_.clear();
  size_t end = first;
  for (; end < order_.size() && groups[order_[end]].key.order == order; ++end) {
    const CullData& cull = groups[order_[end]].cull;
    const size_t count = FindVisible(cull, view, visible_.data());
    for (size_t i = 0; i < count; ++i) {
      const uint32_t k = visible_[i];
      const Vec3 offset = Vec3(cull.x[k], cull.y[k], cull.z[k]) - view.eye;
      // Squared distance sorts like distance and needs no root. An orthographic depth can be
      // negative behind the eye, and the bits of negative floats sort the wrong way round; adding
      // 1e5 and cutting at 0 prevents that.
      const float distance =
          view.isOrthographic ? std::max(glm::dot(offset, view.forward) + 1e5f, 0.0f) : glm::dot(offset, offset);
      sorted_.push_back({std::bit_cast<uint32_t>(distance), order_[end], k});
    }
  }
  SortByDistance();
  for (size_t i = 0; i < sorted_.size();) {
    const DrawGroup& group = groups[sorted_[i].group];
    const uint32_t firstCommand = commandCount_;
    current_ = {};
    // A run lasts while the group stays the same, as one call can draw just one group. Parts of
    // groups A, A, B, A become three runs.
    for (const uint32_t same = sorted_[i].group; i < sorted_.size() && sorted_[i].group == same; ++i)
      Add(group.draws[sorted_[i].index]);
    *nextCommand_++ = current_, ++commandCount_;
    seeThrough_.push_back({&group, firstCommand, commandCount_ - firstCommand});
  }
  return end;
}

void DrawPlan::Build(std::vector<DrawGroup>& groups, const ViewVolume& view, gpu::Device& device) {
  Start(groups, device);
  for (size_t i = 0; i < order_.size();) {
    const DrawGroup& group = groups[order_[i]];
    if (group.key.IsSeeThrough()) {
      i = AddSorted(groups, i, view);
    } else {
      AddGroup(group, FindVisible(group.cull, view, visible_.data()), opaque_);
      ++i;
    }
  }
}

void DrawPlan::BuildShadows(std::vector<DrawGroup>& groups, const ViewVolume& view, gpu::Device& device) {
  Start(groups, device);
  // Depth order does not matter for shadows, so the groups are taken as they come, and the results
  // land in opaque_.
  for (const DrawGroup& group : groups) {
    const bool casts = !group.key.IsSeeThrough() && group.key.topology == gpu::Topology::Triangles &&
                       group.key.shader != ShaderKind::Grid;
    if (casts) AddGroup(group, FindShadowCasters(group.cull, view, visible_.data()), opaque_);
  }
}

}  // namespace engine
